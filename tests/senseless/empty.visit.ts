/*
 * Visits all built pages while endpoints answer with an empty record.
 */
import { onAllPages } from './pages'

onAllPages({ code: 0, data: {} })
