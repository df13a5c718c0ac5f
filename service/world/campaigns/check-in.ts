import { signTypes, type SignResult } from '../../../src/domain/campaigns/check-in'
import { dayStart, HOUR, localDate, momentOf, monthStart, readDate } from '../../../src/domain/dates'
import type { Agenda } from '../agenda'
import type { During, Env } from '../env'
import type { Journal } from '../journal'
import { levelOf, type Account } from '../people/accounts'
import { keepLatest } from '../people/limits'
import type { People } from '../people/people'
import { refuse } from '../refusal'
import { beans, coupon, experience, goods, points, prop, type Grant, type Reward, type Rewards } from '../rewards'
import { newSecret } from '../secrets'
import { goOn, type Season } from './season'
import { boardIds, type Tasks } from './tasks'

/** What so many days bring. */
export interface Step {
  day: number
  /** Whoever claims it chooses one of the rewards. */
  choose: boolean
  rewards: Reward[]
}

export type StepKind = 'streak' | 'total'

export interface Campaign {
  id: number
  /** Whom it is for, by their level; 0 is for everybody. */
  level: number
  type: (typeof signTypes)[keyof typeof signTypes]
  steps: Record<StepKind, Step[]>
}

interface Calendar {
  campaign: Campaign
  /** Signed or made up, by their dates, such as "2026-10-01". */
  days: Map<string, 'signed' | 'madeUp'>
  /** Cards that make up for a missed day. */
  cards: number
}

const step = (day: number, ...rewards: Reward[]): Step => ({ day, choose: false, rewards })
const oneOf = (day: number, ...rewards: Reward[]): Step => ({ day, choose: true, rewards })

const steps: Campaign['steps'] = {
  streak: [
    step(3, points(30)),
    oneOf(7, points(100), coupon(2), prop(1)),
    step(15, points(200), coupon(2)),
    step(30, goods(100_009)),
  ],
  total: [step(10, experience(20)), oneOf(20, beans(5), coupon(7), coupon(1)), step(60, beans(20), points(500))],
}
const campaigns: Campaign[] = [
  { id: 1, level: 0, type: signTypes.tap, steps },
  { id: 2, level: 5, type: signTypes.tasks, steps },
]

/** A day brings ten points more than the one before it. */
const FIRST = 10
const MOST = 100

/** So many draws bring a card on the same day. */
const DRAWS_FOR_A_CARD = 1
const CARD = { name: 'make-up card', title: '补签卡', rewards: [], daily: true } satisfies Grant

/** How long ago the collector has signed: lately without a gap, before that now and then. */
const collectorSigned = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 13, 14, 15, 18, 19, 22, 23, 24, 25, 27, 28]

/** More than somebody waits for at one time. */
const OUTCOMES = 20

interface Parts {
  agenda: Agenda
  during: During
  journal: Journal
  people: People
  rewards: Rewards
  tasks: Tasks
  collector: Account
  owner: Account
}

