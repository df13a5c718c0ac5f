import { expect, test } from 'vitest'
import { emptyPage, visit } from '../../../../tests/visit'

const BELOW = '/plugins/transferInfo/index'

const prize = (kinds: string, num: number) => ({ kinds, name: `${kinds}公仔`, num, cover_pic: '/img/figure/1.png', total: 0 })

test.each([
  [true, 'pages/balance/balance'],
  [false, BELOW.slice(1)],
])('prizes glow by their tier; with a bonus (%s) the way leads to %s', async (happyKill, next) => {
  const phone = await visit(BELOW, { as: 'collector', pages: [emptyPage('/pages/balance/balance')] })
  const list = [prize('SP', 1), prize('A', 2), prize('C', 3)]
  void phone.page().$pages.open('/plugins/blind_box/lottery-result/lottery-result', {}, { list, happyKill })
  await phone.sees('X3')
  const glows = [...phone.element.querySelectorAll<HTMLElement>('[style*=box-shadow]')].map(({ style }) => style.boxShadow)
  expect(glows).toEqual([
    expect.stringContaining('rgb(204, 23, 56)'),
    expect.stringContaining('rgb(198, 125, 255)'),
    expect.stringContaining('none'),
  ])
  expect(phone.text().includes('恭喜获得消消乐')).toBe(happyKill)
  await phone.tap(happyKill ? '确定' : '返回')
  await phone.until(() => phone.route() === next)
})
