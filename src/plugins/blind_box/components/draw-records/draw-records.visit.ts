/*
 * The components that show draw records are placed alone, without a page around them, and compared
 * by the text they show and the events they send. One sample record serves the line and the detail
 * view, with a few fields replaced in each case; the list gets it unchanged.
 */
import { expect, test } from 'vitest'
import { place } from '../../../../../tests/visit'
import CardsDetail from './CardsDetail.vue'
import CardsRecording from './CardsRecording.vue'
import RecordLine from './RecordLine.vue'

const record = {
  avatar: '/img/avatar/1.png',
  nickname: '小满',
  userLevel: 7,
  levelName: 'Lv7',
  created_at: '2026-03-01 12:00:00',
  sort: 12,
  goods_name: '典藏公仔',
  goods_alias: 'A',
  lottery_kinds: [
    { kinds: 'Happy', name: '消消乐礼盒', num: 1 },
    { kinds: 'C', kinds_name: 'C赏', name: '抱枕', num: 2 },
  ],
}

// The last column counts the events after a click: a whole draw can be opened, a single prize of a
// tier can't. In brief, the ordinary prize loses its name but the Happy one keeps it.
test.each([
  ['a draw', {}, '小满 Lv7 Happy 消消乐礼盒*1 C赏 抱枕*2 2026-03-01 12:00:00 点击查看 12', 1],
  ['a draw in brief', { brief: true }, '小满 Lv7 Happy 消消乐礼盒*1 C赏*2 2026-03-01 12:00:00 点击查看 12', 1],
  ['a place that nobody took', { user_flag: 'vexoReboots' }, '空位置 Happy', 1],
  ['one prize of a tier', { ofTier: true }, '小满 Lv7 典藏公仔 2026-03-01 12:00:00 NO.12', 0],
])('%s', async (_, props: { ofTier?: boolean; brief?: boolean; user_flag?: string }, says, opened) => {
  // The two switches go to the component itself; whatever is left, such as user_flag, overrides
  // fields of the record.
  const { ofTier = false, brief = false, ...more } = props
  const phone = await place(RecordLine, { record: { ...record, ...more }, ofTier, brief })
  await phone.sees(says)
  phone.element.querySelector<HTMLElement>('.record-line')?.click()
  expect(phone.events).toHaveLength(opened)
})

// A top player's record is told by its own goods_name and number, and its lottery_kinds are left
// out.
test.each([
  [{}, '小满 Lv7 序列号：12 Happy 消消乐礼盒*1 C赏*2 抱枕 2026-03-01 12:00:00'],
  [{}, '小满 Lv7 序列号：12 Happy 消消乐礼盒*1 C赏*2 2026-03-01 12:00:00', true],
  [{ isTopPlayer: true }, '小满 序列号：12 典藏公仔 2026-03-01 12:00:00 NO.12'],
])('a draw in full: %o', async (more, says, brief = false) => {
  const phone = await place(CardsDetail, { dongDetailItem: { ...record, ...more }, brief })
  // The detail view shows itself only after its open() is called, not by being placed.
  phone.placed().open()
  await phone.sees(says)
  await phone.tap('关闭')
  await phone.misses('序列号')
})

test('a page that loads records itself places them with their tabs', async () => {
  const phone = await place(CardsRecording, {
    rewards: [record],
    recordTabs: ['all', 'A赏'],
    recordType: 'all',
    showInfo: '只显示近期记录',
    isMore: false,
  })
  await phone.sees('只显示近期记录')
  // While recordIsShow isn't set, neither the records nor the message for an empty list may
  // appear.
  expect(phone.text()).not.toMatch(/小满|暂无记录/)
  Object.assign(phone.props, { recordIsShow: true, showInfo: '' })
  // The sentence remains although showInfo is now empty.
  await phone.sees('只显示近期记录')
  await phone.tap('点击查看')
  await phone.tap('A赏')
  expect(phone.events.map(([name, first]) => [name, typeof first])).toEqual([
    ['disPlayDongDetail', 'object'],
    ['changeRecordTab', 'string'],
  ])
  phone.props.rewards = []
  await phone.sees('暂无记录')
})
