/*
 * Holds the words of a prize card against one row for each situation. A row's reward is laid over
 * a common prize and its props over none, so it names only what differs. The text is compared
 * whole, which also proves that nothing else is said.
 */
import { expect, test } from 'vitest'
import { place } from '../../../../tests/visit'
import PreviewCard from './preview-card.vue'

const prize = { kinds: 'A', name: '手办', cover_pic: '/img/figure/1.png', total: 3, sum: 5, play_id: 1, costPrice: '99' }
/**
 * Has no total, so no stock such as 3/5 is shown; num tells whether any are left to give and yu
 * how many draws remain until it is certain.
 */
const safety = { ...prize, kinds: 'Safty', safty: true, total: undefined, num: 2, yu: 7 }

// A total of 0 reads as sold out, except for a prize already won, which shows its number, and one
// that is gathered. With num 0 a guaranteed prize counts down to the next round by gua_yu, in
// boxes or, when endless, in single draws.
test.each<[string, Record<string, unknown>, Record<string, unknown>, string]>([
  ['of a box', {}, { payCurrent: '0' }, '3/5 A赏 手办 官方零售价:99元'],
  ['without a currency', {}, { payCurrent: 2 }, '3/5 A赏 手办'],
  ['with words for its price', { costPriceDesc: '非卖品' }, { payCurrent: 1 }, '3/5 A赏 手办 非卖品'],
  ['sold out', { total: 0 }, {}, '已抽完 A赏 手办'],
  ['won', { total: 0, num: 2, sell_begin_time: '2026-12-31' }, { draw: true }, 'X2 2026-12-31 出荷 A赏 手办'],
  ['gathered', { kinds: 'Gather', total: 0, refresh_probability: '集齐' }, {}, '集齐 Gather赏 手办'],
  ['not to be had yet', { refresh_probability: '部分触发' }, {}, '部分触发 3/5 A赏 手办'],
  ['given on top', { refresh_probability: '附赠' }, {}, '3/5 A赏 手办 附赠'],
  ['guaranteed', safety, {}, '保底 空发剩7必中 Safty赏 手办'],
  ['guaranteed and held already', { ...safety, has_one: true }, {}, 'Safty赏 手办'],
  ['guaranteed, all given', { ...safety, num: 0 }, { gua_yu: 4 }, '已送出 距下轮还剩4箱 Safty赏 手办'],
  [
    'guaranteed in endless draws',
    { ...safety, num: 0, play_id: 10 },
    { gua_yu: 4, isInfinite: true },
    '已送出 距下轮还剩4发 Safty赏 手办 本轮剩余：0',
  ],
  ['of an empty car', { empty: true, emptyRemain: 6 }, { isDisplayEmpty: 1 }, '空车剩6必中 A赏 手办'],
  [
    'of flip cards',
    { refresh_probability: '2%', lottery_min_no: 1, lottery_max_no: 9 },
    { playId: 13, isHashOpen: '2' },
    '2% A赏 手办 官方零售价:99元 中奖范围：1-9',
  ],
  ['of a collection', { cost_price: 0, is_has: 1 }, { kinds: 'SP' }, 'SP赏 手办 官方零售价:0元'],
])('a prize %s', async (_, reward, props, says) => {
  const phone = await place(PreviewCard, { reward: { ...prize, ...reward }, ...props })
  await phone.until(() => phone.element.querySelector('.preview-card'))
  const card = phone.element.querySelector('.preview-card') as HTMLElement
  // innerText breaks lines where the layout does; folding all white space makes the rows
  // independent of it.
  expect(card.innerText.replace(/\s+/g, ' ').trim()).toBe(says)
  await phone.tap('手办')
  // The event carries the complete prize, so it is enough that the fields of the row are found in
  // it.
  expect(phone.events).toMatchObject([['showPicPreview', reward]])
})
