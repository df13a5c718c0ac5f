/*
 * Builds the lists of past draws that the app shows for a box, a round or a person. Lists for a
 * box start from drawsIn, which puts the newest first; big wins, bonuses or people are then picked
 * out, a page is cut and its rows become records. Picking comes before paging, because a page cut
 * first would hold only some of the matches.
 */
import type { Value } from '../../../src/domain/answers'
import { monthSpan } from '../../../src/domain/dates'
import type { DrawRecord } from '../../../src/domain/draws/draw-record'
import { inYuan } from '../../../src/domain/money/money'
import { answer, PAGE_SIZE, pageOf, type Call, type Handlers } from '../../handler'
import { tierName } from '../../records/draws'
import { byPerson, drawn, drawRecord, ownPrizes, personFields } from '../../records/log'
import { duelHeads, duelists, duels, lastCards, roundRecord } from '../../records/plays'
import type { Draw, Won } from '../../world/draws/draws'
import { hashOf } from '../../world/draws/proofs'
import { asOf, pagePlay } from '../../world/draws/series'
import { grouped } from '../../world/grouped'
import { boxIn, seriesIn, type InBox, type InSeries } from './boxes'

const WINNERS = 1
const STATISTICS = 20

/**
 * Copies the list first, since reverse works in place and would turn round the list that was
 * passed in.
 */
const newestFirst = <T>(list: readonly T[]): T[] => [...list].reverse()

/** The draws of the box that the app looks at, newest first; those of an endless series belong together. */
const drawsIn = (call: Call<InBox>): Draw[] => newestFirst(call.world.lottery.draws.ofBox(boxIn(call)))

/**
 * Takes the call first and returns a test for one win, which can be handed to filter and to
 * drawRecord.
 */
const isBigIn =
  ({ world }: Call) =>
  ({ prize }: Won) =>
    world.lottery.isBig(prize)

/** Every big win of a box by its tier, the newest first. */
function bigWins(call: Call, draws: Draw[]): Record<string, DrawRecord[]> {
  const isBig = isBigIn(call)
  // Each win keeps its draw beside it, because grouping by tier tears the wins of one draw apart.
  const wins = draws.flatMap((draw) =>
    ownPrizes(draw)
      .filter(isBig)
      .map((won) => ({ draw, won })),
  )
  // Each big win becomes a record of its own, so the id of the draw alone would repeat. With the
  // win's place added, two wins of draw 7 become 7/0 and 7/2. indexOf compares objects, so
  // ownPrizes has to pass on the very entries of draw.won.
  return Object.fromEntries(
    grouped(wins, ({ won }) => won.prize.tier).map(([tier, own]) => [
      tier,
      own.map(({ draw, won }) => ({ ...drawRecord(draw, isBig, [won]), id: `${draw.id}/${draw.won.indexOf(won)}` })),
    ]),
  )
}

/** Tiers in the order in which the series shows its prizes; presents that came on top stand last. */
function rankOf(call: Call<InSeries>, tier: string): number {
  const { prizes } = seriesIn(call)
  // A tier that the series doesn't list gives -1, which would sort first. It gets the number of
  // prizes instead: with 8 prizes the listed tiers rank from 0 to 7 and the others at 8.
  const place = prizes.findIndex((prize) => prize.tier === tier)
  return place < 0 ? prizes.length : place
}

/** The records stand both in `data` and beside it. */
const both = <Fields extends object>(fields: Fields) => answer({ data: fields, ...fields })

/** "A赏×1 D赏×4" */
function inShort({ won }: Draw): string {
  const tiers = new Map<string, number>()
  // Several prizes can share a tier, so their numbers are added up: one piece and two pieces of
  // the same tier give ×3. The tiers stay in the order in which they were won.
  for (const { prize, num } of won) tiers.set(prize.tier, (tiers.get(prize.tier) ?? 0) + num)
  return [...tiers].map(([tier, num]) => `${tierName(tier)}×${num}`).join(' ')
}

/** For draws that can be checked: which number won what, and where the number came from. What came on top has none. */
function proofsOf({ won }: Draw) {
  const proven = won.filter(({ proof }) => proof)
  // Prizes without a proof are listed only beside proven ones. A draw that has no proof at all
  // gives an empty list, whatever it won.
  const onTop = proven.length ? won.filter(({ proof }) => !proof) : []
  return [...proven, ...onTop].map(({ prize, num, proof }) => ({
    kinds: tierName(prize.tier),
    num,
    ...(proof && { range: proof.range, hash_time: proof.time, hash_key: proof.key, hash_no: hashOf(proof) }),
  }))
}

