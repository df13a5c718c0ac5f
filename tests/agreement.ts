import { api } from '@/core/asking/api'
import { request } from '@/core/asking/request'

/** Compiled and never run: each of these has to be refused, or pages and service could drift apart unnoticed. */
export async function drift(): Promise<void> {
  // @ts-expect-error The service reads `series_id`.
  await request({ url: api.order.check_chance, method: 'POST', data: { seriesId: 1 } })
  // @ts-expect-error Nobody reads `amount`.
  await request({ url: api.order.check_chance, method: 'POST', data: { series_id: 1, amount: 1 } })
  // @ts-expect-error It is asked by POST.
  await request({ url: api.order.check_chance, data: { series_id: 1 } })
  // @ts-expect-error It is asked by GET.
  await request({ url: api.vexo_shopping_market.home_clear, method: 'POST' })
  const { data } = await request({ url: api.order.check_chance, method: 'POST', data: { series_id: 1 } })
  // @ts-expect-error The service answers `num`.
  void data.number
}
