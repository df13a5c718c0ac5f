/*
 * Shows the check-in campaigns with their steps, rules and calendar, and takes in what people
 * sign, make up for or claim. The pages can be read without a login: whoever has no calendar sees
 * the first campaign with counts of 0. Signing and claiming take two requests. The first carries
 * the action out and keeps its outcome under a token, and the second fetches that outcome with the
 * token.
 */
import type { Value } from '../../../src/domain/answers'
import { signTypes } from '../../../src/domain/campaigns/check-in'
import { checkInRewards, checkInTaskRewards } from '../../../src/domain/campaigns/reward'
import { localDateTime, SECOND, twoDigits } from '../../../src/domain/dates'
import { answer, type Call, type Handlers } from '../../handler'
import { seasonInWords } from '../../records/rules'
import { taskRecord } from '../../records/tasks'
import type { Campaign, StepKind } from '../../world/campaigns/check-in'
import { boardIds } from '../../world/campaigns/tasks'
import type { World } from '../../world/index'
import type { Account } from '../../world/people/accounts'
import { refuse } from '../../world/refusal'
import type { Reward } from '../../world/rewards'
import { newNumber } from '../../world/secrets'

const customize = {
  head_bg: '/img/campaign/check-in.png',
  end_bg: '#ff8a5c',
  end_style: 1,
  end_gradient_bg: '#fff1e6',
  daily_font: '#7a1f0a',
  line_font: '#ffe3d3',
  prompt_font: '#8a6a5c',
  btn_bg: '#f6ece6',
  not_prompt_font: '#ffffff',
  calendar_icon: '',
  integral_icon: '',
}

const rules = {
  [signTypes.tap]: [
    '活动期间每天可签到一次，当天 24:00 前有效。',
    '连续签到第一天得 10 积分，之后每天多 10 积分，每天最多 100 积分；只要不断签，换期也不减少。',
  ],
  [signTypes.tasks]: ['活动期间每天完成全部签到任务即自动签到，当天 24:00 前有效。', '任务奖励请在当天领取。'],
}
const commonRules = [
  '连续签到和累计签到达到指定天数，可领取对应奖励，每档奖励每人限领一次，请在活动结束前领取，逾期失效；连续签到奖励断签后失效。',
  '活动期间漏签的日期可使用补签卡补签，补签计入连续和累计天数，不发放当天积分。',
  '每天抽赏一次即可领取一张补签卡。',
]
/**
 * The parts are joined before they are numbered, so that the numbers run on: two rules of the
 * type, three common ones and the line on the next season give 1 to 6.
 */
function ruleOf({ checkIn: { season } }: World, { type }: Campaign): string {
  const next = `${seasonInWords(season)}，连续和累计签到天数届时重新计算，各档奖励可再次领取。`
  return [...rules[type], ...commonRules, next].map((text, index) => `<p>${index + 1}. ${text}</p>`).join('')
}

/**
 * A kind is sent as its position in checkInRewards, so a change in the order of that list changes
 * what the app is told, and a kind that is not in it gives -1. Names are looked up for coupons and
 * goods only; for other kinds the spread of false adds nothing.
 */
const rewardRecord = ({ coupons, lottery }: World, { kind, amount, id = 0 }: Reward) => ({
  type: (checkInRewards as readonly string[]).indexOf(kind),
  count: amount,
  ...(kind === 'coupon' && { coupon_name: coupons.kind(id).name }),
  ...(kind === 'goods' && { goodName: lottery.boxes.prize(id).name }),
})

/**
 * The season ends just before season.to. One second less names its last moment, so that an end at
 * midnight is shown as 23:59:59 of the day before.
 */
const times = ({ checkIn: { season } }: World) => ({
  start_time: localDateTime(season.from),
  end_time: localDateTime(season.to - SECOND),
})

function configOf(world: World, campaign: Campaign, person?: Account) {
  // Streak and total steps share one shape. Whether a step is claimed is asked only for somebody
  // with a calendar; visitors and newcomers get 0.
  const steps = (kind: StepKind) =>
    campaign.steps[kind].map((step) => ({
      day: step.day,
      choose_type: step.choose ? 1 : 0,
      number: step.rewards.map((reward) => rewardRecord(world, reward)),
      check: person && world.checkIn.of(person) && world.checkIn.isClaimed(person, kind, step) ? 1 : 0,
    }))
  return {
    sign_type: campaign.type,
    ...times(world),
    continue: steps('streak'),
    total: steps('total'),
    rule: ruleOf(world, campaign),
  }
}

function userOf({ checkIn }: World, person?: Account) {
  const today_check_in = person && checkIn.hasSigned(person) ? 1 : ''
  // The counts are read only once it is certain that the person has a calendar.
  if (!person || !checkIn.of(person)) return { today_check_in, continue_day: 0, total_day: 0 }
  const { streak, total } = checkIn.counts(person)
  return { today_check_in, continue_day: streak, total_day: total }
}

