import { expect, test } from 'vitest'
import type { ApiResponse } from '@/domain/api-response'
import { layers } from '@/kit/feedback'
import { store } from '@/store'
import { endpointNames } from '../../service/endpoints'
import { allPages, QUERY } from '../all-pages'
import { visit, type VisitOptions } from '../visit'

type Behaviour = NonNullable<VisitOptions['behaves']>['user.config']

/** All built pages, while every answer makes no sense: each shows something, tells no nonsense, and keeps nobody waiting. */
export const onAllPages = (behaviour: Behaviour) =>
  test.each(allPages)('%s', async (path) => {
    const phone = await visit(`${path}?${QUERY}`, {
      as: 'collector',
      behaves: Object.fromEntries(endpointNames.map((name) => [name, behaviour])),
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
