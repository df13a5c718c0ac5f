/*
 * Tests the ways to share goods: posters drawn on the phone or by the servers, the sheet that
 * offers them, and the dialog with a Channels link. Posters are judged by reading their code as a
 * camera would, so a code that is drawn but can't be read fails. The dialog's tests move a faked
 * clock second by second and count the requests.
 */
import jsQR from 'jsqr'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { api } from '@/core/asking/api'
import type { PosterInfo } from '@/domain/poster'
import { place, visit } from '../../../../tests/visit'
import GoodsPoster from '../poster/goods-poster.vue'
import AppShareQrCode from './app-share-qr-code.vue'
import AppShareVideoNumber from './app-share-video-number.vue'

/** What a phone's camera reads in a picture, drawn as wide as a phone shows it. */
async function scan(picture: HTMLImageElement | HTMLCanvasElement): Promise<string | undefined> {
  // A canvas can be read at once, but a picture that isn't decoded yet would be drawn as nothing.
  if (picture instanceof HTMLImageElement) await picture.decode()
  const canvas = Object.assign(document.createElement('canvas'), { width: 750, height: 1334 })
  const context = canvas.getContext('2d') as CanvasRenderingContext2D
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  // Gives undefined when no code is found, so the comparison fails with a clear difference instead
  // of an exception.
  return jsQR(context.getImageData(0, 0, canvas.width, canvas.height).data, canvas.width, canvas.height)?.data
}

const link = `${location.origin}/?user_id=10001#/pages/goods/goods?id=5004`

/**
 * Made to be difficult: the name is too long, and of the three pictures one leads nowhere and one
 * has no source. The code must be readable all the same.
 */
const info: PosterInfo = {
  name: '甜梦熊 四季花园桌面摆件，一个长得放不进两行所以在末尾要被省略号代替的名字',
  remark: '在书桌上种一座小花园',
  price: '￥99999.99',
  flash_price: '￥0.00',
  pic_list: ['/img/figure/g3.png', '/img/nowhere', ''],
  nickname: '盲盒收藏家',
  avatar: '/img/avatar/10001.png',
  link,
}

test.each([1, 2, 3, 4])('a phone reads the code on a poster of layout %i', async (style) => {
  const phone = await place(GoodsPoster, { info, form: { color: '#333333', style, typesetting: 3, type: 2 } })
  const canvas = phone.element.querySelector('canvas') as HTMLCanvasElement
  // A new canvas is 150 high, so this height tells that the poster has been given its size.
  await phone.until(() => canvas.height === 1334)
  expect(await scan(canvas)).toBe(link)
  await phone.picture(`poster-${style}`)
})

test('the poster that the servers make leads to the same goods', async () => {
  // Any page would do, as it only lends its $request to ask for the poster.
  const phone = await visit('/pages/comments/comments', { as: 'collector' })
  const page = phone.page()
  const { data } = await page.$request({
    url: `${api.poster.goods_new}&goods_id=5004`,
    data: { color: '#4a90e2', style: 2, typesetting: 2, type: 1 },
  })
  const drawn = await fetch(data.pic_url).then((answer) => answer.blob())
  // Reading the answer into a blob first gives the picture a local address, so that the canvas
  // stays readable.
  const picture = Object.assign(new Image(), { src: URL.createObjectURL(drawn) })
  expect(await scan(picture)).toBe(link)
})

describe('the share sheet', () => {
  const coupon = `${api.poster.coupon}&coupon_id=2`

  test('draws the poster of a record, ready to be saved', async () => {
    const phone = await place(AppShareQrCode, { value: true, title: '生成优惠券海报', url: coupon }, { as: 'collector' })
    await phone.sees('发送给好友')
    await phone.tap('生成优惠券海报')
    // The sheet asks to be closed before the poster is there. The next line does so in the
    // parent's place, and the poster must still arrive.
    expect(phone.events).toEqual([['input', false]])
    phone.props.value = false
    // The finished poster is shown from a blob, which sets it apart from the other pictures of the
    // sheet.
    const poster = await phone.until(() => phone.element.querySelector<HTMLImageElement>('img[src^="blob:"]') ?? undefined)
    expect(await scan(poster)).toContain('#/pages/coupon/give/give?coupon_id=2')
    await phone.picture('share-poster')
  })

  test('tells why there is no poster and closes', async () => {
    const phone = await place(AppShareQrCode, { value: true, url: coupon })
    phone.refuses('poster.coupon', '优惠券不存在')
    await phone.tap('生成海报')
    await phone.sees('优惠券不存在')
    // The sheet for saving must not stay open without a poster in it.
    await phone.misses('保存图片')
  })

  test('leaves the card for a friend to the page', async () => {
    const phone = await place(AppShareQrCode, { value: true, goods: { id: 5004 } })
    await phone.tap('发送给好友')
    // The sheet closes first and then passes the wish on; sending the card is left to the parent.
    expect(phone.events).toEqual([['input', false], ['share']])
    await phone.picture('share-sheet')
  })
})

describe('the Channels link', () => {
  // setTimeout is left out and stays real, so waits built on it go on while the seconds are moved
  // by hand.
  beforeEach(() => void vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] }))
  afterEach(() => void vi.useRealTimers())

  // Placed closed, since the tests open it through isShow and so see what the change sets off.
  const dialog = () => place(AppShareVideoNumber, { isShow: false, goodsId: 5004 })
  const second = () => vi.advanceTimersByTimeAsync(1000)

  test('appears once the video has been looked through, and is copied', async () => {
    const phone = await dialog()
    phone.props.isShow = true
    await phone.sees('视频号链接')
    // The dialog asks once a second, and the third answer brings the link. The further second
    // below shows that the asking has stopped: the count stays at 3.
    for (let tick = 0; tick < 3; tick++) await second()
    await phone.sees('https://channels.weixin.example/channels-5004')
    await second()
    expect(phone.asked('goods.articleUrl')).toHaveLength(3)
    await phone.tap('复制')
    await phone.sees('复制成功')
    expect(phone.events).toEqual([['close', false]])
  })

  test('is given up after fifteen seconds, at each opening anew', async () => {
    const phone = await dialog()
    phone.behaves('goods.articleUrl', { data: { url: '' } })
    phone.props.isShow = true
    await phone.sees('视频号链接')
    // Five vain requests before closing. If they still counted at the next opening, the failure
    // would show after ten more seconds instead of fifteen.
    for (let tick = 0; tick < 5; tick++) await second()
    await phone.tap('关闭')
    phone.props.isShow = false
    await phone.misses('视频号链接')

    phone.props.isShow = true
    await phone.sees('视频号链接')
    for (let tick = 0; tick < 15; tick++) await second()
    expect(phone.text()).not.toContain('异常')
    // The sixteenth second gives up without asking again, which makes 5 and 15 requests, 20 in
    // all.
    await second()
    await phone.sees('获取视频号链接异常,请稍后重试')
    expect(phone.asked('goods.articleUrl')).toHaveLength(20)
  })

  test('never leaves a page locked when nothing was published', async () => {
    const phone = await dialog()
    phone.behaves('goods.addMaterial', 'unreachable')
    phone.props.isShow = true
    await phone.sees('网络开了会儿小差')
    await phone.tap('确定')
    // One event after the message is confirmed lets the parent know, so it need not wait for a
    // link that won't come.
    await phone.until(() => phone.events.length === 1)
  })
})
