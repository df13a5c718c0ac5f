import { allPages } from './pages'

allPages({ code: 0, data: {} })
