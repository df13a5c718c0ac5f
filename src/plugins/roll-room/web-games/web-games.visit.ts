/*
 * Runs the page of web games in a simulated visit and checks two things: how a game is opened in
 * an iframe, and how further games are fetched. The first test reads the frame's sandbox and
 * address. The second scrolls through a list of two pages, with one refusal in between, and counts
 * what was asked.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../../tests/visit'

const PAGE = '/plugins/roll-room/web-games/web-games'

test('a game opens in a frame that knows nothing of the app, with its whole address', async () => {
  const phone = await visit(PAGE)
  await phone.tap('合成大娃')
  const frame = await phone.until(() => phone.element.querySelector('iframe'))
  expect(frame.sandbox.contains('allow-same-origin')).toBe(false)
  expect(frame.src).toMatch(/\/site\/games\/merge\.html\?t=\d+$/)
  const page = await phone.service.fetch(new Request(frame.src))
  expect([page?.status, await page?.text()]).toEqual([200, expect.stringContaining('合成大娃')])
  await phone.back()

  // The address has a query and a hash of its own, so t must join the query before #top, and %26
  // must stay encoded or name would end at "a".
  const activityUrl = 'https://games.example/play?level=2&name=a%26b#top'
  await phone.page().play({ activityUrl })
  const other = await phone.until(() => phone.element.querySelector<HTMLIFrameElement>('iframe[src*=example]'))
  const { searchParams, hash } = new URL(other.src)
  expect([searchParams.get('level'), searchParams.get('name'), Number(searchParams.get('t')) > 0, hash]).toEqual([
    ...['2', 'a&b', true, '#top'],
  ])
})

test('further games come by scrolling, as far as the first page said; a refusal keeps what is there', async () => {
  const list = Array.from({ length: 10 }, (_, id) => ({ id, name: `游戏${id}`, cover_pic: '', activityUrl: 'https://a.example' }))
  const phone = await visit(PAGE, { behaves: { 'roll.getActivity': { data: { total_page: 2, list } } } })
  await phone.sees('游戏9')
  phone.refuses('roll.getActivity', '维护中')
  await phone.scrollDown()
  await phone.sees('维护中')
  await phone.sees('游戏9')
  phone.recovers('roll.getActivity')
  await phone.tap('加载失败，点击重试')
  await phone.settles()
  await phone.scrollDown()
  await phone.settles()
  // The second '2' is the retry after the refusal. The last scroll adds nothing, since total_page
  // is 2.
  expect(phone.asked('roll.getActivity').map(({ page }) => page)).toEqual(['1', '2', '2'])
})
