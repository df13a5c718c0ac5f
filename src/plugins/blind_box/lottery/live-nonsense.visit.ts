/*
 * Pushes malformed live records at the drawing pages and checks that they stay readable. Wrong
 * values are crossed with the fields and commands of a record, and the whole lot goes to one open
 * box in a single visit.
 */
import { expect, test } from 'vitest'
import type { LiveRecord } from '@/domain/draws/live-record'
import { drawPages } from '@/domain/draws/series'
import { draw } from '../../../../tests/draw-page'
import { visit } from '../../../../tests/visit'

const nonsense = [null, '', 0, {}, [], [null], 'x']
const fields = [
  'data',
  'new_data_box',
  'new_data_gua_data',
  'pond_arr',
  'xiaoxiao',
  'new_data_big_kinds',
  'new_data_be_current_data',
  'win_loss_user_log',
]
/** News of a box: their type, and the field beside it. */
const ofBox = {
  dongDongDetail: 'dongDongDetail',
  roundLog: 'round_log',
  pushRoundLastLast: 'pushRoundLastLast',
  pkQueue: 'pkQueue',
  pray: 'pray_num',
  safety: 'new_data_gua_data',
  '': 'progress',
}

/**
 * Seven values times 24 shapes make 168 records: 8 bare fields, 2 commands, and 7 kinds of box
 * news, each sent both bare and wrapped with a code of 0.
 */
const records = nonsense.flatMap((value) => [
  ...fields.map((field) => ({ [field]: value })),
  ...['BOX', 'lotteryResult'].map((cmd) => ({ cmd, data: value })),
  ...Object.entries(ofBox).flatMap(([type, field]) =>
    [value, { code: 0, data: value }].map((news) => ({ cmd: 'BOX', data: { type, [field]: news } })),
  ),
]) as LiveRecord[]

test.each([
  [drawPages.box, 1],
  [drawPages.infinite, 3],
  [drawPages.infinite, 21],
])('%s of series %d lives on with live records that make no sense', async (page, series) => {
  const phone = await visit(`${page}?series_id=${series}&box_id=1`, {
    as: 'collector',
    storage: { agree: true, popupAgain: true },
  })
  await phone.until(() => draw(phone)?.box.state.answer)
  await phone.settles()
  for (const record of records) phone.world.live.toBox(series, 1, record)
  await phone.settles()
  // A missing value that was put into a text would show up as one of these words.
  expect(phone.text()).not.toMatch(/undefined|NaN|null/)
  for (const shown of [phone.world.lottery.boxes.seriesOf(series).name, '中赏记录 规则 统计'])
    expect(phone.text()).toContain(shown)
})
