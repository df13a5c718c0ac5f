/*
 * Plays through the settings against a simulated shop: picture, frame and name, binding WeChat,
 * switches, logging out and removing the account. Most tests compare what the screen says with
 * what the simulated servers hold in app.world, and several let an answer get lost or a server be
 * unreachable on the way. The later ones also look at what stays behind in the browser's storage.
 */
import { expect, test, vi } from 'vitest'
import { phone } from '@/kit'
import { store } from '@/store'
import { visit } from '../../../tests/visit'

const SETTINGS = '/plugins/set_up/index'

/**
 * Draws an empty canvas and gives the object URL of a real PNG, so that the upload has an actual
 * image to work on.
 */
const photo = () =>
  new Promise<string>((done) =>
    document.createElement('canvas').toBlob((blob) => done(URL.createObjectURL(blob as Blob)), 'image/png'),
  )

test('a new picture, frame and name are everywhere at once', async () => {
  // Must be in place before 更换头像 is tapped, since no real file chooser can be answered here.
  vi.spyOn(phone.files, 'chooseImage').mockResolvedValue([await photo()])
  const app = await visit(SETTINGS, { as: 'collector' })
  await app.sees('盲盒收藏家')
  await app.tap('更换头像')
  await app.sees('修改成功')
  await app.tap('头像挂件')
  await app.tap('立即使用')
  await app.sees('使用中')
  await app.back()
  await app.tap(/^昵称/)
  await app.sees('本月剩余免费修改次数：2次')
  // Two blanks count as an empty name.
  await app.type('用户昵称', '  ')
  await app.tap('确定修改')
  await app.sees('昵称不能为空')
  await app.type('用户昵称', '盲盒大王')
  await app.tap('确定修改')
  await app.until(() => store.state.user.info?.nickname === '盲盒大王')

  const { avatar, headFrame } = app.world.accounts.all[0]
  expect([avatar, headFrame]).toEqual([expect.stringContaining('/upload/'), expect.stringContaining('/frame/')])
  // The record of wins is a page outside the settings, so the new name, picture and frame must
  // have reached more than the page that changed them.
  await phone.pages.open('/plugins/blind_box/lottery/lottery?series_id=1&box_id=3')
  await app.tap('中赏记录')
  await app.sees('盲盒大王')
  const shown = [...app.element.querySelectorAll('.framed-avatar img')].map((img) => img.getAttribute('src'))
  expect(shown).toEqual(expect.arrayContaining([avatar, headFrame]))
})

test('after the free names of a month another one costs points, once the person knows it', async () => {
  const app = await visit(SETTINGS, {
    as: 'collector',
    // Two renames noted for this month use up the two free ones that the first test sees.
    world: ({ journal, accounts }) => [1, 2].forEach(() => journal.note(accounts.all[0], 'rename', null)),
  })
  const { purse } = app.world.accounts.all[0]
  const { points } = purse
  await app.tap(/^昵称/)
  await app.sees('本月剩余免费修改次数：0次')
  await app.type('用户昵称', '换个名字')
  await app.tap('确定修改')
  await app.sees('需要消耗200积分')
  // Being told the cost takes nothing yet; only the confirmation does.
  expect(purse.points).toBe(points)
  app.behaves('set_up.nickname', 'lost', 1)
  await app.tap(/^确定$/)
  await app.tapsAgain()
  await app.sees('修改成功')
  // The first answer was lost, yet 200 points are gone and not 400: the rename was paid for once.
  expect(purse.points).toBe(points - 200)
})

test('a WeChat account can be bound, unless it is somebody else’s', async () => {
  const app = await visit(SETTINGS, { as: 'newcomer' })
  const bind = async (choice: string) => {
    await app.tap(/^微信绑定/)
    await app.tap('确认')
    await app.tap(choice)
  }
  // This choice stands for a WeChat account that already belongs to somebody else, so binding
  // fails.
  await bind('允许')
  await app.sees('绑定失败')
  app.behaves('app_api.bind_open_id', 'lost', 1)
  await bind('换个新账号')
  await app.sees('绑定成功')
  await app.sees('微信绑定 已绑定')
  // Still the same person: binding adds a way to log in and doesn't change accounts.
  expect(store.state.user.info?.user_id).toBe(10_002)
  expect(app.stack()).toHaveLength(1)
})

test('a switch sets no other one back that was changed on another phone', async () => {
  const app = await visit(SETTINGS, { as: 'collector' })
  await app.sees('盲盒收藏家')
  const [me] = app.world.accounts.all
  // Changed on the servers after the app has read its user, so the app still holds older values.
  // If it sent all its switches and not just the tapped one, is_show_all_record would not stay 0.
  me.preferences = { is_auto_pond: 0, is_show_all_record: 0 }
  await app.tap('九宫格手动抽奖')
  await app.until(() => store.state.user.info?.is_auto_pond === 1)
  expect(me.preferences).toEqual({ is_auto_pond: 1, is_show_all_record: 0 })
  await app.tap('开启空空赏数字')
  // This switch is kept in the phone's own storage, not in the account's preferences.
  expect(phone.storage.get('IS_DISPLAY_EMPTY')).toBe('0')
})

test('a stranger is asked to log in, and sees nothing to set', async () => {
  const app = await visit(SETTINGS)
  await app.until(() => store.state.user.showLoginModal)
  expect(app.text()).not.toContain('注销账号')
})

