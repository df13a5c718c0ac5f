import { DAY } from '../../src/domain/dates'
import { refuse } from '../refusal'
import type { Account } from './accounts'
import type { Env } from './env'
import { coupon, points, type Claim, type Reward, type Rewards } from './rewards'
import { newSecret } from './secrets'

const LENGTH = 6

export interface AnchorCode {
  code: string
  until: number
}

const gift: Claim = { name: 'anchor code', title: '好友邀请码礼', rewards: [coupon(2)] }
/** Of the host, for everybody who binds their code. */
const thanks: Reward = points(100)

/** Hosts of live rooms hand out a code, another one each day. Everybody can bind one of them, once. */
export function createAnchors({ now }: Env, { rewards }: { rewards: Rewards }) {
  const codes = new Map<Account, AnchorCode>()

  return {
    /** The one that is valid now. */
    codeOf(anchor: Account): AnchorCode {
      const known = codes.get(anchor)
      if (known && now() < known.until) return known
      const fresh = { code: newSecret().slice(0, LENGTH).toUpperCase(), until: now() + DAY }
      codes.set(anchor, fresh)
      return fresh
    },

    bind(person: Account, typed: string): void {
      if (person.anchorCode) refuse('您已绑定过好友邀请码')
      const code = typed.toUpperCase()
      const [anchor] =
        [...codes].find(([, known]) => known.code === code && now() < known.until) ?? refuse('邀请码不存在或已失效')
      if (anchor === person) refuse('不能填写自己的邀请码')
      rewards.claim(person, gift)
      rewards.give(anchor, [thanks], '好友绑定邀请码')
      person.anchorCode = code
    },
    forget: (person: Account): void => void codes.delete(person),
  }
}
