/*
 * Tries passwords, codes, WeChat and Apple as an owner and as a stranger, then how logins end and
 * how an identity number is proved. Requests carry the name of a phone, and in one test a network
 * address, and the answers depend on both. Failed tries add up, so each test gets a new shop; the
 * helpers read the shared variables when they are called and thus use the latest one.
 */
import { beforeEach, expect, test } from 'vitest'
import { openShop, type Shop } from '../../test-shop'

const MINUTE = 60_000
const stranger = { as: { token: '' }, phone: 'stranger' }
const owner = { as: { token: '' }, phone: 'owner' }

let { me, ask, time, service, world }: Shop = openShop()
beforeEach(() => {
  ;({ me, ask, time, service, world } = openShop())
})

const sendCode = (how: typeof owner) => {
  // The clock moves before the code is sent, so the minutes a test adds afterwards count from the
  // sending.
  time.now += MINUTE
  return ask('app_api.send_code', { mobile: me.mobile }, how)
}
const withCode = (code: string, how: typeof owner) => ask('app_api.code_login', { mobile: me.mobile, code }, how)
const withPassword = (password: string, how: typeof owner) => ask('app_api.username_login', { mobile: me.mobile, password }, how)
const opens = async (token: string) => (await ask('user.user_info', {}, { as: { token } })).code === 0

test('whoever guesses at a number keeps nobody out who has used it on their phone', async () => {
  // This login makes the phone a known one for the account, which spares it the refusals that the
  // stranger brings about.
  expect((await withPassword('vexo123', owner)).code).toBe(0)
  for (let tried = 0; tried < 11; tried++) await withPassword(`vexo${tried}`, stranger)
  expect((await withPassword('vexo123', stranger)).msg).toContain('次数过多')
  expect((await withPassword('vexo123', { ...stranger, phone: 'another' })).msg).toContain('次数过多')
  // Goes on until the stranger is refused another code; without an end to the sending, this loop
  // would never stop.
  while (!(await sendCode(stranger)).code) for (let tried = 0; tried < 5; tried++) await withCode('000000', stranger)
  expect((await withCode('123456', stranger)).code).toBe(1)
  expect((await withPassword('vexo123', owner)).code).toBe(0)
  expect((await sendCode(owner)).code).toBe(0)
  // The code was sent for the owner's phone and is of no use on another, even when it is typed
  // correctly.
  expect((await withCode('123456', stranger)).code).toBe(1)
  expect([(await withCode('123456', owner)).code, (await withCode('123456', owner)).code]).toEqual([0, 1])
})

test.each([
  [9, 0],
  [11, 1],
])('a code that was sent %d minutes ago is answered with %d', async (minutes, code) => {
  await sendCode(owner)
  time.now += minutes * MINUTE
  expect((await withCode('123456', owner)).code).toBe(code)
})

test('one password can be tried on a few numbers only, and whoever shares the line gets in all the same', async () => {
  const over = (line: string, phone: string) => ({ ...stranger, phone, headers: { 'X-Forwarded-For': line } })
  const logIn = (mobile: string, password: string, how: object) => ask('app_api.username_login', { mobile, password }, how)
  const { mobile, password } = me
  const [home, other] = [over('2001:db8:1:2::1', 'owner'), over('203.0.113.7', 'new')]
  await logIn(mobile, password, home)
  await logIn(mobile, 'vexo321', home)
  const guess = async (number: number, how: object) => (await logIn(`1390000${1000 + number}`, 'qwerty', how)).msg
  // One password on six numbers: five get the plain answer that it is wrong, and the sixth is
  // turned away before that.
  const onePhone = await Promise.all(Array.from({ length: 6 }, (_, number) => guess(number, over('198.51.100.1', 'thief'))))
  expect(onePhone.filter((msg) => msg === '手机号或密码错误')).toHaveLength(5)
  const oneLine: string[] = []
  // Every guess has a phone and an address of its own, but the addresses share their first four
  // groups and count as one line, which ends after 20.
  for (let number = 0; number < 30; number++)
    oneLine.push(await guess(number, over(`2001:db8:1:2::${number}`, `phone ${number}`)))
  expect(oneLine.filter((msg) => msg === '手机号或密码错误')).toHaveLength(20)
  // The right password doesn't help a new phone on this line, which is sent to the login by code.
  // The known phone gets in here, and a new one does on another line.
  expect((await logIn(mobile, password, { ...home, phone: 'new' })).msg).toContain('请使用验证码登录')
  expect([(await logIn(mobile, password, home)).code, (await logIn(mobile, password, other)).code]).toEqual([0, 0])
})

test('a login ends on its phone alone, and a new password ends all others', async () => {
  const logIn = async (phone: string) => (await withPassword('vexo123', { ...owner, phone })).data.access_token as string
  const [first, second, third] = [await logIn('first'), await logIn('second'), await logIn('third')]
  await ask('passport.logout', {}, { as: { token: first } })
  expect([await opens(first), await opens(second), await opens(third)]).toEqual([false, true, true])

  const changer = { as: { token: second }, phone: 'second' }
  await sendCode(changer)
  const wish = { mobile: me.mobile, code: '123456', password: 'another' }
  // Read before the change, so that it is the token of the earlier login that is tried afterwards.
  const old = me.token
  expect((await ask('app_api.change_pwd', wish, changer)).code).toBe(0)
  // The login that changed the password stays open, and the others end with the old password.
  expect([await opens(second), await opens(third), await opens(old)]).toEqual([true, false, false])
})

test('WeChat and Apple let in whom the phone vouches for, once, and no invented text', async () => {
  const count = world.accounts.all.length
  const logIn = (code: string) => ask('app_api.wx_app_login', { code }, stranger)
  for (const invented of ['weixin-demo', 'weixin-new', 'x', '']) expect((await logIn(invented)).code).toBe(1)
  expect((await ask('app_api.apple_app_login', { unionid: 'apple-demo' }, stranger)).code).toBe(1)
  const body = JSON.stringify({ provider: 'weixin' })
  const { code } = await (await service.fetch(new Request('http://shop/phone/account', { method: 'POST', body })))!.json()
  // The code is taken away when it is first used, so the same one fails the second time.
  expect([(await logIn(code)).data.user_id, (await logIn(code)).code]).toEqual([me.id, 1])
  expect(world.accounts.all).toHaveLength(count)
})

test('an identity number is no obstacle for its owner, whatever name somebody has typed with it before', async () => {
  const [, newcomer, , other] = world.accounts.all
  const prove = async (as: typeof me, real_name: string) => {
    // Without this agreement in Alipay the proof below would be refused before name and number are
    // looked at.
    await ask('blind_box.get_ali_auth', { auth_code: world.identities.authorise(as.id) }, { as })
    return (await ask('blind_box.identity_card_insert', { real_name, identity_card: '11010119900307123X' }, { as })).code
  }
  expect([await prove(newcomer, '假名'), await prove(other, '南小新')]).toEqual([0, 0])
  // One number under two names doesn't make two accounts one person.
  expect(world.people.isSame(newcomer, other)).toBe(false)
})
