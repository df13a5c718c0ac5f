/*
 * Answers for a draw that takes place each day: its state and starting time, a timeline and the
 * rewards. The ids 1 and 2 that timeLine lists are the ones by which reward picks its entries.
 */
import type { Handlers } from '../handler'

const DRAW_HOUR = 20
const HOUR = 3_600_000

const coupon = {
  type: 2,
  sub_price: '20',
  discount: '',
  min_price: '99',
  discount_limit: '',
  name: '抽赏满减券',
  expire_type: '1',
  expire_day: '7',
  begin_time: '',
  end_time: '',
  appoint_type: 3,
}

const today = (now: number) => {
  const date = new Date(now)
  return `${date.getFullYear()}-${String(date.getMonth() + 1).padStart(2, '0')}-${String(date.getDate()).padStart(2, '0')}`
}

export const roll = {
  info({ world }) {
    const start = new Date(world.now()).setHours(DRAW_HOUR, 0, 0, 0)
    // Before 20:00 local time the status is 1, from 20:00 it is 2, and from 21:00 it is 3; at
    // 20:30 it is 2.
    const status = world.now() < start ? 1 : world.now() < start + HOUR ? 2 : 3
    return { date: today(world.now()), status, start_time: Math.floor(start / 1000) }
  },
  timeLine: ({ world }) => ({ [today(world.now())]: [{ id: 1 }, { id: 2 }] }),
  // The ids come as one text with commas: "1,2" gives both entries, "2" only the coupons, and an
  // empty text none.
  reward: ({ text }) =>
    [
      {
        id: 1,
        award_type: 1,
        award: [
          { cover_pic: '/img/figure/roll1.png' },
          { cover_pic: '/img/figure/roll2.png' },
          { cover_pic: '/img/figure/roll3.png' },
        ],
      },
      {
        id: 2,
        award_type: 2,
        award: [coupon, { ...coupon, type: 1, discount: '8.5', min_price: '0', discount_limit: '30', name: '抽赏折扣券' }],
      },
    ].filter(({ id }) => text('ids').split(',').includes(String(id))),
} satisfies Handlers<'roll'>
