/*
 * Checks that the poster page offers the allowed looks, asks for the picture with the chosen ones
 * and saves it. A link carries the addresses of the endpoints in its query, so other tests hand it
 * foreign or altered addresses and expect no request to follow. Spies on the kit stand in for the
 * album and watch the network.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { api } from '@/core/asking/api'
import { phone as kit } from '@/kit'
import { linkTo } from '@/kit/query'
import { visit } from '../../../tests/visit'

// The spies sit on the shared `kit` object and would otherwise reach into the next test.
afterEach(() => void vi.restoreAllMocks())

/**
 * Only the address of the configuration can be swapped; the one that generates the picture stays
 * valid, so a refusal is due to `config` alone.
 */
const poster = (id: number, config: string = api.goods.poster) =>
  linkTo('/pages/poster/goods', {
    poster_config: `${config}&goods_id=${id}`,
    poster_generate: `${api.poster.goods_new}&goods_id=${id}`,
  })

test('a goods poster is saved with the chosen looks', async () => {
  const saved = vi.spyOn(kit.files, 'saveToAlbum').mockResolvedValue()
  const phone = await visit(poster(5003), { as: 'collector' })
  await phone.tap('样式三')
  await phone.tap('4张图')
  await phone.tap('渐变')
  await phone.tap('颜色 #7783ea')
  await phone.tap('保存图片')
  await phone.sees('保存成功')
  expect(phone.asked('poster.goods_new')).toMatchObject([{ color: '#7783ea', style: '3', typesetting: '4', type: '2' }])
  expect(saved).toHaveBeenCalledOnce()
})

test('only the allowed layouts are offered, the first of them chosen', async () => {
  const phone = await visit('/pages/poster/poster', { as: 'collector' })
  // The answer is set before the poster page is opened, since the page reads its layouts from it.
  // Layout 1 is left out, so layout 2 has to be the one pressed.
  phone.behaves('goods.poster', {
    data: {
      config: { color: ['#333333'], poster_style: ['2', '3'], image_style: ['1'] },
      info: { name: '月球邮差', pic_list: [] },
    },
  })
  await phone.page().$pages.open(poster(5003))
  await phone.sees('样式二')
  expect(phone.text()).not.toContain('样式一')
  expect(phone.element.querySelector('[aria-pressed=true]')?.textContent).toContain('样式二')
})

// The last two begin with the right address, so comparing just the beginning would let them
// through.
test.each([
  ['of somebody else', 'https://elsewhere.example/poster?x='],
  ['that does something else', api.user.address_destroy],
  ['with more than a poster needs', `${api.goods.poster}&r=user/address_destroy`],
  ['of another page', `${api.goods.poster}_share`],
])('a link with an address %s is asked nothing', async (_, config) => {
  const phone = await visit(poster(5003, config), { as: 'collector' })
  const sent = vi.spyOn(kit.net, 'send')
  await phone.sees('链接无效，无法生成海报')
  // Other requests of the app may pass; what counts is that none goes to an address named in the
  // link.
  expect(sent.mock.calls.filter(([{ url }]) => /elsewhere|poster|destroy/.test(url))).toEqual([])
})

test('a member card has a poster, which leads to it', async () => {
  const saved = vi.spyOn(kit.files, 'saveToAlbum').mockResolvedValue()
  const phone = await visit('/pages/poster/poster?card_id=1', { as: 'collector' })
  await phone.tap('保存图片')
  await phone.sees('保存成功')
  expect(saved).toHaveBeenCalledOnce()
  expect(phone.asked('poster.card_share')).toMatchObject([{ cardId: '1' }])
})

test('with a coupon and a card the coupon has its poster', async () => {
  const phone = await visit('/pages/poster/poster?coupon_id=2&card_id=3', { as: 'collector' })
  await phone.sees('保存图片')
  expect(phone.asked('poster.coupon')).toMatchObject([{ coupon_id: '2' }])
  // The card is not asked for at all, although its id is in the link too.
  expect(phone.asked('poster.card')).toEqual([])
})
