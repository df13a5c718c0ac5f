/*
 * Shows the prize rooms of the day and lets people join them. slots groups today's rooms by
 * starting time and puts the most urgent first, which info and timeLine build on; listed and
 * prizeRecords give rooms and prizes the shape that the app reads. Each state is asked of
 * world.rollRooms at the time of the call, so one room can have moved on by the next request. Only
 * join changes anything.
 */
import type { Value } from '../../../src/domain/answers'
import {
  awardTypes,
  NEEDS_CODE,
  openTypes,
  roomStates,
  type RoomPrize,
  type RoomState,
} from '../../../src/domain/campaigns/roll-room'
import { localDate, localDateTime, localTime } from '../../../src/domain/dates'
import { inYuan } from '../../../src/domain/money/money'
import { answer, pageOf, type Call, type Handlers } from '../../handler'
import { couponRecord } from '../../records/coupons'
import { rewardName } from '../../records/rewards'
import { webGames } from '../../web/games/index'
import type { RollRoom } from '../../world/campaigns/roll-rooms'
import { grouped } from '../../world/grouped'
import type { World } from '../../world/index'
import { refuse } from '../../world/refusal'
import type { Reward } from '../../world/rewards'

/**
 * States are also compared by size: info takes "up to running" as not yet finished, and the first
 * list takes "above running" as finished. Their numbers must keep that order.
 */
const { waiting, running, drawn, over } = roomStates
/** What is going on comes first, then what will. */
const urgency: Record<RoomState, number> = { [running]: 0, [waiting]: 1, [drawn]: 2, [over]: 2 }

/** Until its next turn, whatever the clocks of phones say. */
const secondsLeft = ({ rollRooms }: World, room: RollRoom) => Math.ceil(rollRooms.untilTurn(room) / 1000)

/**
 * Both the key that slots groups by and the start_time_date of listed, so the app can match a room
 * to its hour.
 */
const slotOf = ({ at }: RollRoom) => localTime(at)
/**
 * Judges the whole room by its first prize, so a room needs at least one prize, and coupons should
 * not be mixed with goods.
 */
const isCoupon = ({ prizes: [prize] }: RollRoom) => prize.kind === 'coupon'

/** The rooms of each hour of today; the one to look at first leads. */
function slots({ rollRooms }: World): Map<string, RollRoom[]> {
  const all = new Map(grouped(rollRooms.today(), slotOf))
  const rank = (room: RollRoom) => urgency[rollRooms.stateOf(room)]
  // Within an hour running rooms lead, then waiting ones, then those drawn or over, which rank
  // alike. Among equals the one that ends sooner comes first.
  for (const rooms of all.values()) rooms.sort((one, other) => rank(one) - rank(other) || one.endsAt - other.endsAt)
  return all
}

/**
 * Coupons come back without a winner even if one is passed. For other prizes the reward is an
 * empty text until somebody has won. prizeRecords finds the winner by the very same prize object,
 * so two prizes of one kind keep their own winners.
 */
function prizeRecord(world: World, { kind, id = 0 }: Reward, winner?: RollRoom['winners'][number]): RoomPrize {
  if (kind === 'coupon') return couponRecord(world.coupons.kind(id))
  const { name, cover, value } = world.lottery.boxes.prize(id)
  const reward = winner ? { userInfo: { avatar: winner.person.avatar } } : ''
  return { cover_pic: cover, name, cost_price: inYuan(value), reward }
}

/** Where everybody gets the same, it is shown once. */
const prizeRecords = (world: World, { prizes, winners, isOpenHanded }: RollRoom) =>
  (isOpenHanded ? prizes.slice(0, 1) : prizes).map((prize) =>
    prizeRecord(
      world,
      prize,
      winners.find((winner) => winner.prize === prize),
    ),
  )

/**
 * Pictures go round by id: rooms 2 and 7 both show room-2.png, and the files needed are 0 to 4.
 */
const listed = ({ rollRooms }: World, room: RollRoom) => ({
  id: room.id,
  title: room.title,
  status: rollRooms.stateOf(room),
  pic: `/img/roll-room/room-${room.id % 5}.png`,
  start_time_date: slotOf(room),
  start_time_year: localDate(room.at),
  awardNum: room.prizes.length,
})

/** The lists below the rooms of the day, by the numbers that the app asks with. */
const lists: Record<number, (call: Call) => RollRoom[]> = {
  // Finished rooms, the latest ended first.
  1: ({ world: { rollRooms } }) =>
    rollRooms
      .all()
      .filter((room) => rollRooms.stateOf(room) > running)
      .sort((one, other) => other.endsAt - one.endsAt),
  2: ({ world: { rollRooms } }) => rollRooms.all().filter((room) => rollRooms.stateOf(room) === running),
  3: ({ world: { rollRooms } }) => rollRooms.today().filter((room) => rollRooms.stateOf(room) === waiting),
  4({ world: { rollRooms }, me }) {
    // Players are kept with the time at which they joined. Whoever is not among them gets 0, which
    // the filter below takes as false.
    const joinedAt = (room: RollRoom) => room.players.get(me()) ?? 0
    return rollRooms
      .all()
      .filter(joinedAt)
      .reverse()
      .sort((one, other) => joinedAt(other) - joinedAt(one))
  },
}
/**
 * The one list whose rooms are nested under roomInfo, as the handler below does for this type.
 */
