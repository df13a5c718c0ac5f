import { DAY, dayStart } from '../../../src/domain/dates'
import type { Agenda } from '../agenda'
import type { Lottery } from '../draws/index'
import type { Env } from '../env'
import type { Journal } from '../journal'
import type { Account } from '../people/accounts'
import { createBelongings } from '../people/belongings'
import type { People } from '../people/people'
import { refuse } from '../refusal'
import { coupon, points, type Reward, type Rewards } from '../rewards'
import { goOn, type Season } from './season'

/** Coupons of one kind, or points. */
export type InvitationReward = Reward & { kind: 'coupon' | 'points' }

/** Rewards for whoever brings somebody new, and for those who come. */
export interface InvitationCampaign extends Season {
  id: number
  name: string
  /** What the friend has to do for it. */
  on: 'login' | 'order'
  newcomer: InvitationReward
  inviter: InvitationReward
  /** Points for every draw of the friend, for some days. */
  rebate?: { points: number; days: number }
}

/** Somebody new who came by somebody's invitation. */
export interface Invitation {
  at: number
  campaign: InvitationCampaign
  inviter: Account
  friend: Account
  /** Inviter and guest have what they were promised. */
  isKept: boolean
  /** The friend has heard of it. */
  isTold: boolean
}

export interface Rebate {
  at: number
  invitation: Invitation
  draws: number
  points: number
}

const campaignsFrom = (now: number): InvitationCampaign[] => {
  const day = (days: number) => dayStart(now, days)
  return [
    {
      id: 1,
      name: '邀新有礼',
      from: day(-10),
      to: day(50),
      on: 'login',
      newcomer: coupon(2, 2),
      inviter: points(200),
      rebate: { points: 5, days: 30 },
    },
    {
      id: 2,
      name: '好友首单礼',
      from: day(-3),
      to: day(27),
      on: 'order',
      newcomer: points(300),
      inviter: coupon(1),
    },
    {
      id: 3,
      name: '好友邀请赛',
      from: day(20),
      to: day(60),
      on: 'login',
      newcomer: points(100),
      inviter: points(100),
    },
    {
      id: 4,
      name: '开业邀请季',
      from: day(-80),
      to: day(-50),
      on: 'login',
      newcomer: points(100),
      inviter: points(100),
    },
  ]
}

/** So many friends of one person count on one day. */
export const FRIENDS_A_DAY = 10

interface Parts {
  agenda: Agenda
  draws: Lottery['draws']
  journal: Journal
  people: People
  rewards: Rewards
}

export function createInvitations({ now }: Env, { agenda, draws, journal, people, rewards }: Parts) {
  const campaigns = campaignsFrom(now())
  /** By the friend who has come. */
  const invitations = new Map<Account, Invitation>()
  const ofInviter = createBelongings<Invitation>(people)
  const rebates = createBelongings<Rebate>(people)
  const listeners = new Set<(friend: Account, campaign: InvitationCampaign) => void>()

  for (const campaign of campaigns) if (campaign.to > now()) goOn(agenda, campaign)

  const isRunning = ({ from, to }: InvitationCampaign): boolean => now() >= from && now() < to
  /** Counts once it is known whose it is. Whoever turns out to be their own friend has none. */
  function invitationOf(friend: Account): Invitation | undefined {
    const invitation = invitations.get(friend)
    return invitation && people.isKnown(invitation.inviter) && !people.isSame(friend, invitation.inviter) ? invitation : undefined
  }

  function keep(invitation: Invitation): void {
    const { campaign, inviter, friend } = invitation
    invitation.isKept = true
    rewards.give(friend, [campaign.newcomer], `${campaign.name} 新人礼`, 'invitation')
    rewards.give(inviter, [campaign.inviter], `${campaign.name} 邀请好友`, 'invitation')
    for (const tell of listeners) tell(friend, campaign)
  }

  /** Keeps what was promised, once the friend has done their part. */
  function settle(friend: Account): void {
    const invitation = invitationOf(friend)
    if (!invitation || invitation.isKept) return
    const { at: since, campaign } = invitation
    if (campaign.on === 'login' || journal.read('purchase', { by: friend, since }).length) keep(invitation)
  }
  journal.onDeed(settle)

  draws.onDraw(({ person, count }) => {
    const invitation = invitationOf(person)
    const { rebate, name } = invitation?.campaign ?? {}
    if (!invitation || !rebate || !count || now() >= invitation.at + rebate.days * DAY) return
    const amount = count * rebate.points
    rebates.add(invitation.inviter, { at: now(), invitation, draws: count, points: amount })
    rewards.give(invitation.inviter, [points(amount)], `${name} 好友抽赏返积分`, 'rebate')
  })

  return {
    campaigns,
    campaign: (id: number): InvitationCampaign => campaigns.find((campaign) => campaign.id === id) ?? refuse('活动不存在'),
    isRunning,
    /** Hears of every friend who gets what they were promised. */
    onKept: (listener: (friend: Account, campaign: InvitationCampaign) => void): void => void listeners.add(listener),

    /** Somebody has just registered, perhaps by an invitation. Others can't be invited any more. */
    welcome(friend: Account, inviter: Account | undefined, campaignId: number): void {
      const campaign = campaigns.find(({ id }) => id === campaignId)
      if (!inviter || people.isSame(inviter, friend) || !campaign || !isRunning(campaign)) return
      const today = ofInviter.of(inviter).filter(({ at }) => at >= dayStart(now()))
      if (today.length >= FRIENDS_A_DAY) return
      const invitation = { at: now(), campaign, inviter, friend, isKept: false, isTold: false }
      invitations.set(friend, invitation)
      ofInviter.add(inviter, invitation)
      journal.note(inviter, 'invitation', friend)
      settle(friend)
    },
    /** What somebody got for coming by an invitation, until they have heard of it. */
    takeNews(friend: Account): InvitationReward | undefined {
      const invitation = invitationOf(friend)
      if (!invitation?.isKept || invitation.isTold) return undefined
      invitation.isTold = true
      return invitation.campaign.newcomer
    },

    /** The latest first. */
    of: (inviter: Account, campaign: InvitationCampaign): Invitation[] =>
      ofInviter
        .ofAccount(inviter)
        .filter((one) => one.campaign === campaign)
        .reverse(),
    rebatesOf: (inviter: Account, campaign: InvitationCampaign): Rebate[] =>
      rebates
        .ofAccount(inviter)
        .filter(({ invitation }) => invitation.campaign === campaign)
        .reverse(),
  }
}

export type Invitations = ReturnType<typeof createInvitations>
