import { roomStates, type RoomState } from '../../../src/domain/campaigns/roll-room'
import { DAY, dayStart, HOUR, MINUTE } from '../../../src/domain/dates'
import { finder } from '../../../src/domain/search'
import type { Agenda } from '../agenda'
import { Dice } from '../dice'
import type { Env } from '../env'
import { isRemoved, type Account } from '../people/accounts'
import type { People } from '../people/people'
import { refuse } from '../refusal'
import { coupon, goods, type Grant, type Reward, type Rewards } from '../rewards'

const HOURS = 24
/** In days: so long people can look at the rooms where they were. */
const KNOWN = 30
/** More than there are rooms in a day. */
const ROOMS_A_DAY = 1000

export interface RollRoom {
  id: number
  title: string
  at: number
  endsAt: number
  prizes: Reward[]
  /** Whoever wants to join has to know this word. */
  codeWord?: string
  /** Nothing is drawn: everybody who comes takes one, while there are any. */
  isOpenHanded?: boolean
  /** By when they came; some may still be on their way. */
  players: Map<Account, number>
  /** The accounts that have been here, also those that are gone. */
  visitors: Set<number>
  winners: { person: Account; prize: Reward }[]
  isDrawn: boolean
}

interface Plan extends Pick<RollRoom, 'codeWord' | 'isOpenHanded'> {
  title: string
  /** After the full hour. */
  minutes: number
  /** Of a series, by their place on its list; or kinds of coupons. */
  goods?: number[]
  coupons?: number[]
  /** How likely somebody else comes. */
  interest: number
}

export const CODE_WORD = '欧气满满'
const FREE_COUPONS = 20

/** What every hour brings, one draw after the other. */
const plans: Plan[] = [
  { title: '整点快闪', minutes: 10, goods: [7, 8, 11], interest: 0.5 },
  { title: '好券三选一', minutes: 20, coupons: [2, 7, 11], interest: 0.4 },
  { title: '口令福利', minutes: 30, goods: [7, 9], codeWord: CODE_WORD, interest: 0.35 },
  { title: '见者有份', minutes: 40, coupons: Array<number>(FREE_COUPONS).fill(17), isOpenHanded: true, interest: 0.6 },
  { title: '整点大奖', minutes: 55, goods: [3, 7, 8], interest: 0.85 },
]
/** Whose prizes are given away, one series an hour. */
const SERIES = [7, 26]

/** So many rooms are open to somebody on a day: there are prizes every hour, and some people never sleep. */
export const ROOMS_FOR_ONE = 3

interface Parts {
  agenda: Agenda
  people: People
  rewards: Rewards
  crowd: readonly Account[]
}

