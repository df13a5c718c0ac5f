/*
 * Serves the built app and drives it in each listed engine through scrolling, paying for a draw,
 * shipping prizes, buying goods, sending a photograph and saving a poster. The whole group shares
 * one server, one engine and one phone, set up once with a login that the tests rely on. Each test
 * opens its own address first, so it does not depend on the page where the one before it ended.
 * Functions given to `phone.run` read the document of the app, not of the test.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest'
import { serveBuiltApp } from '../scripts/built-app.js'
import { engines, type Engine } from './engines'
import { phoneWith } from './engines/phone'

/** Of the pages that people open the app on, all are taller than a phone. */
const mainPages = [
  '/pages/home/index',
  '/pages/index/index',
  '/pages/user-center/user-center',
  '/plugins/blind_box/index/index',
  '/plugins/blind_box/lottery/lottery?series_id=1&box_id=1',
  '/plugins/blind_box/lottery/lottery-wuxian?series_id=2',
  '/pages/coupon/index/index',
  '/pages/goods/goods?id=5002',
]

/** What people do most, from the login on, in each browser that they have on their phones. */
describe.each(engines)('%s', (name, path, start) => {
  let app: Awaited<ReturnType<typeof serveBuiltApp>>
  let engine: Engine | undefined
  let phone: ReturnType<typeof phoneWith>
  beforeAll(async () => {
    app = await serveBuiltApp()
    engine = path ? await start(path) : undefined
    // Without a path `start` is not even called. In CI a missing engine fails the group; elsewhere
    // the setup ends here and the tests are skipped.
    if (!engine) {
      if (process.env.CI) throw new Error(`There is no ${name}`)
      return
    }
    phone = phoneWith(engine, app.url)
    await phone.opens('/pages/user-center/one-login/index')
    await phone.taps('同意协议')
    await phone.taps('本机号码登录')
    await phone.taps('本机号码一键登录')
    await phone.arrives('/pages/index/index')
  })
  beforeEach(({ skip }) => skip(!engine, `There is no ${name}`))
  afterAll(async () => {
    await engine?.close()
    // The server runs even when no engine was found, so it is closed either way.
    app.close()
  })

  test.each(mainPages)('%s scrolls to its end', async (address) => {
    await phone.opens(address)
    const scrolls = () => {
      const scroller = [...document.querySelectorAll('.page__scroller')].at(-1)!
      const { scrollHeight, clientHeight } = scroller
      scroller.scrollTo({ top: scrollHeight, behavior: 'instant' })
      // The scroller must have moved at all, so a page that fits its frame fails. Just under two
      // pixels of slack allow for fractional positions: with a height of 2000 and 700 in view,
      // 1298.5 passes and 1298 does not.
      return scroller.scrollTop > 0 && scroller.scrollTop + clientHeight > scrollHeight - 2 && clientHeight <= innerHeight
    }
    await phone.until(() => phone.run(scrolls), 'The page stands still')
  })

  test('a box draw is paid and seen, its prize in its size', async () => {
    await phone.opens('/plugins/blind_box/lottery/lottery?series_id=1&box_id=1')
    await phone.taps('跳过教程')
    await phone.taps('岚×1 ')
    await phone.taps('积分：')
    await phone.taps('不使用积分')
    await phone.taps('确认')
    await phone.taps('同意协议')
    await phone.taps('立即支付')
    await phone.taps('支付')
    await phone.taps('确认付款')
    await phone.sees('恭喜获得')
    const size = await phone.run(() => {
      const card = document.querySelector('.prize-card')!
      // Computed font sizes may be fractions, so 21.6px counts as 22.
      return [card.clientWidth, Math.round(parseFloat(getComputedStyle(card.querySelector('p')!).fontSize))]
    })
    expect(size).toEqual([200, 22])
    await phone.taps('收下')
    // Whoever only taps is back there, too, and sees no frame around it.
    const isBack = () => document.activeElement?.textContent?.trim().startsWith('岚×1')
    await phone.until(() => phone.run(isBack), 'The focus is elsewhere')
    // Read only once the focus is back, as until then another element would be measured.
    expect(await phone.run(() => getComputedStyle(document.activeElement!).outlineStyle)).toBe('none')
  })

  test('prizes are packed and sent to a new address', async () => {
    await phone.opens('/plugins/blind_box/bag/bag')
    await phone.taps('共计')
    await phone.taps('全选')
    await phone.taps('发货')
    await phone.taps('去发货')
    await phone.taps('漕溪北路')
    await phone.taps('手动添加')
    await phone.types('收货人', '林小满')
    await phone.types('手机号码', '13800000001')
    await phone.types('街道、楼牌号', '文三路478号')
    await phone.taps('请选择')
    await phone.taps('浙江省')
    await phone.taps('确认')
    await phone.taps('保存地址')
    // Finds the new address by the street typed above, so the two texts must stay alike.
    await phone.taps('文三路478号')
    await phone.taps('确认发货')
    await phone.sees('申请成功')
  })

  test('goods of the mall are bought', async () => {
    await phone.opens('/pages/goods/goods?id=5002')
    await phone.taps('立即购买')
    await phone.taps('月牙')
    await phone.taps('立即购买')
    await phone.taps('提交订单')
    await phone.taps('微信支付')
    await phone.taps('去支付')
    await phone.taps('确认付款')
    await phone.sees('订单提交成功')
  })

  test('a photograph is sent', async () => {
    await phone.opens('/plugins/user_feature_feedback/user_feature_feedback')
    // Seven characters, one more than the six that the field's hint speaks of.
    await phone.types('请输入6个字', '图片一直打不开')
    // The person is still choosing when the browser tidies up.
    await phone.run(() => void (HTMLInputElement.prototype.click = () => {}))
    await phone.taps('添加图片')
    // Setting `files` fires no event, so `change` is dispatched by hand. `toBlob` calls back
    // later, after this function has returned; the count looked for next tells that the picture
    // has arrived.
    await phone.run(() => {
      const picker = document.querySelector<HTMLInputElement>('input[type=file]')!
      const canvas = Object.assign(document.createElement('canvas'), { width: 400, height: 300 })
      canvas.toBlob((photograph) => {
        const chosen = new DataTransfer()
        chosen.items.add(new File([photograph!], 'photo.png', { type: 'image/png' }))
        picker.files = chosen.files
        picker.dispatchEvent(new Event('change'))
      })
    })
    await phone.sees('1/4')
    await phone.taps('提交反馈')
    await phone.taps('确定')
    await phone.sees('提交成功')
  })

  test('a poster is saved', async () => {
    await phone.opens('/pages/poster/poster?card_id=1')
    await phone.taps('保存图片')
    await phone.sees('保存成功')
  })
})
