import { phone } from '@/kit'
import { fire, type Page } from '@/kit/stack'
import { utils } from './utils'

type PageRecord = Pick<Page, 'route' | 'options'>

/** What a link carries about the way somebody came; it does not make another page of it. */
const trackingKeys = [
  'user_id',
  'scene',
  'params',
  'first_id',
  'select_cat_id',
  'path',
  'share_openid',
  'custom_params',
  'room_id',
  'openid',
  'multipleSlots',
  'addGlobalClass',
]

const top = (): PageRecord => phone.pages.stack().at(-1) ?? { route: '', options: {} }

export const platDiff = {
  route: (page: PageRecord = top()): string => `/${page.route.split('?')[0]}`,

  routeWithOption: (page: PageRecord = top()): string =>
    `${platDiff.route(page)}${page.options ? `?${utils.objectToUrlParams(page.options)}` : ''}`,

  /** The address by which the tab bar recognises a page; `depth` counts from the bottom of the stack. */
  tabBarUrl(page?: PageRecord | null, depth = 0): string {
    const stack = phone.pages.stack()
    const shown = page ?? (depth > 0 && depth <= stack.length ? stack[depth - 1] : top())
    const kept = Object.entries(shown.options ?? {}).filter(([key, value]) =>
      key === 'page_id' ? Number(value) > 0 : !trackingKeys.includes(key),
    )
    const given = Object.values(shown.options ?? {}).some((value) => value !== '')
    return given && kept.length
      ? `${platDiff.route(shown)}?${utils.objectToUrlParams(Object.fromEntries(kept))}`
      : platDiff.route(shown)
  },

  /** Runs the show hook of the page on top again. */
  reload(): void {
    const page = phone.pages.stack().at(-1)
    if (page) fire(page, 'show')
  },
}
