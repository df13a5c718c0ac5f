/*
 * Places one entry on a phone for each row, reads its words and taps it, then checks which page
 * opens and with which options.
 */
import { expect, test } from 'vitest'
import { phone as phones } from '@/kit'
import { emptyPage, place } from '../../../../tests/visit'
import HomeSearchItem from './home-search-item.vue'

const detail = '/plugins/home/home-goods-detail/home-goods-detail'
const cards = '/plugins/blind_box/disassemble-cards/disassemble-cards'
const entry = { id: 3, name: '云朵兔', pic: '/img/goods/3.png', price: '59.00' }

// The series carries both playId 14 and play_id 10 and must lead to the cards page. Goods hand on
// their uuid as id, but from the calendar the same uuid is passed over for the id 3.
test.each([
  ['a series', { ...entry, playId: 14, play_id: 10, seriesId: 25 }, '', cards, { box_id: '', series_id: '25' }, '云朵兔 ￥59.00'],
  ['goods', { ...entry, play_id: 0, uuid: 'u8', price: 0 }, '', detail, { id: 'u8' }, '云朵兔'],
  [
    'the calendar',
    { ...entry, uuid: 'u8', unit: '岚豆' },
    'calendar',
    detail,
    { fromType: 'calendar', id: '3' },
    '云朵兔 59.00 岚豆',
  ],
])('an entry of %s says its price and leads on', async (_, item, fromType, page, query, says) => {
  const phone = await place(HomeSearchItem, { item, fromType }, { pages: [emptyPage(detail), emptyPage(cards)] })
  expect(phone.element.querySelector<HTMLElement>('.home-search-item')?.innerText.replace(/\s+/g, ' ')).toBe(says)
  await phone.tap('云朵兔')
  await phone.arrives(page)
  expect(phones.pages.stack().at(-1)?.options).toEqual(query)
})
