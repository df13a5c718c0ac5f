import { expect, test } from 'vitest'
import type { ApiResponse } from '@/domain/api-response'
import { endpoints, type EndpointName } from '@/domain/endpoints'
import { layers } from '@/kit/feedback'
import { routes } from '@/routes'
import { store } from '@/store'
import { visit, type VisitOptions } from '../visit'

export const names = Object.entries(endpoints).flatMap(([group, keys]) => keys.map((key) => `${group}.${key}` as EndpointName))
export const built = routes.flatMap(({ path, load }) => (load ? [path] : []))

/** What links tell the pages, for all of them at once. */
export const QUERY = 'id=1&series_id=1&box_id=1&play_id=1&type=1&goods_id=1&sku_id=1&params=%7B%22series_id%22%3A1%7D'

type Behaviour = NonNullable<VisitOptions['behaves']>['user.config']

/** All built pages, while every answer makes no sense: each shows something, tells no nonsense, and keeps nobody waiting. */
export const allPages = (behaviour: Behaviour) =>
  test.each(built)('%s', async (path) => {
    const phone = await visit(`${path}?${QUERY}`, {
      as: 'collector',
      behaves: Object.fromEntries(names.map((name) => [name, behaviour])),
    })
    await phone.settles()
    await phone.until(() => !layers.loading && !store.state.loading.isShow, 'A mask stays')
    const content = () => phone.element.querySelector<HTMLElement>('.page:last-of-type .page__content')
    const shows = () => content()?.innerText.trim() || content()?.querySelector('img, input, canvas, iframe, [data-may-be-blank]')
    // A dialog may say why there is nothing, and lead back.
    await phone.until(() => layers.dialogs.length || shows(), 'Blank')
    expect(phone.text()).not.toMatch(/undefined|NaN|null|\[object/)
  })

/** The true answer, but nothing stands where a list or a record belongs. */
export function hollow({ data, ...answer }: ApiResponse): ApiResponse {
  const emptied = (record: object) =>
    Object.fromEntries(Object.entries(record).map(([field, value]) => [field, typeof value === 'object' ? null : value]))
  const all = (value: unknown): unknown =>
    Array.isArray(value) ? value.map(all) : value && typeof value === 'object' ? emptied(value) : value
  return { ...answer, data: all(data) } as ApiResponse
}
