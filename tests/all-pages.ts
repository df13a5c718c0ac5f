import { routes } from '@/routes'

export const allPages = routes.flatMap(({ path, load }) => (load ? [path] : []))

/** What links tell the pages, for all of them at once. */
export const QUERY = 'id=1&series_id=1&box_id=1&play_id=1&type=1&goods_id=1&sku_id=1&params=%7B%22series_id%22%3A1%7D'
