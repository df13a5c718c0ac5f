/*
 * Loads the evening first, then ends the visit after each test.
 */
import './evening'
import { afterEach } from 'vitest'
import { endVisit } from './visit'

afterEach(endVisit)
