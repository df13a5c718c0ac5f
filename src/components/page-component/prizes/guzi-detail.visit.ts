/*
 * Opens the details of a series, checks that chances are told, then turns to the cards, where a
 * missing one must be marked and a tap must reach the parent as a single event.
 */
import { expect, test } from 'vitest'
import { place } from '../../../../tests/visit'
import GuziDetail from './guzi-detail.vue'

test('goods with their chances, then the cards that are had and missing', async () => {
  const phone = await place(GuziDetail, { seriesId: 7 }, { as: 'collector' })
  await phone.sees(/SSR ?概率：/)
  await phone.tap('卡片')
  await phone.until(() => phone.element.querySelector('.card-tile--missing'))
  await phone.tapOn('.card-tile')
  expect(phone.events).toHaveLength(1)
})
