import { test } from 'vitest'
import { visit } from '../../../../tests/visit'

const DRAW_PAGE = '/plugins/blind_box/lottery/lottery'

test('a draw from the button to the prize', async () => {
  const phone = await visit(`${DRAW_PAGE}?series_id=1&box_id=`, { as: 'collector', storage: { agree: true } })
  await phone.tap('岚×1')
  await phone.sees('合计 ￥')
  await phone.picture('sheet')
  await phone.tap('立即兑换')
  await phone.until(() => phone.page().draw.result.resultList.length, 'no prize')
  await phone.sees(/恭喜获得 .*赏X1/)
})
