/*
 * Works the machine that turns three prizes into one, with a bag whose contents `holding` fixes
 * beforehand. Answers are held back, lost or released late, to show that nothing is sent unless
 * the chances on display belong to the prizes that are in. The counts after "D赏 x" tell how many
 * pieces the page still offers.
 */
import { expect, test } from 'vitest'
import { visit, type Visit } from '../../../tests/visit'

const PAGE = '/plugins/synthesizer/index'

/**
 * The name may be the beginning of a label, so "D赏 x" finds the entry whatever its count is.
 */
async function put(phone: Visit, name: string) {
  await phone.tap(name)
  await phone.tap('确定')
}

/** A bag with so many pieces of a cheap prize. */
const holding = (num: number) => ({
  as: 'collector' as const,
  world({ accounts, lottery, now }: Visit['world']) {
    const [person] = accounts.all
    // Other prizes would upset the counts that the tests expect.
    lottery.bag.forget(person)
    const series = lottery.boxes.seriesOf(1)
    const prize = series.prizes.find(({ tier }) => tier === 'D')!
    if (num) lottery.bag.put({ at: now(), person, series, won: [{ prize, num }] })
  },
})

test('three prizes are put in, their chances shown, and one comes out', async () => {
  const phone = await visit(PAGE, holding(7))
  // Seven pieces become 6, 5 and 4 on display, one for each slot.
  for (let left = 6; left > 3; left--) {
    await put(phone, 'D赏 x')
    await phone.sees(`D赏 x ${left}`)
  }
  await phone.sees(/合成预计赏品 D \d/)
  await phone.tap('取出第2件赏品')
  await phone.tapsAgain()
  // Four were left and one came back. A 6 would mean that the repeated tap had taken out a second
  // prize.
  await phone.sees('D赏 x 5')
  expect(phone.text()).not.toContain('合成预计赏品')
  await phone.tap('立即合成')
  expect(phone.asked('blind_box.start_compose')).toHaveLength(0)

  // With the forecast held back all slots are full but no chances are known, and that must not be
  // enough to start.
  const answer = phone.holds('blind_box.review')
  await put(phone, 'D赏 x')
  await phone.tap('立即合成')
  expect(phone.asked('blind_box.start_compose')).toHaveLength(0)
  answer()
  await phone.sees(/合成预计赏品 D \d/)
  phone.behaves('blind_box.start_compose', 'lost')
  await phone.tap('立即合成')
  await phone.sees('合成结果确认中')
  phone.recovers('blind_box.start_compose')
  // Held back so that the moment between the result and the new list can be looked at.
  const list = phone.holds('blind_box.compose_config')
  await phone.tap('立即合成')
  await phone.sees('合成成功 恭喜获得')
  const [person] = phone.world.accounts.all
  // 7 - 3 + 1 = 5. If the try whose answer got lost had counted separately, only 3 would be left.
  expect(phone.world.lottery.bag.lying(person.id)).toHaveLength(5)
  await phone.tap('开心收下')
  await phone.sees('放入赏品 放入赏品 放入赏品')
  // The old entries must be gone until the list arrives, for their counts are from before.
  expect(phone.text()).not.toContain('D赏 x')
  list()
  await phone.sees('D赏 x')
})

test('whoever has missed what came of their prizes is told when they come back', async () => {
  const phone = await visit(PAGE, holding(7))
  for (let count = 0; count < 3; count++) await put(phone, 'D赏 x')
  await phone.sees(/合成预计赏品 D \d/)
  phone.behaves('blind_box.start_compose', 'lost')
  await phone.tap('立即合成')
  await phone.sees('合成结果确认中')
  phone.recovers('blind_box.start_compose')
  void phone.page().$pages.relaunch(PAGE)
  await phone.sees(/您之前合成的.+已放入赏袋/)
  await phone.tap('查看')
  await phone.arrives('/plugins/blind_box/bag/bag')
})

test('a forecast that comes late is none for other prizes', async () => {
  const phone = await visit(PAGE, holding(7))
  const early = phone.holds('blind_box.review')
  for (let count = 0; count < 3; count++) await put(phone, 'D赏 x')
  await phone.tap('取出第2件赏品')
  early()
  // The late forecast does land, though only two prizes are in; what keeps it from being used is
  // that the machine isn't full.
  await phone.until(() => phone.page().machine.forecast.value)
  const late = phone.holds('blind_box.review')
  await put(phone, 'D赏 x')
  // Full again, with the earlier forecast around until a moment ago: `review` must have dropped it
  // before asking.
  await phone.tap('立即合成')
  expect(phone.asked('blind_box.start_compose')).toHaveLength(0)
  late()
  await phone.sees(/合成预计赏品 D \d/)
})

test('prizes that have left the bag meanwhile are no longer there to be put in', async () => {
  const phone = await visit(PAGE, holding(7))
  await put(phone, 'D赏 x')
  await put(phone, 'D赏 x')
  const { accounts, lottery } = phone.world
  // The page still reckons with seven pieces, so the third can be put in. The refused forecast
  // then makes it load anew, and it shows 4.
  lottery.bag.take(lottery.bag.lying(accounts.all[0].id).slice(0, 3), 'spent')
  await put(phone, 'D赏 x')
  await phone.sees(/D赏 x 4/)
})

test('somebody without enough prizes is shown the way to more', async () => {
  const phone = await visit(PAGE, holding(2))
  await phone.sees('暂无赏品可以合成')
  await phone.tap('去抽赏')
  await phone.arrives('/pages/index/index')
})
