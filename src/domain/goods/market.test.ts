/*
 * Checks which action a tap on a banner yields for every kind of address, under three settings of
 * the two options.
 */
import { expect, test } from 'vitest'
import { bannerAction } from './market'

test.each([
  ['share', 'jump goods', 'share', 'share', 'share'],
  ['navigate', 'jump goods', 'goods', 'goods', 'page'],
  ['jump', 'jump goods', 'goods', 'goods', 'hidden'],
  ['jump', '', 'mode', 'hidden', 'hidden'],
  ['web', '/pages/web/web', 'page', 'page', 'page'],
  ['app', 'gh_1', 'program', 'program', 'program'],
  ['navigate', '', 'none', 'none', 'none'],
  ['other', '', 'none', 'none', 'none'],
])('a banner "%s" to "%s" does %s with the mode, %s without it, %s beside the market', (open_type, page_url, on, off, plain) => {
  const banner = { pic_url: '', open_type, page_url }
  expect(bannerAction(banner, { isShowMode: true, offersGoods: true })).toBe(on)
  expect(bannerAction(banner, { isShowMode: false, offersGoods: true })).toBe(off)
  // Without options both flags default to false, so "jump goods" gets no special treatment:
  // "navigate" gives page and "jump" gives hidden.
  expect(bannerAction(banner)).toBe(plain)
})