/** The campaign that somebody takes part in, or could. */
const campaignOf = ({ checkIn }: World, person?: Account): Campaign =>
  (person && checkIn.of(person)?.campaign) ?? checkIn.campaigns[0]

/** 0 claimable, 1 claimed, 2 not reached. */
const cardStates = { claimable: 0, claimed: 1, open: 2 }

/** What a reward is called in a result. */
const results: Partial<Record<Reward['kind'], string>> = { points: 'integral', beans: 'balance', coupon: 'coupon', prop: 'prop' }
/**
 * The number 1 is missing here because outcomeOf deals with signing before it looks at this table.
 * Any other number without an entry is refused.
 */
const steps: Record<number, StepKind | undefined> = { 2: 'streak', 3: 'total' }
const SIGN = 1

/** Checks in, or claims what the days have brought. */
function outcomeOf({ world: { checkIn }, me, number }: Call<{ choose_number?: Value; day?: Value; status: Value }>) {
  const [status, day] = [number('status'), number('day', 1)]
  if (status === SIGN) {
    // Signing comes before the count, so that the streak includes today: after four days in a row,
    // the answer says 5.
    const amount = checkIn.signToday(me())
    return { type: 'integral', number: amount, status, day: checkIn.counts(me()).streak }
  }
  const kind = steps[status] ?? refuse('参数有误')
  // The result names just the first of the rewards claimed. A kind without an entry in results
  // goes by its own name.
  const [first] = checkIn.claimStep(me(), kind, day, number('choose_number', -1))
  return { type: results[first.kind] ?? first.kind, number: first.amount, status, day }
}

export const check_in = {
  get_bind({ world, account }) {
    const calendar = account && world.checkIn.of(account)
    if (!account || !calendar) return { is_bind: 0, config_id: 0, config: [] }
    return {
      is_bind: 1,
      config_id: calendar.campaign.id,
      config: {
        title: '每天抽赏1次，可领1张补签卡',
        add_card_num: calendar.cards,
        add_sign_card_num: 1,
        is_done: cardStates[world.checkIn.cardState(account)],
      },
    }
  },
  get_config: ({ world }) => ({ config: world.checkIn.campaigns.map(({ id, level }) => ({ id, level_id: level })) }),
  bind_sign: ({ world, me, number }: Call<{ id: Value }>) => world.checkIn.bind(me(), number('id')),
  customize: (_: Call<{ id: Value }>) => ({ list: customize }),
  index: ({ world, account }: Call<{ id: Value }>) => ({
    config: configOf(world, campaignOf(world, account), account),
    check_in_user: userOf(world, account),
  }),
  sign_in_task: ({ world, account }) => ({
    template_message: [],
    check_in_user: userOf(world, account),
    config: configOf(world, campaignOf(world, account), account),
    task_list: world.tasks
      .board(boardIds.checkIn)
      .tasks.map((task) => taskRecord(world, account, world.tasks.board(boardIds.checkIn), task, checkInTaskRewards)),
  }),
  sign_in_day({ world, account, number }: Call<{ month: Value; year: Value }>) {
    // The month gets two digits to match the dates of the calendar: 2026 and 3 give 2026-03.
    // Without the zero, 2026-1 would also fit October, November and December.
    const month = `${number('year')}-${twoDigits(number('month'))}`
    const days = [...((account && world.checkIn.of(account)?.days) ?? [])].filter(([date]) => date.startsWith(month))
    // Picks the days that were signed in one way and keeps the day of the month: 2026-03-07 gives
    // 7. Signed and made up days go into separate lists.
    const of = (how: string) => days.filter(([, own]) => own === how).map(([date]) => Number(date.slice(-2)))
    return { check_in_day: of('signed'), checkAddDay: of('madeUp'), config: times(world) }
  },

  /** The outcome is fetched with the ticket that this gives. */
  sign_in(call: Call<{ choose_number: Value; day: Value; id: Value; singly: Value; status: Value }>) {
    const { world, me, number } = call
    // Somebody new joins the campaign named by id first, because signing and claiming need a
    // calendar. For those who have one, the id is not looked at.
    if (!world.checkIn.of(me())) world.checkIn.bind(me(), number('id'))
    // The action is carried out while the arguments are worked out, before keep stores anything. A
    // refusal therefore reaches the app at once, and no token is given for it.
    return { queueId: newNumber(), token: world.checkIn.keep(me(), outcomeOf(call)) }
  },
  sign_in_result: ({ world, me, text }: Call<{ queueId: Value; token: Value }>) => world.checkIn.kept(me(), text('token')),

  supple_sign({ world, me, text }: Call<{ date: Value }>) {
    world.checkIn.makeUp(me(), text('date'))
    return answer({ msg: '补签成功' })
  },
  get_supple_sign({ world, me }) {
    // A card is claimed here and used up elsewhere: makeUp takes the date, this takes nothing but
    // the person.
    world.checkIn.claimCard(me())
    return answer({ msg: '领取成功，获得1张补签卡' })
  },
} satisfies Handlers
