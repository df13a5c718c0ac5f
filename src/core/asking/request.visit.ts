/*
 * Runs the app against a test service and checks what `request`, `upload` and `mallConfig` make of
 * good, refused, unreadable and lost answers. A test opens the app with `visit`, tells the service
 * how to treat an endpoint, asks, and then looks at the result, the store or what the service was
 * asked. Where the moment matters, an answer is held back until the test has changed the token or
 * the settings, and then released.
 */
import { expect, test, vi } from 'vitest'
import { token } from '@/core/logins/token'
import { mallConfig } from '@/core/mall-config'
import type { Endpoint } from '@/domain/answers'
import { phone as device } from '@/kit'
import { store } from '@/store'
import { photograph } from '../../../service/test-shop'
import { visit } from '../../../tests/visit'
import { api } from './api'
import { request } from './request'
import { upload } from './upload'

/** A page that asks for nothing itself. */
const QUIET = '/pages/web/pay'
/**
 * Has no code on purpose: that is how `isLost` tells a lost answer from a refusal.
 */
const NO_ANSWER = { msg: '网络开了会儿小差，请稍后重试' }

// The web page already fails in `JSON.parse`. The other record and null can be parsed, but their
// code becomes NaN, which `request` takes for no answer. All cases end in the same rejection.
test.each([
  ['nothing', { nonsense: '' }],
  ['a web page', { nonsense: '<h1>502 Bad Gateway</h1>' }],
  ['another record', { nonsense: '{"status":"ok"}' }],
  ['null', { nonsense: 'null' }],
  ['no connection', 'unreachable'],
  ['a lost answer', 'lost'],
] as const)('%s instead of an answer fails with words for the person', async (_, behaviour) => {
  const phone = await visit('', { as: 'collector' })
  phone.behaves('user.user_info', behaviour)
  await expect(request({ url: api.user.user_info })).rejects.toEqual(NO_ANSWER)
})

test('a service that never answers has failed after a minute', async () => {
  const phone = await visit('', { as: 'collector' })
  phone.holds('user.user_info')
  // Faked only after the visit, so that the app starts on real timers.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  // Caught at once: the rejection comes while the timers advance, before the test awaits it, and
  // would count as unhandled.
  const asked = request({ url: api.user.user_info }).catch((failure) => failure)
  await vi.advanceTimersByTimeAsync(59_000)
  // The plain value wins the race only while `asked` is unsettled, so this looks without waiting.
  expect(await Promise.race([asked, 'waiting'])).toBe('waiting')
  await vi.advanceTimersByTimeAsync(1000)
  expect(await asked).toEqual(NO_ANSWER)
})

test('the token goes to the API and to nobody else', async () => {
  await visit(QUIET, { as: 'collector' })
  const sent = vi.spyOn(device.net, 'send').mockResolvedValue('{"code":0}')
  const addresses = [api.user.user_info, 'https://kefu.vexo.example/api/user', '/img/x.png']
  for (const url of addresses) await request({ url: url as Endpoint })
  const uploaded = vi.spyOn(device.files, 'upload').mockResolvedValue('{"code":0}')
  for (const url of [api.upload.file, addresses[1]]) await upload({ url, filePath: 'data:,x' })
  // Three requests, then two uploads: only the first of each kind goes to our own server and
  // carries the token.
  const tokens = [...sent.mock.calls, ...uploaded.mock.calls].map(([{ headers }]) => headers?.['X-Access-Token'])
  expect(tokens).toEqual([token.get(), undefined, undefined, token.get(), undefined])
  // The foreign address gets no headers whatsoever, so it doesn't learn the device or version
  // either.
  expect([sent.mock.calls[1][0].headers, uploaded.mock.calls[1][0].headers]).toEqual([{}, {}])
  sent.mockRestore()
  uploaded.mockRestore()
})

test('a token that the service no longer knows ends the login, a newer one stays', async () => {
  const phone = await visit('', { as: 'collector' })
  const release = phone.holds('user.user_info')
  phone.refuses('user.user_info', '请先登录', -1)
  const old = request({ url: api.user.user_info })
  // `request` reads its token before it first waits, so the old one is already under way.
  // `loseLogin` compares it with the current token and leaves the newer one alone.
  token.set('newer')
  release()
  await old
  expect(store.state.user.accessToken).toBe('newer')
  // The refusal still stands, but now the token sent is the current one, so the login ends.
  await request({ url: api.user.user_info })
  expect([store.state.user.accessToken, token.get(), store.state.user.info]).toEqual(['', '', null])
})

test('an old endpoint may write its code as a text', async () => {
  const phone = await visit(QUIET)
  phone.behaves('user.config', { nonsense: '{"code":"0","msg":"","data":5}' })
  expect(await request({ url: api.user.config })).toEqual({ code: 0, msg: '', data: 5 })
})

test('an identity check that is due is asked for at once', async () => {
  const phone = await visit('', { as: 'collector' })
  phone.refuses('user.config', '请先实名认证', 3)
  await request({ url: api.user.config })
  expect(store.state.user.showRealNameModal).toBe(true)
})