/** Prizes that are given away every hour to those who are in the room. */
export function createRollRooms({ now, random }: Env, { agenda, people, rewards, crowd }: Parts) {
  const days = new Map<number, RollRoom[]>()
  const listeners = new Set<(room: RollRoom, person: Account, prize: Reward) => void>()

  const titleOf = ({ title }: RollRoom) => `福利时刻 ${title}`
  const grantOf = (room: RollRoom): Grant => ({
    name: `roll room ${room.id}`,
    title: titleOf(room),
    rewards: [room.prizes[0]],
    limit: room.prizes.length,
  })

  function stateOf({ at, endsAt, isDrawn }: RollRoom): RoomState {
    if (now() < at) return roomStates.waiting
    if (now() < endsAt) return roomStates.running
    return isDrawn ? roomStates.drawn : roomStates.over
  }

  /** How many prizes can still be had. */
  const left = (room: RollRoom): number =>
    room.isOpenHanded ? rewards.left(grantOf(room)) : room.prizes.length - room.winners.length

  /** With whichever account. */
  const hasJoined = ({ players }: RollRoom, person: Account): boolean =>
    [...players.keys()].some((player) => people.isSame(player, person))

  function enter(room: RollRoom, person: Account): void {
    if (room.isOpenHanded) rewards.claim(person, grantOf(room))
    room.players.set(person, now())
    room.visitors.add(person.id)
  }

  function join(room: RollRoom, person: Account, word?: string): void {
    const state = stateOf(room)
    if (state === roomStates.waiting) refuse('活动还未开始')
    if (state !== roomStates.running) refuse('来晚了，活动已结束')
    people.check(person)
    if (hasJoined(room, person)) refuse(room.isOpenHanded ? '您已领取过了' : '您已参与，请等待开奖')
    if (room.codeWord && !finder(room.codeWord)(word)) refuse(word ? '口令不正确' : '请输入口令')
    const before = roomsOf(now()).filter(({ visitors }) => people.had(person, visitors))
    if (before.length >= ROOMS_FOR_ONE) refuse(`每人每天可参与${ROOMS_FOR_ONE}场，明天再来吧`)
    enter(room, person)
  }

  function draw(room: RollRoom): void {
    const left = [...room.players.keys()].filter((player) => !isRemoved(player))
    if (!left.length || room.isOpenHanded) return
    room.isDrawn = true
    for (const prize of room.prizes.slice(0, left.length)) {
      const [person] = left.splice(Math.floor(random() * left.length), 1)
      room.winners.push({ person, prize })
      rewards.give(person, [prize], titleOf(room))
      for (const tell of listeners) tell(room, person, prize)
    }
  }

  function open(day: number, hour: number, place: number): RollRoom {
    const { title, minutes, goods: places = [], coupons = [], interest, ...rules } = plans[place]
    const id = Math.round(day / DAY) * ROOMS_A_DAY + hour * plans.length + place + 1
    const at = day + hour * HOUR
    const series = SERIES[hour % SERIES.length]
    const room: RollRoom = {
      id,
      title,
      at,
      endsAt: at + minutes * MINUTE,
      ...rules,
      players: new Map(),
      visitors: new Set(),
      winners: [],
      isDrawn: false,
      prizes: [...places.map((number) => goods(series * 100_000 + number)), ...coupons.map((kind) => coupon(kind))],
    }
    const dice = new Dice(`roll room ${id}`)
    // They stand for all the people who would come.
    const come = (person: Account) => void (left(room) && enter(room, person))
    for (const person of crowd)
      if (dice.chance(interest)) agenda.at(at + dice.between(1, minutes * 60 - 1) * 1000, () => come(person))
    agenda.at(room.endsAt, () => draw(room))
    return room
  }

  /** A day's rooms are there as soon as somebody asks; what has happened in them by then has happened. */
  function roomsOf(time: number): RollRoom[] {
    const day = dayStart(time)
    const known = days.get(day)
    if (known) return known
    const rooms = Array.from({ length: HOURS }, (_, hour) => plans.map((_, place) => open(day, hour, place))).flat()
    days.set(day, rooms)
    for (const old of days.keys()) if (old < dayStart(time, -KNOWN)) days.delete(old)
    agenda.catchUp()
    return rooms
  }

  return {
    stateOf,
    hasJoined,
    /** How long until it begins, or until its prizes are drawn, in ms. */
    untilTurn: ({ at, endsAt }: RollRoom): number => Math.max(0, (now() < at ? at : endsAt) - now()),
    join,
    /** The rooms of today, in the order of their draws. */
    today: () => roomsOf(now()),
    /** All that are still known. */
    all(): RollRoom[] {
      roomsOf(now())
      return [...days.values()].flat()
    },
    byId: (id: number): RollRoom =>
      roomsOf(now()) && ([...days.values()].flat().find((room) => room.id === id) ?? refuse('活动不存在')),
    left,
    /** Hears who has won what. */
    onWon: (listener: Parameters<(typeof listeners)['add']>[0]) => void listeners.add(listener),
    forget(person: Account): void {
      for (const room of [...days.values()].flat()) room.players.delete(person)
    },
  }
}
