/*
 * The result page gets its prizes from the page that opens it and colours each picture's glow by
 * tier. The test compares those colours, then switches the bonus off and goes back to the records.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../../tests/visit'

const prize = (kinds: string) => ({ kinds, kinds_name: `${kinds}赏`, name: '公仔', num: 2, cover_pic: '/img/figure/1.png' })

test('the prizes that are handed over glow by their tier; a bonus leads to the wallet', async () => {
  const phone = await visit('/plugins/blind_box/lottery/record', { as: 'collector' })
  const list = [prize('SP'), prize('A'), prize('C')]
  // The list travels as the third argument, apart from the query, which stays empty.
  void phone.page().$pages.open('/plugins/blind_box/lottery-result/lottery-result', {}, { list, happyKill: true })
  await phone.sees('恭喜获得消消乐')
  const shadows = [...phone.element.querySelectorAll<HTMLElement>('.preview-card__picture')].map(({ style }) => style.boxShadow)
  // C has no coloured glow, so nothing matches and the result is undefined.
  expect(shadows.map((shadow) => /rgb\([^)]+\)/.exec(shadow)?.[0])).toEqual(['rgb(204, 23, 56)', 'rgb(198, 125, 255)', undefined])
  phone.page().happyKill = false
  await phone.misses('消消乐')
  await phone.tap('返回')
  await phone.arrives('/plugins/blind_box/lottery/record')
})