export const records = {
  /** All draws page by page; with the first page the big wins of the box. */
  get_reward(call: Call<{ box_id: Value; page: Value; series_id: Value }>) {
    const draws = drawsIn(call)
    const page = call.number('page', 1)
    const tiers = page === 1 ? bigWins(call, draws) : {}
    return both({
      rewardData: pageOf(draws, page).rows.map((draw) => drawRecord(draw, isBigIn(call))),
      bigRewardData: tiers,
      bigKinds: Object.keys(tiers),
      prayNum: call.world.lottery.luck.numberOf(boxIn(call)),
    })
  },

  /** The same for endless series: everything, or the wins of one tier. */
  get_reward_wx(call: Call<{ box_id: Value; page: Value; series_id: Value; type: Value }>) {
    const draws = drawsIn(call)
    const type = call.text('type') || 'all'
    // Worked out from all draws and not from the page, so bigKinds names the same tiers on each
    // page.
    const tiers = bigWins(call, draws)
    const inOrder = Object.keys(tiers).sort((one, other) => rankOf(call, one) - rankOf(call, other))
    // The app sends the name of a tier as shown, not its key, so names are compared. One that fits
    // no tier leaves bigRewardData empty.
    const chosen = inOrder.find((tier) => tierName(tier) === type)
    const page = call.number('page', 1)
    return both({
      rewardData: type === 'all' ? pageOf(draws, page).rows.map((draw) => drawRecord(draw, isBigIn(call))) : [],
      bigRewardData: chosen ? pageOf(tiers[chosen], page).rows : [],
      bigKinds: inOrder.map(tierName),
      showInfo: '没有更多记录了',
    })
  },

  happy_kill_record(call: Call<InBox & { skip?: Value; limit?: Value; page?: Value }>) {
    // A negative start would make slice count from the end of the list, so it is raised to 0.
    const skip = Math.max(0, call.number('skip'))
    const lucky = drawsIn(call).filter(({ bonus }) => bonus)
    // The text gives packs, not single draws: a count of 10 with a pack of 5 reads as 2. Without a
    // limit 20 rows are listed.
    return {
      list: lucky.slice(skip, skip + call.number('limit', STATISTICS)).map((draw) => ({
        ...personFields(draw.person),
        info: `抽${draw.count / draw.series.pack}发，消消乐返还${inYuan(draw.bonus)}岚豆`,
      })),
    }
  },

  /** Who drew most from the box. */
  pay_top_record(call: Call<{ box_id: Value; limit: Value; page: Value; series_id: Value; skip: Value }>) {
    // Sorted over all draws of the box before the page is cut, or else each page would have a top
    // of its own.
    const people = byPerson(drawsIn(call)).sort(([, one], [, other]) => drawn(other) - drawn(one))
    const isBig = isBigIn(call)
    return {
      list: pageOf(people, call.number('page', 1), call.number('limit', STATISTICS)).rows.map(([person, draws]) => {
        const big = draws.flatMap((draw) => ownPrizes(draw).filter(isBig)).length
        return { ...personFields(person), info: `共抽${drawn(draws)}发${big ? `，抽中大赏${big}件` : ''}` }
      }),
    }
  },

  win_loss_user_log: (call: Call<InBox>) => duelHeads(call.world, boxIn(call)),
  win_loss_lottery_log(call: Call<{ box_id: Value; goods_alias: Value; page: Value; series_id: Value; type: Value }>) {
    // A call without a type gets the winners; any number other than 1 gets the losers.
    const side = call.number('type', WINNERS) === WINNERS ? 'win' : 'lose'
    const page = Math.max(1, call.number('page', 1))
    // duels is asked for the rows of all pages up to this one, and pageOf then cuts out the last:
    // page 3 asks for three times PAGE_SIZE. This is why page is raised to at least 1 first.
    return { win_loss_log: pageOf(duels(call.world, boxIn(call), side, page * PAGE_SIZE), page).rows, bigKinds: [] }
  },

  /** One's own draws of a month. */
  record(call: Call<{ appid: Value; date: Value; page: Value }>) {
    const { world, text, me, number } = call
    const month = world.lottery.draws.all({ by: me(), ...monthSpan(text('date')) })
    // Entries with a count of 0 are left out before paging, so they take no room on a page.
    const mine = newestFirst(month).filter(({ count }) => count)
    // The ids of draws of which some piece still lies in the bag. Their status below is '0'; once
    // no piece is left it is '1'.
    const left = new Set(world.lottery.bag.piles(me().id).flatMap((pile) => pile.map(({ draw }) => draw)))
    return {
      list: pageOf(mine, number('page', 1)).rows.map((draw) => ({
        series_id: draw.series.id,
        box_id: draw.box,
        play_id: pagePlay(draw.series),
        name: asOf(draw.series, draw.at).name,
        record: inShort(draw),
        hash_reward: proofsOf(draw),
        payCount: draw.count / draw.series.pack,
        payTotal: inYuan(draw.paid),
        created_at: drawRecord(draw, isBigIn(call)).created_at,
        status: left.has(draw.id) ? '0' : '1',
      })),
      template_message: [],
    }
  },
} satisfies Handlers

/** Flip cards: the round on the table and those before it. */
export const rounds = {
  round_log: (call: Call<InBox>) => roundRecord(boxIn(call)),
  round_lastLast_log: (call: Call<InSeries>) => lastCards(call.world, seriesIn(call)),
  /** 1 the round before, 2 this one, 3 one's own draws. */
  round_lottery_log(call: Call<{ series_id: Value; tab: Value; page: Value }>) {
    const { world, number } = call
    const { draws, boxes } = world.lottery
    const box = boxes.openBox(seriesIn(call))
    const tab = number('tab', 1)
    // Tab 3 takes the caller's draws in this series, whatever the round. The other tabs read a
    // copy of the box with its round set, so the open box stays as it is: in round 5, tab 1 reads
    // round 4.
    const chosen = newestFirst(
      tab === 3
        ? draws.all({ by: call.me() }).filter(({ series }) => series === box.series)
        : draws.ofBox({ ...box, round: tab === 1 ? box.round - 1 : box.round }),
    )
    const { rows, pages } = pageOf(chosen, number('page', 1))
    // An empty list still has one page, so last_page doesn't fall to 0.
    return { data: rows.map((draw) => drawRecord(draw, isBigIn(call))), last_page: Math.max(1, pages) }
  },
  pk_queue: (call: Call<InBox>) => duelists(call.world, boxIn(call)),
} satisfies Handlers
