import { DAY, dayStart } from '../../../src/domain/dates'
import { codeIn } from '../../../src/domain/typed'
import type { Env } from '../env'
import type { Account } from '../people/accounts'
import type { People } from '../people/people'
import { refuse } from '../refusal'
import { coupon, points, type Grant, type Reward, type Rewards } from '../rewards'
import { newSecret } from '../secrets'

const LENGTH = 6

export interface AnchorCode {
  code: string
  until: number
}

const gift: Grant = { name: 'anchor code', title: '好友邀请码礼', rewards: [coupon(2)] }
/** Of the host, for those who bind their code: so many a day. */
const thanks: Reward = points(100)
const THANKS_A_DAY = 10

/** Hosts of live rooms hand out a code, another one each day. Everybody can bind one of them, once. */
export function createAnchors({ now }: Env, { people, rewards }: { people: People; rewards: Rewards }) {
  const thanked: { anchor: Account; at: number }[] = []
  const codes = new Map<Account, AnchorCode>()
  /** By the accounts that have bound one. */
  const bound = new Map<number, string>()
  const boundBy = (person: Account): string => people.accountsOf(person).flatMap((id) => bound.get(id) ?? [])[0] ?? ''

  return {
    /** The code that somebody has bound, with whichever account; empty as long as there is none. */
    boundBy,
    /** Somebody hosts a live room from now on. */
    appoint: (person: Account): void => void (person.isAnchor = true),
    /** The one that is valid now. */
    codeOf(anchor: Account): AnchorCode {
      if (!anchor.isAnchor) refuse('您还不是主播')
      const known = codes.get(anchor)
      if (known && now() < known.until) return known
      const fresh = { code: newSecret().slice(0, LENGTH).toUpperCase(), until: now() + DAY }
      codes.set(anchor, fresh)
      return fresh
    },

    bind(person: Account, typed: string): void {
      if (boundBy(person)) refuse('您已绑定过好友邀请码')
      const code = codeIn(typed)
      const [anchor] =
        [...codes].find(([, known]) => known.code === code && now() < known.until) ?? refuse('邀请码不存在或已失效')
      if (people.isSame(anchor, person)) refuse('不能填写自己的邀请码')
      rewards.claim(person, gift)
      const today = thanked.filter((one) => one.anchor === anchor && one.at >= dayStart(now()))
      if (today.length < THANKS_A_DAY) rewards.give(anchor, [thanks], '好友绑定邀请码', 'invitation')
      thanked.push({ anchor, at: now() })
      bound.set(person.id, code)
    },
    forget: (person: Account): void => void codes.delete(person),
  }
}