const MINE = 4

export const roll = {
  /** The hour that is going on, or the next one once its rooms are over. */
  info({ world }) {
    const all = [...slots(world)]
    // Looking at the first room of an hour is enough, as slots has put its most urgent one there.
    // Once every hour is over, the last one stays. There has to be at least one room today, or
    // nothing could be taken apart here.
    const [date, [first]] = all.find(([, [room]]) => world.rollRooms.stateOf(room) <= running) ?? all[all.length - 1]
    return {
      date,
      status: world.rollRooms.stateOf(first),
      start_time: Math.floor(first.at / 1000),
      less_time: secondsLeft(world, first),
    }
  },
  timeLine: ({ world }) =>
    Object.fromEntries(
      [...slots(world)].map(([slot, rooms]) => [
        slot,
        rooms.map((room) => ({ id: room.id, status: world.rollRooms.stateOf(room) })),
      ]),
    ),
  // Ids come as one text: "3,5" gives rooms 3 and 5, in that order.
  reward: ({ world, text }: Call<{ ids: Value }>) =>
    text('ids')
      .split(',')
      .map((id) => world.rollRooms.byId(Number(id)))
      .map((room) => ({
        ...listed(world, room),
        award_type: isCoupon(room) ? awardTypes.coupons : awardTypes.goods,
        award: prizeRecords(world, room),
      })),
  list(call: Call<{ limit: Value; page: Value; type: Value }>) {
    const { world, number } = call
    const type = number('type', 2)
    // Without a type the running rooms are listed; a number that has no list is refused before any
    // room is looked for.
    const find = lists[type] ?? refuse('参数有误')
    const { rows, pages } = pageOf(find(call), number('page', 1), number('limit', 10))
    const data = rows.map((room) => {
      // awardNum is taken out because it stays at the top level in both shapes, while the rest is
      // nested for MINE and spread for the others.
      const { awardNum, ...roomInfo } = listed(world, room)
      return type === MINE ? { awardNum, roomInfo } : { awardNum, ...roomInfo }
    })
    return { last_page: pages, data }
  },
  // Works without an account: strangers see the room with joined as 0.
  detail({ world, account, number }: Call<{ id: Value }>) {
    const room = world.rollRooms.byId(number('id'))
    return {
      info: {
        id: room.id,
        title: room.title,
        status: world.rollRooms.stateOf(room),
        start_time: Math.floor(room.at / 1000),
        end_time: localDateTime(room.endsAt),
        less_time: secondsLeft(world, room),
        award_type: isCoupon(room) ? awardTypes.coupons : awardTypes.goods,
        open_type: room.isOpenHanded ? openTypes.take : openTypes.join,
        join_tips: room.codeWord ? NEEDS_CODE : 0,
        joined: account && world.rollRooms.hasJoined(room, account) ? 1 : 0,
        join_num: room.players.size,
        num: room.prizes.length,
        left_num: world.rollRooms.left(room),
      },
      awardList: prizeRecords(world, room),
    }
  },
  // One line for each win, so somebody who won twice appears twice.
  rewardLog: ({ world, number }: Call<{ id: Value }>) =>
    world.rollRooms.byId(number('id')).winners.map(({ person: { id, avatar, nickname }, prize }) => ({
      user_id: id,
      avatar,
      name: nickname,
      award: rewardName(world, prize),
    })),
  /** Games that run on web pages. */
  getActivity({ origin, number }: Call<{ limit: Value; page: Value }>) {
    const { rows, pages } = pageOf(webGames, number('page', 1), number('limit', 10))
    return {
      total_page: pages,
      list: rows.map(({ id, key, name }) => ({
        id,
        name,
        cover_pic: `/img/web-game/${key}.png`,
        activityUrl: `${origin}/site/games/${key}.html`,
      })),
    }
  },
  join({ world, me, number, text }: Call<{ code_word?: Value; id: Value }>) {
    const room = world.rollRooms.byId(number('id'))
    // The code word is passed on for every room, and join has to succeed before a message is sent.
    // An open-handed room gives at once, hence the two texts.
    world.rollRooms.join(room, me(), text('code_word'))
    return answer({ msg: room.isOpenHanded ? '领取成功，已放入“我的优惠券”' : '参与成功，请等待开奖' })
  },
} satisfies Handlers
