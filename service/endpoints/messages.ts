/*
 * Serves a person's messages: pages of them, the unread ones, marking one or all as read, and the
 * coupons that a message is about. The handlers leave finding and changing messages to
 * world.messages and pass it the person from me(), so a message id alone is not enough. record
 * turns a stored message into the fields that the app reads.
 */
import type { Value } from '../../src/domain/answers'
import { localDateTime } from '../../src/domain/dates'
import { pageOf, type Call, type Handlers } from '../handler'
import { couponRecord } from '../records/coupons'
import type { Message } from '../world/people/messages'

/**
 * Without an account this is an empty list, not a refusal.
 */
const unread = ({ world, account }: Call) => (account ? world.messages.unread(account).map((msg_type) => ({ msg_type })) : [])

/**
 * A link that is set wins; otherwise linkNow is called when the message is read, and without
 * either the link is ''. open_type is then '' as well, because '' && 'navigate' gives ''.
 */
const record = ({ id, at, isRead, text, lead, linkNow, link = linkNow?.() ?? '', about = 0, playId = 0 }: Message) => ({
  id,
  status: isRead ? 0 : 1,
  create_time: localDateTime(at),
  content: text,
  type: lead,
  open_type: link && 'navigate',
  link_url: link,
  business_id: about,
  play_id: playId,
  is_open_jump: 0,
  jump_series_id: '',
})

/** What the shop has to tell somebody. */
export const messages = {
  my_message: (call) => ({ unReadNum: unread(call) }),
  message_index(call: Call<{ limit: Value; msg_type: Value; page: Value }>) {
    const { world, me, number } = call
    const { rows, pages } = pageOf(world.messages.of(me(), number('msg_type')), number('page', 1), number('limit', 10))
    return { list: { data: rows.map(record), last_page: pages }, unReadNum: unread(call) }
  },
  message_read: ({ world, me, number }: Call<{ id: Value }>) => world.messages.read(me(), number('id')),
  readAll: ({ world, me }) => world.messages.readAll(me()),
  /** The coupons that a message is about. */
  coupon_overdue: ({ world, me, number }: Call<{ id: Value }>) =>
    (world.messages.own(me(), number('id')).coupons ?? []).map(({ id, kind, start, end }) => ({
      id,
      start_time: localDateTime(start),
      end_time: localDateTime(end),
      couponInfo: couponRecord(kind),
    })),
} satisfies Handlers
