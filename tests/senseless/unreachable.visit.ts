import { allPages } from './pages'

allPages('unreachable')
