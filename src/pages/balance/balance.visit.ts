/*
 * Checks the wallet pages against books filled with known movements: amounts, paging, months,
 * details and the request to prove one's identity. Most visits share `wallet`, whose entries are
 * numbered so that a row on screen tells which page of the list it came from. Several of them hold
 * an answer back or change the account midway, to see that nothing outdated or foreign is shown.
 */
import { expect, test } from 'vitest'
import { user } from '@/core/logins/user'
import { monthOf } from '@/domain/dates'
import { visit } from '../../../tests/visit'

const DAY = 24 * 3_600_000
const box = { seriesId: 3, playId: 10, boxId: 1 }

/** A wallet with `many` entries of this month, the last of them from a draw. */
const wallet = (type: string, many = 25) =>
  visit(`/pages/balance/balance?type=${type}`, {
    as: 'owner',
    world({
      books,
      accounts: {
        all: [, , person],
      },
    }) {
      // Amounts are in hundredths. With 25 entries, 24 rewards of 100 beans less the draw of 150
      // leave 2250, shown as 22.50; with 3 entries, 200 less 150 leave 0.50, and 400 coins less 50
      // leave 3.50.
      for (let number = 1; number < many; number++)
        books.move({ person, kind: 'reward', title: `奖励${number}`, beans: 100, coins: 200 })
      books.move({ person, kind: 'purchase', title: '星际抽赏', order: 'VX7', beans: -150, coins: -50, draw: box })
    },
  })

test('a wallet tells what moved it, page by page, and each movement leads to its draw', async () => {
  const phone = await wallet('balance')
  await phone.sees(/账户岚豆 ?22\.50/)
  await phone.sees(/星际抽赏 ?-1\.50 .+ 零钱岚豆：22\.50/)
  expect(phone.asked('new_recharge.balanceList')[0]).toMatchObject({ date: monthOf(Date.now()), limit: '10', page: '1' })
  // The newest come first, ten to a page: the draw and 24 to 16, then 15 to 6, then 5 to 1. The
  // space after 奖励1 keeps 奖励10 to 奖励19 from matching.
  for (const last of ['奖励6', '奖励1 ']) {
    await phone.scrollDown()
    await phone.sees(last)
  }
  const heads = phone.asked('new_recharge.balance').length

  await phone.tap('星际抽赏')
  await phone.sees(/交易金额 ?-1\.50 交易时间.+交易详情 ?星际抽赏 交易单号 ?VX7/)
  expect(phone.text()).not.toContain('退款单号')
  await phone.back()
  await phone.sees('奖励1 ')
  // Coming back from the detail keeps the wallet as it was, with its pages loaded and its amount
  // not asked for again.
  expect(phone.asked('new_recharge.balance')).toHaveLength(heads)

  await phone.tap('星际抽赏')
  await phone.tap('查看该系列')
  await phone.until(() => phone.route() === 'plugins/blind_box/lottery/lottery-wuxian')
})

test('whoever is back at a month is told nothing of the one that they have left before it came', async () => {
  const phone = await wallet('balance', 3)
  await phone.sees('奖励1 ')
  // Holds back the list of the month before, so that it is still under way when the person returns
  // to this one.
  const release = phone.holds('new_recharge.balanceList', 1)
  await phone.tap('上一个月')
  await phone.tap('下一个月')
  await phone.sees('奖励1 ')
  // Leaves time for a loading sign that appears with a delay; a look straight away could miss it.
  await new Promise((done) => setTimeout(done, 900))
  expect(phone.text()).not.toContain('加载中')
  release()
})

test('a movement is told once, also when others come while the person reads', async () => {
  const phone = await wallet('balance')
  const person = phone.world.accounts.all[2]
  await phone.sees('奖励16')
  // The new entry pushes the others down by one, so the second page now runs from 16 to 7 and
  // brings 16 a second time.
  phone.world.books.move({ person, kind: 'reward', title: '刚到账', beans: 100 })
  await phone.scrollDown()
  await phone.sees('奖励7')
  await phone.scrollDown()
  await phone.sees('奖励1 ')
  const told = phone.text().match(/奖励\d+/g)
  expect(told).toEqual([...new Set(told)])
})

test('a month without movements is empty, and the amount stays', async () => {
  const phone = await wallet('virtual_coin', 3)
  await phone.sees(/Vexo币 ?3\.50/)
  await phone.sees('Vexo币岚豆：3.50')
  await phone.tap('下一个月')
  await phone.sees('暂无数据')
  expect(phone.text()).toMatch(/Vexo币 ?3\.50/)
  expect(phone.text()).not.toContain('奖励1')
})

test('nobody reads the books of others', async () => {
  const phone = await wallet('balance', 3)
  const [collector] = phone.world.accounts.all
  // An entry that does exist, but in the books of another account; the owner then opens it by its
  // id.
  const [entry] = phone.world.books.of(collector, 'beans', { since: Date.now() - 90 * DAY })
  await phone.page().$pages.open('/pages/balance/detail', { type: 'balance', id: entry.id })
  await phone.sees('返回')
  expect(phone.text()).not.toContain(entry.title)
})

test('whoever has not proved who they are is asked to in the wallet, and only there', async () => {
  const phone = await visit('/pages/user-center/user-center', { as: 'newcomer' })
  const look = () => phone.page().$pages.open('/pages/balance/balance', { type: 'balance' })
  await look()
  await phone.sees('账户安全提示')
  // The first step back closes the notice, the second leaves the wallet.
  await phone.back()
  await phone.misses('账户安全提示')
  await phone.back()
  // The answer about the identity arrives after the wallet has been left, and must not raise the
  // notice on the page below.
  const release = phone.holds('index.checkIdentityCard')
  await look()
  await phone.sees('账户岚豆')
  await phone.back()
  release()
  await phone.settles()
  expect(phone.text()).not.toContain('账户安全提示')
})

test('what is in a wallet is shown to nobody else', async () => {
  const phone = await wallet('balance', 3)
  await phone.sees(/账户岚豆 ?0\.50/)
  user.loginByToken('')
  await phone.sees('点击登录后查看')
  expect(phone.text()).not.toContain('0.50')
  // The next account has to see its own 0.00, not the 0.50 of the one before.
  user.loginByToken(phone.world.accounts.all[1].token)
  await phone.sees(/账户岚豆 ?0\.00/)
})
