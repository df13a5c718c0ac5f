/*
 * Builds the question that asks how a series is refilled, and the request that follows from the
 * answer. The chosen mode decides which field is shown, which address is called and how the time
 * is written. The record starts with the current server time, and each choice of a mode sets that
 * time anew.
 */
import type { Question } from '@/composables/desk/decision'
import type { DeskRecord, Field } from '@/composables/desk/fields'
import { api } from '@/core/asking/api'
import { prepared } from '@/core/asking/prepared'
import { localTime } from '@/domain/dates'
import { isBoxCount, plainDate } from '@/domain/desk'
import { serverNow } from '@/kit/clock'

/**
 * The last two values are also sent as the type of a planned refill, so renumbering them changes
 * the request.
 */
const now = 0
const once = 1
const everyDay = 2

const radioList = [
  { value: now, label: '立即补箱' },
  { value: once, label: '预补箱' },
  { value: everyDay, label: '每日补箱' },
]

const moments = () => {
  const time = serverNow()
  return { date: `${plainDate(time)} ${localTime(time)}:00`, time: `${localTime(time)}:00` }
}

/** A series gets new boxes: at once, at a set time, or every day. */
export function refillQuestion(id: number | string, done: () => unknown): Question {
  const start = moments()
  const is = (mode: number) => (record: DeskRecord) => record.mode === mode
  const fields: Field[] = [
    {
      kind: 'choice',
      key: 'mode',
      title: '',
      options: radioList,
      // A time is chosen from now on.
      take: (mode, record) => Object.assign(record, moments(), { mode }),
    },
    { kind: 'number', key: 'count', title: '补箱数量', unit: '箱', when: is(now) },
    { kind: 'moment', key: 'date', title: '补箱时间', from: start.date, when: is(once) },
    { kind: 'time', key: 'time', title: '补箱时间', when: is(everyDay) },
  ]
  return {
    title: '补箱数量',
    fields,
    record: { ...start, mode: now, count: '1' },
    // The count is sent in all three modes though its field shows only for the first, so it starts
    // at '1', which lets the other two pass.
    refuse: ({ count }) => (isBoxCount(count) ? undefined : '请输入正确的数字'),
    send: ({ mode, count, date, time }) => {
      const add_boxes_num = Number(count)
      if (mode === now) return prepared({ url: api.app_admin.load_boxes, method: 'POST', data: { id, add_boxes_num } })
      // A single refill sends date and time in full; a daily one sends hours and minutes,
      // "09:05:00" becoming "09:05".
      const foreshow_time = mode === once ? date : time.slice(0, 5)
      const data = { id, add_boxes_num, foreshow_time, type: mode }
      return prepared({ url: api.app_admin.load_boxes_fore, method: 'POST', data })
    },
    done,
  }
}
