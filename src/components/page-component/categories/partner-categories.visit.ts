/*
 * Turns the swipeable pages of partner categories with simulated touches and checks that the last
 * of 23 categories can be reached. It does so on the top level, by going forward, and within one
 * category, by going back past the first page. `turn` makes the gesture and `shown` reads the page
 * that is up afterwards.
 */
import { expect, test } from 'vitest'
import { linkTo } from '@/kit/query'
import { visit, type Visit } from '../../../../tests/visit'

/** Draws a finger over the pages, to the left or to the right. */
function turn(phone: Visit, way: 1 | -1): void {
  const track = phone.element.querySelector('.tile-pages .van-swipe__track') as HTMLElement
  const touch = (type: string, clientX: number) => {
    const at = new Touch({ identifier: 1, target: track, clientX, clientY: 10 })
    track.dispatchEvent(new TouchEvent(type, { touches: type === 'touchend' ? [] : [at], bubbles: true, cancelable: true }))
  }
  touch('touchstart', 200)
  // Moves in steps, as a finger does: with `way` -1 from 200 to 180, 100 and 20, with 1 to 220,
  // 300 and 380.
  for (const moved of [20, 100, 180]) touch('touchmove', 200 + way * moved)
  touch('touchend', 0)
}

/** What stands on the page that is turned up. */
function shown(phone: Visit): string {
  const left = phone.element.querySelector('.tile-pages')?.getBoundingClientRect().left ?? 0
  const pages = [...phone.element.querySelectorAll<HTMLElement>('.tile-pages .van-swipe-item')]
  // Pages beside the visible one are in the document too, so the one whose left edge meets the
  // container's, within 2 pixels, is taken.
  return pages.find((page) => Math.abs(page.getBoundingClientRect().left - left) < 2)?.innerText ?? ''
}

const FIRST = 77_000

test.each([
  ['the widest come as their pages are turned', '/plugins/jingdong/index/index', 0, [-1, -1]],
  [
    'those within one go round, the last page before the first',
    linkTo('/plugins/jingdong/firstClassify/firstClassify', { parms: { category_id: FIRST, category_name: '数码' } }),
    FIRST,
    [1],
  ],
] as const)('all categories of the partner can be reached: %s', async (_, page, parent, turns) => {
  const phone = await visit(page, {
    storage: { modeAgain: true },
    world({ goods: { partner } }) {
      // Tops up whatever the parent already has to exactly 23, so the numbers in the names match
      // the positions.
      const { length } = partner.within(parent)
      for (let place = length + 1; place <= 23; place++)
        partner.categories.push({ id: FIRST + place, name: `第${place}类`, parent, picture: '' })
    },
  })
  await phone.until(() => shown(phone).includes('第10类'))
  for (const [place, way] of turns.entries()) {
    turn(phone, way)
    // Any turn but the last must show 第11类, the last one 第23类. The single turn backwards thus has
    // to land on the final page directly.
    await phone.until(() => shown(phone).includes(place + 1 < turns.length ? '第11类' : '第23类'))
  }
  // Each page of the list is asked for once and in order, however the pages are turned.
  expect(phone.asked('jd.tabsList').map(({ page }) => Number(page))).toEqual([1, 2, 3])
})
