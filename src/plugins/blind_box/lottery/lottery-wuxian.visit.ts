import { expect, test } from 'vitest'
import { drawPages } from '@/domain/series'
import { visit, type Visit } from '../../../../tests/visit'

const GUARANTEED = 3
const TYPED_TIMES = 23
const LISTED_TIMES = 10

const me = (phone: Visit) => phone.world.accounts.all[0]
const draw = (phone: Visit) => phone.page().draw

/** The collector in front of a series, with enough points for every draw. */
async function look(
  series: number,
  { page = drawPages.infinite, ...options }: { page?: string } & Parameters<typeof visit>[1] = {},
) {
  const phone = await visit(`${page}?series_id=${series}&box_id=`, {
    as: 'collector',
    storage: { agree: true },
    ...options,
    world: (world) => {
      world.accounts.all[0].integral = 1_000_000
      options.world?.(world)
    },
  })
  await phone.until(() => draw(phone)?.box.state.answer, 'no box')
  return phone
}

async function openSheet(phone: Visit, count = 1) {
  await phone.tap(`岚×${count}`)
  await phone.until(() => draw(phone).purchase.state.payTotal !== null, 'no price')
}

async function drawOnce(phone: Visit) {
  await phone.tap('立即兑换')
  await phone.until(() => draw(phone).result.lottreyResultVisible, 'no prizes')
}

test('a card is played with the draw it was chosen for, once', async () => {
  const phone = await look(GUARANTEED)
  const cards = () => phone.world.lottery.props.of(me(phone).id)
  const owned = cards().length
  await openSheet(phone)
  await phone.tap('道具卡')
  await phone.tap('一成返还卡')
  await phone.until(() => draw(phone).purchase.state.payTotal !== null)
  const before = me(phone).integral
  await drawOnce(phone)
  expect(cards()).toHaveLength(owned - 1)
  expect(before - me(phone).integral).toBe(3900 - 390)

  await phone.tap('再来一次')
  await phone.until(() => draw(phone).purchase.state.payTotal !== null)
  await drawOnce(phone)
  expect(phone.asked('blind_box.use_prop')).toHaveLength(1)
})

test('prizes are shown even when their card could not be played', async () => {
  const phone = await look(GUARANTEED)
  phone.refuses('blind_box.use_prop', '道具卡已过期')
  await openSheet(phone)
  await phone.tap('道具卡')
  await phone.tap('一成返还卡')
  await phone.until(() => draw(phone).purchase.state.payTotal !== null)
  await drawOnce(phone)
  await phone.sees('道具卡已过期')
})

test.each([
  ['', 1],
  ['0', 1],
  ['-3', 1],
  ['7', 7],
  ['300', 20],
])('typed as a multiplier, "%s" counts as %i', async (typed, times) => {
  const phone = await look(TYPED_TIMES)
  await openSheet(phone)
  const field = phone.element.querySelector('.times-stepper input') as HTMLInputElement
  field.focus()
  field.value = typed
  field.dispatchEvent(new Event('input'))
  field.blur()
  await phone.until(
    () => Number(draw(phone).purchase.state.payTotal) + draw(phone).purchase.state.useLanDouNum / 100 === 25 * times,
  )
  expect(field.value).toBe(String(times))
})

test('a multiplier of a list: step by step, or chosen; each has its own price', async () => {
  const phone = await look(LISTED_TIMES, { page: drawPages.box })
  await openSheet(phone)
  const cost = () => draw(phone).purchase.state.payTotal !== null && draw(phone).purchase.state.useLanDouNum
  await phone.tap('减少倍数')
  expect(phone.asked('order.trail')).toHaveLength(1)
  await phone.tap('增加倍数')
  await phone.until(() => cost() === 2 * 3500)
  await phone.tap(/^2$/)
  await phone.tap('x10')
  await phone.until(() => cost() === 10 * 3500)
  await phone.tap('增加倍数')
  expect(phone.asked('order.trail')).toHaveLength(3)
})
