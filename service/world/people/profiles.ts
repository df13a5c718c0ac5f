import { MINUTE, monthOf, monthSpan } from '../../../src/domain/dates'
import { mostPoints } from '../../../src/domain/pictures'
import { lengthOf } from '../../../src/domain/typed'
import type { Books } from '../books'
import type { Env } from '../env'
import type { Journal } from '../journal'
import { refuse } from '../refusal'
import { newNumber } from '../secrets'
import type { Account, createAccounts } from './accounts'
import { isBlank, isMisleading, isTaken } from './names'
import type { Uploads } from './uploads'

const FREE_NAMES = 2
/** Points for every further name in a month. */
const NAME_PRICE = 200
const LONGEST_NAME = 16
const PROOF_GOOD_FOR = 10 * MINUTE

interface Parts {
  accounts: ReturnType<typeof createAccounts>
  books: Books
  journal: Journal
  uploads: Uploads
}

/** What people change about themselves. */
export function createProfiles({ now }: Env, { accounts, books, journal, uploads }: Parts) {
  /** The WeChat that somebody has just shown to be theirs. */
  const shown = new Map<Account, { openid: string; at: number }>()

  /** How often somebody can still change their name for nothing this month. */
  const freeNames = (by: Account): number =>
    Math.max(0, FREE_NAMES - journal.read('rename', { by, ...monthSpan(monthOf(now())) }).length)

  return {
    freeNames,
    namePrice: (person: Account): number => (freeNames(person) ? 0 : NAME_PRICE),
    /** Why somebody can't be called so. */
    objection(person: Account, name: string): string {
      if (isBlank(name)) return '昵称不能为空'
      if (isMisleading(name)) return '昵称含有不能使用的字符，请修改'
      if (lengthOf(name) > LONGEST_NAME) return `昵称不能超过${LONGEST_NAME}个字`
      if (isTaken(name, person, accounts.all)) return '该昵称为官方专用，请换一个'
      return name === person.nickname ? '这就是您现在的昵称' : ''
    },
    rename(person: Account, name: string): void {
      const points = freeNames(person) ? 0 : -NAME_PRICE
      books.move({ person, kind: 'purchase', title: '修改昵称', order: `NC${newNumber()}`, points })
      journal.note(person, 'rename', null)
      person.nickname = name
    },
    /** Takes only a picture that the person has sent themselves. */
    changeAvatar(person: Account, picture: string): void {
      const sent = uploads.get(picture)
      if (sent?.by !== person) return refuse('图片已失效，请重新上传')
      if (sent.points > mostPoints.portrait) refuse('头像尺寸过大，请缩小后再上传')
      person.avatar = picture
    },
    prefer: (person: Account, preferences: Account['preferences']): void => void (person.preferences = preferences),

    forget: (person: Account): void => void shown.delete(person),
    showWechat: (person: Account, openid: string): void => void shown.set(person, { openid, at: now() }),
    /** Takes only the WeChat that was shown just before, and nobody else's. */
    bindWechat(person: Account, openid: string): void {
      const proof = shown.get(person)
      shown.delete(person)
      if (!openid || proof?.openid !== openid || now() - proof.at > PROOF_GOOD_FOR) refuse('授权已失效，请重新授权')
      if (hasWechat(person)) refuse('您已绑定微信')
      if (accounts.byIdentity(openid)) refuse('该微信已绑定其他账号')
      accounts.identify(person, { identities: [...person.identities, openid] })
    },
  }
}

export const hasWechat = ({ identities }: Account): boolean => identities.some((identity) => identity.startsWith('weixin-'))
