/*
 * Takes membership cards through sale, activation, daily rewards and draws by way of the requests
 * a client sends, on a fresh shop whose clock the tests set by hand. A test about a card in use
 * starts from buy, which orders, pays and activates; one about holds, limits or refusals stops at
 * order or pays later by itself. Results are read from responses, the purse, the bank or the kind
 * itself. Where a test looks at the world after moving the clock without sending a request, it
 * calls agenda.catchUp first, so that what has fallen due is done.
 */
import { beforeEach, expect, test } from 'vitest'
import { codes } from '../../../../src/domain/api-response'
import { timeOf } from '../../../../src/domain/dates'
import { openShop, type Shop } from '../../../test-shop'
import { orderText } from '../../money/bank'
import type { Account } from '../../people/accounts'
import { removePerson } from '../../removal'
import { newEntry, type CardKind } from './kinds'

const DAY = 86_400_000
const MINUTE = 60_000

let shop: Shop
let kind: (name: string) => CardKind
beforeEach(() => {
  shop = openShop()
  // Hands out the live object, looked up anew at each call, so a test can change left or draw in
  // it. An unknown name gives undefined in spite of the exclamation mark.
  kind = (name) => shop.world.memberCards.kinds.find((entry) => entry.name === name)!
})

/**
 * The price of a kind is in cents but pay_price is not, so 6800 goes out as 68.
 */
const order = (name: string, as: Account = shop.me) =>
  shop.ask('question.monthlyOrderCreate', { id: kind(name).id, pay_price: kind(name).price / 100, send_price: 0 }, { as })
const pay = (no: string, as: Account = shop.me) => shop.world.bank.pay(orderText(shop.world.bank.own(as, no)))

/**
 * Activates the first card listed under status 1, so no other card may be waiting there ahead of
 * the new one.
 */
async function buy(name: string, as: Account = shop.me) {
  pay((await order(name, as)).data.pay_id, as)
  const [card] = (await shop.ask('question.myMonthlyList', { status: 1 }, { as })).data
  expect(await shop.ask('question.monthlyActivation', { id: card.id }, { as })).toMatchObject({ code: 0 })
  return card as { id: number; code: string }
}

test('a card brings its rewards once a day, and on as many days as it says', async () => {
  const { ask, me, time } = shop
  const points = me.purse.points
  const { id, code } = await buy('元气周卡')
  expect((await ask('user.user_info')).data.is_vip_card_user).toBe(1)
  const claim = async () => (await ask('question.monthlyClaimBenefits', { code })).code
  // Each day claims twice to see the second claim refused. Day 3 claims nothing, and day 7, the
  // eighth, is refused both times: a missed day does not make the card last longer.
  for (let day = 0; day < 8; day++) {
    const codes = day === 3 ? [] : [await claim(), await claim()]
    if (day !== 3) expect(codes).toEqual(day < 7 ? [0, 1] : [1, 1])
    time.now += DAY
  }
  // Seven days less the missed one give 6 × 50 = 300 points. The missed day stays in the records
  // as type 2.
  expect(me.purse.points).toBe(points + 6 * 50)
  const records = (await ask('question.getBenefitsList', { id, card_id: 1 })).data
  expect(records.map(({ type }: { type: number }) => type)).toEqual([1, 1, 1, 2, 1, 1, 1])
  expect((await ask('user.user_info')).data.is_vip_card_user).toBe(0)
})

test('what comes by itself comes once a day too; a second card of a kind waits for the first', async () => {
  const { ask, me, time } = shop
  const before = me.purse.points
  await buy('抽赏周卡')
  const second = await buy('抽赏周卡')
  // Two activations and two sends fall on one day, yet only 80 points arrive, not 160: the second
  // card brings nothing while the first is in force.
  for (const _ of ['at the start', 'back from another app']) await ask('question.monthlyAutoSend')
  expect(me.purse.points).toBe(before + 80)
  const inForce = async () => (await ask('question.myMonthlyList', { status: 2 })).data.map(({ id }: { id: number }) => id)
  expect(await inForce()).not.toContain(second.id)
  time.now += 7 * DAY
  expect(await inForce()).toEqual([second.id])
})

