/*
 * Visits all built pages while none of the endpoints can be reached.
 */
import { onAllPages } from './pages'

onAllPages('unreachable')
