import type { PieceId } from '@/composables/advancement'
import { phone } from '@/kit'

/** What pages hear from those that were opened over them: fields of their own, by route. */
export interface Heard {
  'plugins/benefitCenter/cardsPay/cardsPay': { isPayStatus: number | string }
  'plugins/jingdong/requestExchange/requestExchange': { backType: boolean; currentState: string }
  'plugins/jingdong/vexo-shopping-order/vexo-shopping-order': { isNeedShow: boolean }
  'plugins/jingdong/vexo-shopping-status/vexo-shopping-returned-status': { isRefresh: boolean }
  'plugins/jingdong/vexo-shopping-status/vexo-shopping-status': { isRefresh: boolean; currentStatus: number }
  'plugins/shop_market/t-mall/t-mall': { material: PieceId[] }
}

/** For the page that hears it: these fields, as they begin. */
export const hears = <Route extends keyof Heard>(_route: Route, fields: Heard[Route]): Heard[Route] => fields

/** Tells it to a page that is open, the one below unless another is given. False where that isn't there, or begins anew when it comes up. */
export function tellPage<Route extends keyof Heard>(
  route: Route,
  news: Partial<Heard[Route]>,
  page = phone.pages.stack().at(-2),
): boolean {
  if (page?.route !== route || !page.vm) return false
  Object.assign(page.vm, news)
  return true
}