test('a card that sends by itself gives as many days as were paid for, however late it is activated', async () => {
  const { ask, me, time } = shop
  // Activation at nine in the evening must still count as a full day: it brings the first 80
  // points at once.
  time.now = timeOf(2026, 10, 1, 21)
  const before = me.purse.points
  await buy('抽赏周卡')
  expect(me.purse.points).toBe(before + 80)
  // Eight more days are tried but only six may bring anything, since the first of the seven was
  // used up at activation: 7 × 80 = 560.
  for (let day = 1; day < 9; day++) {
    time.now += DAY
    await ask('question.monthlyAutoSend')
  }
  expect(me.purse.points).toBe(before + 7 * 80)
})

test('an order holds its card for a while; who pays later gets the money back, and nobody gets more than their share', async () => {
  const { ask, me, other, world, time } = shop
  // With one card left, the first order takes it out of sale before any money moves. Ordering
  // again returns the same pay_id instead of asking for a second card.
  kind('典藏月卡').left = 1
  const mine = (await order('典藏月卡')).data.pay_id
  expect((await order('典藏月卡')).data.pay_id).toBe(mine)
  expect(await order('典藏月卡', other)).toMatchObject({ msg: '该会员卡已售罄' })
  // After 16 minutes the hold has lapsed, so the other person can buy the last card and the late
  // payment has to be returned.
  time.now += 16 * MINUTE
  expect(await ask('question.checkMonthlyStock', { id: mine })).toMatchObject({ code: 1 })
  pay((await order('典藏月卡', other)).data.pay_id, other)
  pay(mine)
  expect(await ask('payment.quick_pay_result', { pay_id: mine })).toMatchObject({ msg: '订单已关闭，款项已原路退回' })
  expect(world.bank.taken()).toBe(kind('典藏月卡').price)
  expect([me, other].map((person) => world.memberCards.of(person).filter((card) => card.kind.days === 30).length)).toEqual([0, 1])
  // New stock rules out a sold-out answer, so the refusal can only come from the limit of one for
  // each person.
  kind('典藏月卡').left = 5
  expect(await order('典藏月卡', other)).toMatchObject({ msg: '每人限购1张' })
})

test('each month there are as many cards as in the beginning, whoever still has one ordered', async () => {
  const { time, world } = shop
  const card = kind('典藏月卡')
  // One minute before the month ends, so the order is placed in one month and lapses in the next.
  time.now = timeOf(2026, 11) - MINUTE
  await order('典藏月卡')
  expect(card.left).toBe(card.stock - 1)
  // The first step enters the new month and fills left up to 100. By the second, 29 minutes into
  // it, the order has lapsed; giving its card back on top of the new stock would make 101.
  for (const _ of ['a new month', 'too late to pay']) {
    time.now += 15 * MINUTE
    world.agenda.catchUp()
    expect(card.left).toBe(card.stock)
  }
})

test('what somebody still pays who has left goes back', async () => {
  const { me, world } = shop
  // The bill is fetched while the account still exists, then paid after the removal.
  const bill = orderText(world.bank.own(me, (await order('典藏月卡')).data.pay_id))
  removePerson(world, me)
  world.bank.pay(bill)
  expect([world.bank.taken(), kind('典藏月卡').left]).toEqual([0, kind('典藏月卡').stock])
})

test("whoever leaves, and what goes with them, stands in nobody's way when they come back", async () => {
  const { ask, me, world } = shop
  const { id } = kind('锦鲤周卡')
  pay((await order('典藏月卡')).data.pay_id)
  const join = async (as: Account) => (await ask('question.drawLottery', { id }, { as })).msg
  expect(await join(me)).toBe('报名成功')
  // Kept from before the removal, so that the new account belongs to the same person. Neither the
  // old draw entry nor the card already bought may count against it, though the kind has a limit
  // of one.
  const { mobile, realName, cardNo } = me
  removePerson(world, me)
  const again = world.accounts.register({ nickname: '又来了', mobile, realName, cardNo })
  expect(await join(again)).toBe('报名成功')
  expect(await order('典藏月卡', again)).toMatchObject({ code: 0 })
})

