/*
 * Walks the real-name form through simulated visits, from the typed entries over Alipay's sheet to
 * the confirmation or the objection. `fill` brings a newcomer to a complete form, and `submit`
 * sends it and picks an answer in the sheet, so a test spells out only what differs. Two tests
 * replace `identify` on the imported `logins` object, which outlives a single visit, so both put
 * the original back.
 */
import { expect, onTestFinished, test } from 'vitest'
import { momentOf } from '@/domain/dates'
import { phone as device } from '@/kit'
import { visit, type VisitOptions } from '../../../../tests/visit'

const PAGE = '/plugins/blind_box/real-name/index'
const NUMBER = '11010119900307123X'

/** The page with good entries, opened from another one. */
async function fill(options: VisitOptions = {}) {
  // The form is opened on top of another page because a finished check has to lead back there.
  // `options` is spread last and may replace `as`.
  const phone = await visit('/pages/order-submit/map', { as: 'newcomer', ...options })
  await phone.sees('vexo购')
  phone.page().$store.commit('user/showRealNameModal', true)
  void phone.page().$pages.open(PAGE)
  await phone.arrives(PAGE)
  await phone.type('请输入真实姓名', '南小新')
  await phone.type('请输入身份证号', NUMBER)
  await phone.tap('同意协议')
  return phone
}

/** Sends the form and answers in Alipay's sheet. */
async function submit(phone: Awaited<ReturnType<typeof fill>>, choice: string) {
  await phone.tap('同意授权并提交')
  await phone.sees('申请核验你的身份')
  await phone.tap(choice)
}

test('somebody who has proven who they are sees it, and can change nothing', async () => {
  const phone = await visit(PAGE, { as: 'collector' })
  await phone.sees('身份证号')
  const values = [...phone.element.querySelectorAll('input')].map(({ value, readOnly }) => [value, readOnly])
  // The number arrives masked: only its first four and last two characters can be read.
  expect(values).toEqual([
    ['林小满', true],
    [expect.stringMatching(/^1101\*+00$/), true],
  ])
  expect(phone.text()).not.toMatch(/支付宝账号|同意授权并提交/)
})

// Each row spoils one entry of a good form. The second number has 13 as its month; the third
// belongs to somebody born on 1 January seventeen years ago, who is not yet 18.
test.each([
  ['请输入真实姓名', '', '请输入姓名'],
  ['请输入身份证号', '110101199013071234', '请输入正确的身份证号'],
  ['请输入身份证号', `110101${momentOf(Date.now()).year - 17}01011234`, '本平台不对未成年开放'],
])('%s: "%s" is not sent', async (field, value, objection) => {
  const phone = await fill()
  await phone.type(field, value)
  await phone.tap('同意授权并提交')
  await phone.sees(objection)
  expect(phone.text()).not.toContain('申请核验你的身份')
})

test('where nothing opens Alipay people read so before they type their number', async () => {
  const { identify } = device.logins
  // Registered before the swap, so that the original returns even if an expectation below fails.
  onTestFinished(() => void (device.logins.identify = identify))
  device.logins.identify = undefined
  const phone = await visit(PAGE, { as: 'newcomer' })
  await phone.sees('请在最新版vexo购App中实名认证')
  await phone.picture('real-name-needs-app')
  expect(phone.element.querySelector('input')).toBeNull()
  await phone.tap('下载App')
  await phone.sees('https://www.vexo.example/download.html')
})

test.each(['ios', 'android'] as const)(
  'Alipay vouches for a person on %s, and their number stays out of every address',
  async (platform) => {
    const phone = await fill({ platform })
    const addresses: string[] = []
    const { fetch } = globalThis
    // Notes the address of each request and then passes it on unchanged, so the visit goes on as
    // usual.
    globalThis.fetch = (input, init) => {
      addresses.push(input instanceof Request ? input.url : String(input))
      return fetch(input, init)
    }
    await submit(phone, '同意授权')
    await phone.sees('实名认证完成，去消费')
    expect(phone.world.accounts.all[1]).toMatchObject({ realName: '南小新', cardNo: NUMBER })
    // On iOS the code has to be asked for once; on Android that question is never sent.
    expect(phone.asked('blind_box.get_ali_code')).toHaveLength(platform === 'ios' ? 1 : 0)
    // The name is looked for percent-encoded, the form it would take inside an address.
    expect(addresses.join()).not.toMatch(new RegExp(`${NUMBER}|${encodeURIComponent('南小新')}`))
    await phone.tap('确定')
    await phone.arrives('/pages/order-submit/map')
    expect(phone.page().$store.state.user.showRealNameModal).toBe(false)
  },
)

test('without agreement, without Alipay or with a refusal the form stays and can be sent again', async () => {
  const phone = await fill()
  await submit(phone, '没有安装支付宝')
  await phone.sees('请先安装支付宝后再重新授权')
  await phone.tap('确定')
  await submit(phone, '取消')
  await phone.sees('授权失败，请重新授权')
  expect(phone.asked('blind_box.get_ali_auth')).toHaveLength(0)
  const { identify } = device.logins
  // Puts the original back on its first call, then fails like a launch that was called off.
  // `askAlipay` turns this into `undefined`, so the form stays and the next submission meets the
  // real sheet.
  device.logins.identify = async () => {
    device.logins.identify = identify
    throw { errMsg: 'launch:fail cancel' }
  }
  await phone.tap('同意授权并提交')
  expect(phone.asked('blind_box.get_ali_code')).toHaveLength(1)

  phone.refuses('blind_box.identity_card_insert', '姓名与身份证号不一致')
  await submit(phone, '同意授权')
  await phone.sees('姓名与身份证号不一致')
  await phone.tap('重试')
  // Both steps are set to `lost` with a count of 1, and a single submission must still reach the
  // confirmation.
  for (const step of ['get_ali_auth', 'identity_card_insert'] as const) phone.behaves(`blind_box.${step}`, 'lost', 1)
  await submit(phone, '同意授权')
  await phone.sees('实名认证完成，去消费')
})
