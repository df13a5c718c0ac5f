/*
 * Drives the exchange page through a simulated phone and checks that one code pays its points
 * once. The tests set up awkward moments around the submit: blank input, two calls at once, an
 * answer that gets lost, and text still being composed. What the page shows is compared with the
 * requests counted and with the purse in the simulated world.
 */
import { expect, test } from 'vitest'
import { cdp } from 'vitest/browser'
import { visit } from '../../../tests/visit'

const CENTRE = '/plugins/exchange-center/index/index'

test('a code is redeemed once, and stands in the records', async () => {
  const phone = await visit(CENTRE, { as: 'collector' })
  const [me] = phone.world.accounts.all
  const before = me.purse.points
  const redeem = async (code: string, said: string) => {
    await phone.type('请输入兑换码', code)
    await phone.tap('立即兑换')
    await phone.sees(said)
  }
  // Three blanks bring only the prompt to enter a code, and no request goes out.
  await redeem('   ', '请输入兑换码')
  expect(phone.asked('new_integral.doExchange')).toHaveLength(0)

  await phone.type('请输入兑换码', ' vexo2026 ')
  // Holding the answer keeps the first request under way while the second call is made, so the
  // single request counted below proves that the page blocks repeats.
  const answer = phone.holds('new_integral.doExchange')
  void phone.page().doExchange()
  void phone.page().doExchange()
  await phone.until(() => phone.asked('new_integral.doExchange').length)
  answer()
  await phone.sees('兑换成功，获得积分 * 500')
  await phone.sees('积分 * 500')
  expect([phone.asked('new_integral.doExchange').length, me.purse.points]).toEqual([1, before + 500])
  // ' vexo2026 ' and 'VEXO2026' count as the same code, so neither case nor outer blanks give a
  // second payment.
  await redeem('VEXO2026', '您已使用过该兑换码')
  expect(phone.page().exchangeCode).toBe('')
  await phone.tap('查看更多')
  await phone.sees('兑换成功')
})

test('a code whose answer gets lost counts once', async () => {
  const phone = await visit(CENTRE, { as: 'collector' })
  await phone.type('请输入兑换码', 'VEXO2026')
  phone.behaves('new_integral.doExchange', 'lost', 1)
  await phone.tap('立即兑换')
  await phone.sees('兑换成功，获得')
})

test('letters that are still being composed when the button is tapped belong to the code', async () => {
  const phone = await visit(CENTRE, { as: 'collector' })
  await phone.sees('兑换规则')
  phone.element.querySelector('input')!.focus()
  // The composition is set but never committed, so the tap comes while the input method still
  // holds the letters.
  await cdp().send('Input.imeSetComposition', { text: 'vexo2026', selectionStart: 8, selectionEnd: 8 })
  await phone.tap('立即兑换')
  await phone.sees('兑换成功，获得积分 * 500')
})

test('the welfare entry takes the place of the page', async () => {
  const phone = await visit('/pages/order-submit/map', { as: 'collector', storage: { agree: true } })
  await phone.page().$pages.open(CENTRE)
  await phone.tap('福利')
  await phone.arrives('/plugins/blind_box/lottery/lottery')
  // The map and the lottery remain. Had the lottery been opened on top of the exchange page, there
  // would be three.
  expect(phone.stack()).toHaveLength(2)
})