test('a card that is drawn for is sold to its winners alone, once', async () => {
  const { ask, me, world, time } = shop
  const newcomer = world.accounts.all[1]
  const { draw, id } = kind('锦鲤周卡')
  expect(await order('锦鲤周卡')).toMatchObject({ msg: '该会员卡需抽奖购买，请等待开奖' })
  expect(await ask('question.drawLottery', { id }, { as: newcomer })).toMatchObject({ code: 3 })
  for (const code of [0, 1]) expect(await ask('question.drawLottery', { id })).toMatchObject({ code })
  // The winners are known only from this moment, so won is read after the next request. Who they
  // are is left to chance, which is why my is compared with the list instead of a fixed answer.
  time.now = draw!.at
  const { data } = await ask('question.drawLotteryDetail', { id, card_id: id })
  expect(data.draw.detail_json).toHaveLength(5)
  const won = draw!.won!.map(({ person }) => person)
  expect(data.draw.my).toBe(won.includes(me))
  expect(await order('锦鲤周卡', newcomer)).toMatchObject({ msg: '您未中奖，暂不能购买' })
  pay((await order('锦鲤周卡', won[0])).data.pay_id, won[0])
  expect(await order('锦鲤周卡', won[0])).toMatchObject({ msg: '您已购买过该会员卡' })
  const mine = async () => (await ask('question.drawLotteryDetail', { id }, { as: won[0] })).data.draw
  expect(await mine()).toMatchObject({ my: true, is_buy: true })

  time.now += 10 * DAY
  world.agenda.catchUp()
  // The draw has to be read from the kind again, because the variable above still holds the
  // earlier one. The same winner is put in by hand: is_buy must be false, as their purchase
  // belongs to the draw before.
  const next = kind('锦鲤周卡').draw!
  next.won = next.entries = [newEntry(won[0])]
  expect(await mine()).toMatchObject({ my: true, is_buy: false })
})

test('whoever wins again while their last card is in force can buy; a card of an earlier draw comes back to nobody', async () => {
  const { me, other, world, time } = shop
  const card = kind('幸运月卡')
  // Reads card.draw at each call, so it sets the winners of whichever draw is current by then.
  const win = (...people: Account[]) => void (card.draw!.won = card.draw!.entries = people.map(newEntry))
  const pass = (ms: number) => {
    time.now += ms
    world.agenda.catchUp()
  }
  win(me, other)
  await buy('幸运月卡')
  // Lands one minute before the three days that winners have to buy run out, so the order is still
  // accepted.
  pass(card.draw!.at + 3 * DAY - MINUTE - time.now)
  expect(await order('幸运月卡', other)).toMatchObject({ code: 0 })
  // Now both the time to buy and the hold on the unpaid order are over. The lapsed order must not
  // add its card to the stock of the next draw.
  pass(16 * MINUTE)
  expect(card.left).toBe(card.stock)
  pass(DAY)
  // The 30-day card bought above is still in force here, yet it must not use up the limit of one
  // for a new win.
  win(me)
  expect(await order('幸运月卡')).toMatchObject({ code: 0 })
})

test('cards and their draws are for people, of whom there is an end', async () => {
  const { ask, world } = shop
  // Has a real name and a card number but no mobile, so the refusal can only be about the phone.
  const as = world.accounts.register({ nickname: '', mobile: '', identities: ['weixin-new'], realName: '林小满', cardNo: '2' })
  const refused = { code: codes.phone, msg: '请先绑定手机号' }
  expect(await order('典藏月卡', as)).toMatchObject(refused)
  expect(await ask('question.drawLottery', { id: kind('锦鲤周卡').id }, { as })).toMatchObject(refused)
})

test('whoever holds a card pays in the mall what it promises, and sees it before', async () => {
  const { ask, world, me, time } = shop
  const goods = world.goods.mall.goods.find(
    ({ cardDiscount, stock, delivery }) => cardDiscount && stock && delivery === 'express',
  )!
  const style = goods.styles.find(({ stock }) => stock)!
  const wish = { seller: 'mall', pieces: [{ goods, style, count: 1 }], address: world.addresses.defaultOf(me.id) } as const
  // Sets what a sale would charge, in cents, beside the member price that the goods page shows, so
  // the two cannot drift apart.
  const costs = async () => {
    const { attr } = (await ask('goods.detail', { id: goods.id })).data.goods
    const shown = attr.find(({ id }: { id: number }) => id === style.id).price_member
    return [world.sales.price(me, { ...wish, pieces: [...wish.pieces] }).goods, Math.round(shown * 100)]
  }
  expect(await costs()).toEqual([style.price, style.price])
  await buy('元气周卡')
  // The discount is the tenths that remain to be paid: with 9, a style of 1000 cents costs 900.
  const less = Math.round((style.price * Number(goods.cardDiscount)) / 10)
  expect(await costs()).toEqual([less, less])
  // Eight days outlast the seven of the card, and the full price returns.
  time.now += 8 * DAY
  expect(await costs()).toEqual([style.price, style.price])
})
