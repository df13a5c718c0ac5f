/*
 * Follows coupons between the centre that hands them out, the wallet that keeps them and the
 * friends they are given to. A single app plays several people: loginByToken() changes who is
 * logged in, and a relaunch opens the page for that person. The tests compare the screen with
 * world.coupons, and change the latter directly when something happens on another phone.
 */
import { expect, test, vi } from 'vitest'
import { user } from '@/core/logins/user'
import { readDate } from '@/domain/dates'
import { phone as kit } from '@/kit'
import { linkTo } from '@/kit/query'
import { visit, type Visit } from '../../../tests/visit'

const WALLET = '/pages/coupon/index/index'
const CENTRE = '/pages/coupon/list/list'

/**
 * person is an index into the accounts: 0 is the collector, 1 the newcomer and 2 a third person.
 */
const coupons = ({ world }: Visit, person: number) => world.coupons.of(world.accounts.all[person].id)

/** The path that a friend gets, out of the card that WeChat was asked to send. */
async function giveAway(app: Visit): Promise<string> {
  // The spy keeps the real share from running and records its argument, out of which the path is
  // read. That path comes without a leading slash, so one is added.
  const share = vi.spyOn(kit.sharing, 'share').mockResolvedValue(undefined)
  await app.tap('转赠好友')
  await app.until(() => share.mock.calls.length)
  return `/${share.mock.calls[0][0].miniProgram!.path}`
}

test('a coupon that is given away belongs to the first friend who accepts it', async () => {
  const app = await visit(WALLET, { as: 'collector' })
  await app.tap(/永久有效的老朋友券/)
  await app.sees('立即使用')
  const link = await giveAway(app)
  // Counted after sharing but before anybody accepts: the coupon still belongs to the giver, so
  // only the acceptance may change the numbers.
  const before = [0, 1, 2].map((person) => coupons(app, person).length)

  user.loginByToken(app.world.accounts.all[1].token)
  await kit.pages.relaunch(link)
  // Declining must not use up the gift, so the same link is opened again and accepted next.
  await app.tap('还是算了')
  await app.sees('新人见面礼')
  await kit.pages.relaunch(link)
  await app.tap('欣然接受')
  // A second tap in a row must not take the coupon twice; the counts below allow the friend
  // exactly one more.
  await app.tapsAgain()
  await app.sees('领取成功')
  await app.tap('收到')
  await app.sees('盲盒收藏家赠送')
  expect([0, 1, 2].map((person) => coupons(app, person).length)).toEqual([before[0] - 1, before[1] + 1, before[2]])

  user.loginByToken(app.world.accounts.all[2].token)
  await kit.pages.relaunch(link)
  await app.tap('欣然接受')
  await app.sees('来晚了，该优惠券已被领取')
  await app.tap('收到')
  user.loginByToken(app.world.accounts.all[0].token)
  await kit.pages.relaunch(WALLET)
  await app.tap('已赠')
  await app.sees('已赠给新来的小南')
})

test('a coupon that was used or given away meanwhile is no longer offered for it', async () => {
  const app = await visit(WALLET, { as: 'collector' })
  await app.tap(/永久有效的老朋友券/)
  await app.sees('转赠好友')
  const { id } = coupons(app, 0).find(({ kind }) => kind.name === '永久有效的老朋友券')!
  // Leaves the wallet and comes back, which makes the page look at the coupon again after the
  // world has changed.
  const lookAway = async () => {
    await kit.pages.open(CENTRE)
    await app.back()
  }
  app.world.coupons.take(app.world.accounts.all[0].id, id, 'B1')
  await lookAway()
  await app.sees('已使用')
  app.world.coupons.giveBack('B1')
  await lookAway()
  await app.sees('转赠好友')
  // This time there is no look away: the page still offers the gift, and the refusal comes only
  // when it is tapped.
  app.world.coupons.accept(app.world.accounts.all[1].id, app.world.coupons.share(app.world.accounts.all[0].id, id))
  await app.tap('转赠好友')
  await app.sees('该优惠券已转赠给好友 返回')
})

/** What a friend of the collector opens. */
const giftLink = ({ accounts, coupons: { of, share } }: Visit['world']) => {
  const [{ id }] = accounts.all
  return linkTo(WALLET, { user_coupon_id: share(id, of(id)[0].id), present: true })
}

test('a friend who never hears that the coupon is theirs finds it, and may accept it again', async () => {
  const app = await visit('/pages/home/index', { as: 'newcomer', behaves: { 'new_integral.receive': 'lost' } })
  const link = giftLink(app.world)
  await kit.pages.open(link)
  await app.tap('欣然接受')
  await app.sees('网络开了会儿小差')
  await app.tap('收到')
  // The acceptance went through although its answer was lost, so the wallet already shows the
  // coupon behind the error.
  await app.until(() => app.text().match(/新人见面礼/g)?.length === 2)
  app.recovers('new_integral.receive')
  await kit.pages.relaunch(link)
  await app.tap('欣然接受')
  await app.sees('领取成功')
  await app.tap('收到')
  await app.sees('盲盒收藏家赠送')
  // Accepting again succeeds for the same person but adds nothing: the newcomer has their own
  // coupon and the gift.
  expect(coupons(app, 1)).toHaveLength(2)
})

test('whoever gets a coupon before they are logged in logs in first', async () => {
  let link = ''
  const app = await visit('/pages/home/index', { world: (world) => void (link = giftLink(world)) })
  await kit.pages.open(link)
  await app.tap('欣然接受')
  await app.until(() => app.page().$store.state.user.showLoginModal)
  // Nothing may be sent before the login. Afterwards the acceptance goes on by itself, without
  // another tap.
  expect(app.asked('new_integral.receive')).toEqual([])
  user.loginByToken(app.world.accounts.all[1].token)
  await app.sees('领取成功')
})

