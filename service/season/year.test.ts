/*
 * Lives one account through a year of daily visits and gathers, as text, everything that went
 * wrong. `liveYear` reads the numbers in `growing` each day and holds them against the day before:
 * a fall is accepted only if the words shown then had named the date. On the first of a month it
 * asks `stocked` what is still gone, then uses everything up for the next month to restore. The
 * test expects an empty list, and the season's own laws to hold at the end.
 */
import { expect, test } from 'vitest'
import { dayStart, HOUR, localDate, momentOf } from '../../src/domain/dates'
import { is } from '../../src/domain/flags'
import { buying } from './buyers'
import { openSeason, type Life } from './life'
import { watch, withStory } from './play'
import { playing } from './players'

/**
 * Long enough to meet the first of every month.
 */
const DAYS = 366

/** What people see growing from day to day, and the words beside it. Add whatever else they gather in a campaign. */
const growing: Record<string, (life: Life) => Promise<[count: number, words: string]>> = {
  // The number in the picture's name counts as hundreds, so that a new stage isn't taken for a
  // loss: picture 2 with progress 95 is 295, picture 3 with 0 is 300.
  async 'the tree'({ sees }) {
    const { treeBg, progress, content } = await sees('task.get_nurture', { id: 1 })
    return [Number(/\d+/.exec(treeBg)) * 100 + progress, content]
  },
  // The lower of the two, so a broken row shows: 40 in all and 12 in a row give 12, and a new row
  // gives 1.
  async 'days of check-ins, all and in a row'({ sees }) {
    const { config, check_in_user } = await sees('check_in.index')
    return [Math.min(check_in_user.total_day, check_in_user.continue_day), config.rule]
  },
  // Takes the first such entry in the book, or 0 if there is none.
  async 'the points of a day'({ world, person }) {
    return [world.books.of(person, 'points').find(({ title }) => title === '每日签到')?.amount ?? 0, '']
  },
  async 'draws of the season'({ sees }) {
    const { process, hint } = (await sees('task.daily_task_detail', { task_id: 3 })).at(-1)
    return [process, hint]
  },
  async 'friends on the wall'({ sees }) {
    const { activity, child_user } = await sees('fission.activity')
    return [child_user.length, activity.rule_content]
  },
}

/** What is gone by the end of a month. */
const stocked: Record<string, (life: Life) => Promise<unknown[]>> = {
  // What is still marked as received on the first can't be had again this month. The gift for
  // newcomers is exempt, by its name.
  async 'the coupon centre'({ sees }) {
    const { list } = await sees('new_integral.coupon', { type: 0 })
    return list.filter(({ coupon }: any) => is(coupon.is_receive) && coupon.name !== '新人见面礼')
  },
  async 'the points mall'({ sees }) {
    const lists = await Promise.all([1, 2].map((pay_type) => sees('new_integral.coupon', { pay_type, type: 0 })))
    return lists.flatMap(({ list }) => list.filter(({ not_get_num }: any) => !not_get_num))
  },
  // Cards given out by a draw may be out of stock.
  async 'member cards'({ sees, world }) {
    const cards = await Promise.all(world.memberCards.kinds.map(({ id: card_id }) => sees('question.getCardDetail', { card_id })))
    return cards.filter(({ stock_current, is_card_lottery }) => !stock_current && !is_card_lottery)
  },
}

/** Comes every day, and tells what was lost without a word before, and what isn't there again with a new month. */
async function liveYear(life: Life): Promise<string[]> {
  const { sees, taps, time, world, works, meets } = life
  const wrong: string[] = []
  const before = new Map<string, [count: number, words: string]>()
  works()
  for (let day = 0; day < DAYS; day++) {
    // An answer that came too late has done nothing.
    while (!world.checkIn.hasSigned(life.person)) await playing.checksIn(life)
    if (day % 10 === 0) await buying.draws(life)
    // Somebody else comes in on this account's invitation, which gives the wall of friends a
    // chance to grow.
    if (day % 10 === 0) await meets().does('fission.activity', { is_open: 1, invite_user_id: life.person.id }, { method: 'POST' })
    await playing.doesTasks(life)
    for (const [name, read] of Object.entries(growing)) {
      const [now, then] = [await read(life), before.get(name)]
      // Goes by the words of the last visit, not today's: a fall seen on 1 May is excused if those
      // of 30 April named either date.
      const isTold = [-1, 0].some((days) => then?.[1].includes(localDate(dayStart(time.now, days))))
      if (then && now[0] < then[0] && !isTold) wrong.push(`${name}: ${then} is ${now} on ${localDate(time.now)}`)
      before.set(name, now)
    }
    const isFirst = momentOf(time.now).day === 1
    // Comes before the emptying below, so each month is judged by what the month before used up.
    // The very first day has none before it.
    if (day && isFirst)
      for (const [name, findGone] of Object.entries(stocked))
        if ((await findGone(life)).length) wrong.push(`${name} is empty on ${localDate(time.now)}`)
    if (isFirst) {
      // Others come, too, and leave nothing.
      const { list } = await sees('new_integral.coupon', { type: 0 })
      for (const { id, coupon } of list) if (!is(coupon.is_receive)) await taps('coupon.receive', { coupon_id: id })
      // Offers with a `daily` number are left as they are.
      for (const offer of world.offers.all) if (offer.daily === undefined) offer.stock = 0
      for (const kind of world.memberCards.kinds) if (kind.stock > 0) kind.left = 0
    }
    // Counts from the start of the next day, so each visit begins at the same hour, however far
    // the clock has moved today.
    time.now = dayStart(time.now, 1) + 12 * HOUR
  }
  if ((await sees('newHome.userNew')).isNew) wrong.push('somebody who has paid is new')
  return wrong
}

test('whoever comes every day for a year is told before anything begins anew, and finds something in every month', async () => {
  const season = openSeason()
  const check = watch(season)
  await withStory(season, async () => {
    expect(await liveYear(season.lifeOf('newcomer'))).toEqual([])
    check()
  })
})