test('records, lists and texts reach the service as they are, by either method', async () => {
  const phone = await visit()
  const data = { name: 'a&b=1 😀', list: [{ id: 1 }], none: null }
  // Typed as `{}` it has no field names that `Only` could reject, so it may go to an endpoint that
  // doesn't read them.
  const any: {} = data
  await request({ url: api.user.address, data: any })
  await request({ url: api.user.address, method: 'POST', data: any })
  await request({ url: api.user.address, method: 'POST', form: any })
  const [read, posted, form] = phone.asked('user.address').slice(-3)
  // In an address or a form the number 1 arrives as the text "1" and null as an empty text; only
  // JSON keeps their types.
  const flat = { name: data.name, 'list[0][id]': '1', none: '' }
  expect(read).toMatchObject(flat)
  expect(posted).toEqual(data)
  expect(form).toEqual(flat)
})

test('an upload gives the answer as text, whatever it says, and fails when the file does not arrive', async () => {
  const phone = await visit('', { as: 'collector' })
  const picture = device.files.keep(new Blob([photograph(1, 1)], { type: 'image/png' }))
  const options = { url: api.upload.file, filePath: picture, fileType: 'image', fileName: '', mch_id: 0 }
  expect(JSON.parse((await upload(options)).data)).toMatchObject({ code: 0, data: { url: expect.stringContaining('/img/') } })
  // A refusal resolves as well: `upload` acts on two codes only and leaves the others to its
  // caller.
  phone.refuses('upload.file', '图片太大')
  expect(JSON.parse((await upload(options)).data)).toMatchObject({ code: 1, msg: '图片太大' })
  phone.behaves('upload.file', 'unreachable')
  await expect(upload(options)).rejects.toThrow()
})

const settingsAsked = (phone: Awaited<ReturnType<typeof visit>>) => phone.asked('new_integral.config').length

test('the settings are fetched once for all who ask, and a later run shows the stored ones at once', async () => {
  const phone = await visit(QUIET)
  const [one, other] = await Promise.all([mallConfig.getConfig(), mallConfig.getConfig()])
  expect(one).toEqual(other)
  await mallConfig.getConfig()
  expect(settingsAsked(phone)).toBe(1)

  // The theme differs from the served one and the service is out of reach, so "stored" can only
  // come from storage. The settings are asked for all the same.
  const stored = { ...one, theme: 'stored' }
  const later = await visit(QUIET, { storage: { _APP_CONFIG: stored }, behaves: { 'new_integral.config': 'unreachable' } })
  expect((await mallConfig.getConfig()).theme).toBe('stored')
  expect(store.state.mallConfig.theme).toBe('stored')
  expect(settingsAsked(later)).toBe(1)
})

test('settings that do not come fail for all who wait, and are asked for again', async () => {
  const phone = await visit(QUIET, { behaves: { 'new_integral.config': { code: 1, msg: '维护中' } } })
  const waiting = [mallConfig.getConfig(), mallConfig.getConfig()]
  expect(await Promise.allSettled(waiting)).toEqual(Array(2).fill({ status: 'rejected', reason: '维护中' }))
  phone.recovers('new_integral.config')
  const release = phone.holds('new_integral.config')
  // Counted afresh, since the failed round has been asked too.
  const before = settingsAsked(phone)
  const first = mallConfig.getConfig()
  // Without the reset the second call would share the first one's request, and the count would
  // rise by one only.
  mallConfig.resetConfig()
  const second = mallConfig.getConfig()
  await phone.until(() => settingsAsked(phone) === before + 2)
  release()
  expect(await first).toEqual(await second)
  expect((await mallConfig.refreshSettings()).length).toBeGreaterThan(0)
})

test('broken storage and a service that refuses everything leave an app with its defaults', async () => {
  const broken = ['_APP_CONFIG', 'featureOpen', '_USER_ACCESS_TOKEN', 'funcSetting']
  const refuse = { code: 1, msg: '系统维护中' }
  const phone = await visit('', {
    // JSON that breaks off, so that none of these keys can be read.
    world: () => broken.forEach((key) => localStorage.setItem(`vexo:${key}`, '{"broken')),
    behaves: {
      'new_integral.config': refuse,
      'index.new_config': refuse,
      'new_integral.version': { nonsense: '{"code":0}' },
      'vexo_shopping_market.cate': refuse,
    },
  })
  await phone.sees('系统维护中')
  expect(phone.route()).toBe('pages/home/index')
  expect(store.state.mallConfig).toMatchObject({ need_check_appid: [], limitStatus: 1, theme: 'classic-red' })
  expect(Object.values(store.state.open.featureOpen)).toHaveLength(9)
  expect(store.state.user.accessToken).toBe('')
  // The settings are still refused: the retry needs nothing but this endpoint to fill the page.
  phone.recovers('vexo_shopping_market.cate')
  await phone.tap('点击重试')
  await phone.sees('潮玩手办')
})