test('logging out leads back to the user centre that the settings were opened from, and takes along what was theirs', async () => {
  const storage = { agree: true, search: { keyword: '13900000012', dateArr: [] } }
  const app = await visit('/pages/user-center/user-center', { as: 'collector', storage })
  await app.tap('设置')
  await app.tap('退出登录')
  await app.tap('确定')
  await app.sees('点击登录')
  expect(app.stack()).toEqual(['pages/user-center/user-center'])
  // One expected value for each planted key: a further key in storage needs a further entry here.
  expect(Object.keys(storage).map((key) => phone.storage.get(key))).toEqual(['', ''])
})

test('who logs out without a network stays here, logged out, and can log in again; the servers hear of it later', async () => {
  const app = await visit(SETTINGS, { as: 'collector' })
  await app.sees('盲盒收藏家')
  const { token } = app.world.accounts.all[0]
  // Both are cut off: the configuration as well as the logout itself, so the app must log out with
  // no help from the servers.
  app.behaves('index.new_config', 'unreachable')
  app.behaves('passport.logout', 'unreachable')
  await app.tap('退出登录')
  await app.tap('确定')
  await app.sees('已退出登录')
  await app.sees('立即登录')
  await app.sees('点击登录后查看')
  // The stack holds paths without the leading slash, hence slice(1).
  expect([app.text().includes('盲盒收藏家'), store.state.user.accessToken, app.stack()]).toEqual([false, '', [SETTINGS.slice(1)]])
  await app.restart()
  // The token is still valid on the servers after a restart, because the logout never reached
  // them. The online event below is what makes the app send it after all.
  expect(app.world.accounts.byToken(token)).toBeDefined()
  app.recovers('passport.logout')
  window.dispatchEvent(new Event('online'))
  await app.until(() => !app.world.accounts.byToken(token))
})

/**
 * Traces of two people on one phone: 10001, who removes the account, and 10002, whose unfinished
 * payment and searches must survive. 'buy-data' names nobody, but has to go too.
 */
const traces = {
  deeds: [
    { endpoint: 'order.pay', attempt: `${Date.now()}-1`, order_no: 'A', user_id: 10_001 },
    { endpoint: 'order.pay', attempt: `${Date.now()}-2`, order_no: 'B', user_id: 10_002 },
  ],
  search_history: { 10_001: ['云朵兔'], '10001/desk': ['13900000012'], 10_002: ['积木'] },
  agree: true,
  'buy-data': 'what is to be paid',
}
/**
 * Joins the stored values of both storages but not their keys, so the patterns below only search
 * what was written under a key.
 */
const left = () => [localStorage, sessionStorage].flatMap(Object.values<string>).join(' ')

test('whoever removes their account is a stranger afterwards, also when the answer gets lost', async () => {
  const app = await visit(SETTINGS, { as: 'collector', storage: traces })
  const { token } = app.world.accounts.all[0]
  await app.sees('盲盒收藏家')
  app.behaves('app_api.log_out', 'lost', 1)
  await app.tap(/^注销账号/)
  await app.sees('定金不予退还')
  await app.tap('取消')
  // Cancelling must send nothing at all.
  expect(app.asked('app_api.log_out')).toHaveLength(0)
  await app.tap(/^注销账号/)
  await app.tap('确认')
  await app.arrives('/pages/index/index')
  await app.sees('注销成功')
  expect(app.world.accounts.byToken(token)).toBeUndefined()
  expect(store.state.user.info).toBeNull()
  expect(left()).not.toMatch(/10001|云朵兔|what is to be paid/)
  // The order in which storage lists its entries is not fixed, so either may come first.
  expect(left()).toMatch(/"B".*积木|积木.*"B"/)
})

test('whoever still gets something from the shop reads what, and stays', async () => {
  const app = await visit(SETTINGS, {
    as: 'collector',
    world({ accounts, addresses, goods, sales }) {
      const [person] = accounts.all
      // Neither a presale nor nearly sold out, so that the order below can be placed in the least
      // amount allowed.
      const wanted = goods.market.goods.find(({ preSale, stock }) => !preSale && stock > 9)!
      const pieces = [{ goods: wanted, style: wanted.styles[0], count: wanted.least }]
      sales.order(person, { seller: 'market', pieces, address: addresses.defaultOf(person.id), given: true })
    },
  })
  await app.sees('盲盒收藏家')
  await app.tap(/^注销账号/)
  await app.tap('确认')
  await app.sees(/您购买的“.*”还未发出，请在发货后再注销账号/)
  // The number of accounts the simulated shop starts with; it must follow when that set changes.
  expect(app.world.accounts.all).toHaveLength(29)
})

test('with the code for its number an account can be removed too, but no other one', async () => {
  const app = await visit('/plugins/set_up/remove-account/index', { as: 'collector' })
  await app.until(() => store.state.user.info)
  const remove = async (mobile: string) => {
    await app.type('请输入手机号', mobile)
    await app.tap('获取验证码')
    await app.sees('验证码已发送')
    await app.type('请输入验证码', '123456')
    await app.tap('立即注销')
  }
  await app.sees('定金不予退还')
  // Somebody else's number, with a valid code. The agreement is asked for first, so the number is
  // only refused at the second tap on 立即注销.
  await remove('13800000003')
  await app.sees('登录/注册前请阅读并同意相关协议')
  await app.tap('同意协议')
  await app.tap('立即注销')
  await app.sees('只能注销当前登录账号的手机号')
  expect(app.world.accounts.all).toHaveLength(29)
  // Ends the wait between two codes; otherwise the second 获取验证码 could not be tapped yet.
  app.page().sms.endWait()
  await remove('13800000001')
  await app.sees('注销成功')
  await app.arrives('/pages/user-center/user-center')
  await app.sees('点击登录')
  expect(app.world.accounts.ofMobile('13800000001')).toEqual([])
})
