/*
 * Two pages are visited here: the bag, which shows the cards of a series and leads to sending or
 * merging them, and the page where a card is chosen as the goal of a merge. Both take the series
 * from the address. The world is changed before the visit to fix what the collector owns, to drop
 * the series or to close a function.
 */
import { expect, test } from 'vitest'
import type { World } from '../../../../service/world'
import { visit } from '../../../../tests/visit'

const CARDS = 5
const BAG = '/plugins/blind_box/disassemble-cards/cards-bag/index'
const BETTER = '/plugins/blind_box/disassemble-cards/cards-advanced/index'

test('all cards of a series, then only those that somebody has, and where they can go', async () => {
  const phone = await visit(`${BAG}?series_id=${CARDS}&box_id=1`, {
    as: 'collector',
    world({ accounts, lottery }) {
      const series = lottery.boxes.seriesOf(CARDS)
      // Whatever the collector had is cleared first, so that the two copies put in next are all
      // there is and the counts below are exact.
      lottery.bag.forget(accounts.all[0])
      lottery.bag.put({ at: 0, person: accounts.all[0], series, won: [{ prize: series.prizes[0], num: 2 }] })
    },
  })
  const tiles = () => phone.element.querySelectorAll('.card-tile')
  await phone.sees('x2 SP 鎏金签绘卡')
  expect(tiles()).toHaveLength(22)
  await phone.tap('A')
  await phone.until(() => tiles().length === 4)
  await phone.tap('已拥有')
  // The owned card is an SP one, so the tier A that was tapped before no longer narrows the list.
  await phone.until(() => tiles().length === 1)
  await phone.tap('去发货')
  await phone.arrives('plugins/blind_box/bag/bag')
  await phone.sees('月球邮差')
})

test('cards of a series that the shop has deleted can still be sent', async () => {
  // Dropping the series leaves the collector's cards alone; they must still reach the bag page.
  const world = ({ lottery }: World) => lottery.pools.drop(lottery.boxes.seriesOf(CARDS))
  const phone = await visit(`${BAG}?series_id=${CARDS}`, { as: 'collector', world })
  await phone.tap('已拥有')
  await phone.tap('去发货')
  await phone.arrives('plugins/blind_box/bag/bag')
  await phone.sees('月球邮差')
})

test('what the shop has closed is not offered for cards either', async () => {
  const world = ({ settings }: World) => {
    for (const entry of settings.funcSetting) if (entry.name === 'advanced') entry.appStatus = 0
  }
  const phone = await visit(`${BAG}?series_id=${CARDS}`, { as: 'collector', world })
  await phone.tap('已拥有')
  // Waiting for the other button first makes sure that the missing one isn't just late.
  await phone.sees('去发货')
  expect(phone.text()).not.toContain('去合成')
})

test('a card is chosen and others become it; what was open is closed when the person comes back', async () => {
  const phone = await visit(`${BETTER}?series_id=${CARDS}`, { as: 'collector' })
  await phone.tap('流光闪卡 月球邮差')
  await phone.sees('选中规格：流光闪卡')
  expect(phone.text()).not.toMatch(/去支付|去进阶/)
  await phone.tap('去合成')
  await phone.arrives('plugins/blind_box/advanced/advanced')
  await phone.sees('选择合成材料')
  await phone.back()
  await phone.misses('选中规格')
  // The array has to match in length too, so the list was asked for once and not again on the way
  // back.
  expect(phone.asked('disassemble_cards.advance_list')).toMatchObject([{ page: '1', status: '1', series_id: '5' }])
})
