import type { Call } from '../handler'
import { seriesFor } from './draws/boxes'

/** Whether what a picture leads to is there for this person: the merchant may have taken it away, or keep it for others. */
export function leadsOn(call: Call, url: string): boolean {
  const [, what, id] = /(series_id|cat_id)=(\d+)/.exec(url) ?? []
  const all: readonly { id: number }[] = what === 'series_id' ? seriesFor(call) : call.world.goods.mall.categories
  return !what || all.some((one) => one.id === Number(id))
}
