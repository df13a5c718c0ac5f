/*
 * Visits all built pages with lists and records inside records nulled.
 */
import { onAllPages, hollow } from './pages'

onAllPages(hollow)