/** Checking in once a day. Days end at midnight. */
export function createCheckIn({ now }: Env, { agenda, during, journal, people, rewards, tasks, collector, owner }: Parts) {
  /** By account. */
  const calendars = new Map<number, Calendar>()
  const outcomes = new Map<Account, Map<string, SignResult>>()

  /** From a month ago to the end of the month after next, and then for four months each. */
  const opened = momentOf(now())
  const season: Season = { from: monthStart(opened, -1), to: monthStart(opened, 3) }
  goOn(agenda, season, ({ to }) => monthStart(momentOf(to), 4))

  const dayBefore = (days: number) => localDate(dayStart(now(), -days))
  const today = () => dayBefore(0)
  const find = (id: number): Campaign => campaigns.find((campaign) => campaign.id === id) ?? refuse('签到活动不存在')

  /** Lets somebody take part; whoever does already stays where they are. */
  function bind(person: Account, id: number): void {
    const campaign = find(id)
    if (campaign.level > levelOf(person.purse)) refuse('您的会员等级暂不能参与该活动')
    if (!calendars.has(person.id)) calendars.set(person.id, { campaign, days: new Map(), cards: 0 })
  }
  const own = (person: Account): Calendar => calendars.get(person.id) ?? refuse('请先参与签到活动')

  /** How many days in a row somebody has come, no further back than this one. */
  function streakOf(person: Account, since: string): number {
    const { days } = own(person)
    const isThere = (date: string) => date >= since && days.has(date)
    const last = isThere(today()) ? 0 : 1
    let streak = 0
    while (isThere(dayBefore(streak + last))) streak++
    return streak
  }
  /** Of this season. */
  function counts(person: Account): Record<StepKind, number> {
    const first = localDate(season.from)
    return { streak: streakOf(person, first), total: [...own(person).days.keys()].filter((date) => date >= first).length }
  }

  /** Today, with whichever account. */
  const hasSigned = (person: Account): boolean => people.accountsOf(person).some((id) => calendars.get(id)?.days.has(today()))

  function sign(person: Account): void {
    own(person).days.set(today(), 'signed')
    journal.note(person, 'checkIn', null)
  }

  const stepClaim = (person: Account, kind: StepKind, { day, rewards }: Step): Grant => ({
    name: `check-in ${own(person).campaign.id} ${kind} ${day} ${localDate(season.from)}`,
    title: `${kind === 'streak' ? '连续' : '累计'}签到${day}天奖励`,
    rewards,
  })

  const isClaimed = (person: Account, kind: StepKind, wanted: Step): boolean =>
    rewards.isClaimed(person, stepClaim(person, kind, wanted))

  function unclaimedOf(person: Account, kind: StepKind): number {
    const calendar = calendars.get(person.id)
    if (!calendar) return 0
    const reached = counts(person)[kind]
    return calendar.campaign.steps[kind].filter((step) => reached >= step.day && !isClaimed(person, kind, step)).length
  }

  const listeners = new Set<(person: Account, count: number) => void>()
  /** Adds a day. What a streak has brought is gone with the first day that is missed: whoever hasn't fetched it by midnight is told. */
  function grow(person: Account, add: () => void): void {
    const before = counts(person).streak
    add()
    const { streak } = counts(person)
    if (!own(person).campaign.steps.streak.some(({ day }) => day > before && day <= streak)) return
    agenda.at(dayStart(now(), 1), () => {
      const count = unclaimedOf(person, 'streak')
      if (count) for (const tell of listeners) tell(person, count)
    })
  }

  journal.onDeed((person) => {
    const calendar = calendars.get(person.id)
    if (calendar?.campaign.type !== signTypes.tasks || calendar.days.has(today())) return
    if (tasks.isAllDone(person, boardIds.checkIn)) grow(person, () => sign(person))
  })

  bind(collector, 1)
  bind(owner, 2)
  for (const days of [...collectorSigned].reverse()) {
    const noon = dayStart(now(), -days) + 12 * HOUR
    during({ now: () => noon }, () => sign(collector))
  }
  own(collector).cards = 1

  return {
    campaigns,
    season: season as Readonly<Season>,
    /** Keeps what came of a check-in or a claim, until its owner asks for it with the secret that this gives. */
    keep(person: Account, outcome: SignResult): string {
      const secret = newSecret()
      const own = outcomes.get(person) ?? new Map<string, SignResult>()
      outcomes.set(person, own.set(secret, outcome))
      keepLatest(own, OUTCOMES)
      return secret
    },
    kept: (person: Account, secret: string): SignResult => outcomes.get(person)?.get(secret) ?? refuse('记录不存在'),
    bind,
    own,
    counts,
    hasSigned,
    of: (person: Account): Calendar | undefined => calendars.get(person.id),
    isClaimed,
    /** How many rewards somebody has reached and not claimed. */
    unclaimed: (person: Account): number => unclaimedOf(person, 'streak') + unclaimedOf(person, 'total'),
    /** Hears who may lose how many rewards of their streak. */
    onAtRisk: (listener: (person: Account, count: number) => void) => void listeners.add(listener),

    /** Checks in for today, and gives the points that it brings. */
    signToday(person: Account): number {
      if (own(person).campaign.type !== signTypes.tap) refuse('您的签到任务还未完成,请先完成哟~')
      people.check(person)
      if (hasSigned(person)) refuse('今日已签到')
      grow(person, () => sign(person))
      // Only a missed day makes it less, no new season.
      const amount = FIRST * streakOf(person, dayBefore(MOST / FIRST - 1))
      rewards.give(person, [points(amount)], '每日签到')
      return amount
    },

    /** Claims what so many days bring; `choice` is the place of the chosen reward. */
    claimStep(person: Account, kind: StepKind, day: number, choice: number): Reward[] {
      const wanted = own(person).campaign.steps[kind].find((entry) => entry.day === day) ?? refuse('奖励不存在')
      if (counts(person)[kind] < day) refuse('签到天数不足，继续加油哦')
      const chosen = wanted.choose ? [wanted.rewards[choice] ?? refuse('请选择奖励')] : wanted.rewards
      rewards.claim(person, stepClaim(person, kind, wanted), chosen)
      return chosen
    },

    /** A card makes up for a day that was missed. */
    makeUp(person: Account, date: string): void {
      const calendar = own(person)
      const at = readDate(date)
      if (!at || localDate(at) !== date || at < season.from || date >= today()) refuse('该日期不能补签')
      if (calendar.days.has(date)) refuse('该日期已签到')
      if (calendar.cards < 1) refuse('您暂无补签卡哟，可做任务获得补签卡~')
      calendar.cards--
      grow(person, () => calendar.days.set(date, 'madeUp'))
    },

    /** Whether somebody can have a card now: the day's draws bring one, once. */
    cardState(person: Account): 'claimable' | 'claimed' | 'open' {
      if (rewards.isClaimed(person, CARD)) return 'claimed'
      const since = dayStart(now())
      const draws = journal.read('draw', { by: person, since }).reduce((sum, { what }) => sum + what.count, 0)
      return draws >= DRAWS_FOR_A_CARD ? 'claimable' : 'open'
    },
    claimCard(person: Account): void {
      const calendar = own(person)
      if (this.cardState(person) === 'open') refuse('今日还未抽赏，抽赏后即可领取')
      rewards.claim(person, CARD)
      calendar.cards++
    },
  }
}