test('the tabs tell used, expired and given coupons apart, and each begins in the first order', async () => {
  const app = await visit(WALLET, { as: 'collector' })
  await app.tap('到期时间')
  await app.tap('到期时间')
  // The second tap on the same heading turns the order round, which gives the next tab something
  // to reset.
  await app.until(() => app.asked('new_integral.user_coupon').at(-1)?.sort === '-1')
  await app.tap('已用')
  await app.sees('已使用')
  expect(app.asked('new_integral.user_coupon').at(-1)).toMatchObject({
    status: '2',
    sort_type: 'created_at',
    sort: '1',
    page: '1',
  })
  await app.tap('获赠')
  await app.sees('暂无相关优惠券')
  expect(app.text()).not.toContain('领取时间')
  // The query chooses the tab to begin with, so a link can lead past the first one.
  await kit.pages.relaunch(`${WALLET}?activeThreeTab=3&activeTab=1`)
  await app.sees('待激活')
  expect(app.element.querySelector('[aria-selected=true]')?.textContent).toContain('待激活')
})

test('the centre gives each kind once, and the wallet has it', async () => {
  const app = await visit(CENTRE, { as: 'newcomer' })
  await app.sees('20 满99可用 抽赏满减券 适用范围：全场通用')
  await app.sees('适用分类：毛绒玩偶、收藏卡牌')
  const before = coupons(app, 1).length
  await app.tap('立即领取')
  await app.tapsAgain()
  await app.sees('领取成功')
  // One kind counts as received from the start, the gift for newcomers; the tap makes it two, and
  // the discount coupon below makes it three.
  await app.until(() => app.text().match(/已领取/g)?.length === 2)
  expect(coupons(app, 1)).toHaveLength(before + 1)
  await app.tap('抽赏折扣券')
  await app.sees('8.5折')
  await app.tap('立即领取')
  await app.sees('转赠好友')
  await app.back()
  await app.until(() => app.text().match(/已领取/g)?.length === 3)
})

test('a coupon that was received counts as such, though the list comes anew meanwhile', async () => {
  const app = await visit(CENTRE, { as: 'newcomer' })
  await app.tap('抽赏满减券')
  await app.sees('立即领取')
  // Both answers are held so that the list arrives while the receipt is under way. The receipt
  // then has to mark the new row, not the one that was tapped.
  const list = app.holds('new_integral.coupon')
  await app.back()
  await app.arrives(CENTRE)
  const received = app.holds('coupon.receive')
  await app.tap('立即领取')
  await app.until(() => app.asked('coupon.receive').length)
  const [old] = app.page().list.rows
  list()
  // A different first row proves that the new list has replaced the old one before the receipt is
  // answered.
  await app.until(() => app.page().list.rows[0] !== old)
  received()
  await app.until(() => app.text().match(/已领取/g)?.length === 2)
})

test('whoever waits in the centre for the next month sees what there is then', async () => {
  // Only Date is faked, so timers and waiting still run in real time. The clock stands 30 seconds
  // before the month ends and is then set 2 seconds into the next.
  vi.useFakeTimers({ toFake: ['Date'], now: readDate('2026-10-31 23:59:30') })
  const app = await visit(CENTRE, { as: 'newcomer' })
  await app.tap('立即领取')
  await app.until(() => app.text().match(/已领取/g)?.length === 2)
  vi.setSystemTime(readDate('2026-11-01 00:00:02'))
  // The gift for newcomers comes once.
  await app.until(() => app.text().match(/已领取/g)?.length === 1)
  vi.useRealTimers()
})

test.each(['/pages/coupon/details/details?id=3', '/pages/coupon/give/give?coupon_id=3'])(
  'who comes back from using a coupon is offered no use of it: %s',
  async (page) => {
    const app = await visit(page, { as: 'newcomer' })
    await app.tap('立即领取')
    await app.sees('领取成功')
    if (page.includes('give')) await app.tap('我知道了')
    await app.tap('立即使用')
    await app.arrives('/pages/index/index')
    const { id } = app.world.accounts.all[1]
    // Uses up the newest coupon in the world while its page lies beneath another, so the page must
    // ask again on return to stop offering it.
    app.world.coupons.take(id, app.world.coupons.of(id).at(-1)!.id, 'B1')
    kit.pages.back()
    await app.sees('已领取')
    await app.misses('立即使用')
  },
)

test('a friend who was shown a coupon can have it too', async () => {
  const app = await visit('/pages/coupon/give/give?coupon_id=3', { as: 'newcomer' })
  await app.tap('立即领取')
  await app.sees('领取成功')
  await app.tap('我知道了')
  await app.tap('立即使用')
  await app.arrives('/pages/index/index')
})

test('a coupon that a friend has shown says who it was', async () => {
  const app = await visit('/pages/coupon/give/give?coupon_id=3&user_id=10001', { as: 'newcomer' })
  await app.sees(`${app.world.accounts.byId(10_001)!.nickname} 送你一张优惠券`)
})

test('nobody is offered a coupon that a friend has shown too late', async () => {
  const app = await visit('/pages/coupon/give/give?coupon_id=12', {
    as: 'newcomer',
    // The period ends at the very moment the world is set up, so the coupon has expired by the
    // time the page shows it.
    world: ({ coupons, now }) => void (coupons.kind(12).period!.end = now()),
  })
  await app.sees('已过期')
  expect(app.text()).not.toContain('立即领取')
})
