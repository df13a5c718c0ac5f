import { allPages, hollow } from './pages'

allPages(hollow)
