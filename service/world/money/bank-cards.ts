import { localDate } from '../../../src/domain/dates'
import { isPhoneNumber } from '../../../src/domain/people/phone-number'
import { isIdNumber } from '../../../src/domain/people/real-name'
import { nameIn } from '../../../src/domain/typed'
import type { Env } from '../env'
import { districts } from '../parcels/districts'
import type { Account } from '../people/accounts'
import { leaveRoom } from '../people/limits'
import { refuse } from '../refusal'
import { newNumber, sealed } from '../secrets'

/** What is kept of a card: never its whole number. */
export interface BankCard {
  id: number
  person: Account
  bank: string
  tail: string
  /** Tells it from others that end alike. */
  mark?: string
}

export interface CardForm {
  /** Where its owner lives, by the numbers of province and city. */
  province: number
  city: number
  name: string
  idNumber: string
  validFrom: string
  /** Missing where the identity card is valid without end. */
  validUntil?: string
  number: string
  mobile: string
}

/** Banks by how their card numbers begin. */
const banks: [beginning: RegExp, name: string][] = [
  [/^(62220|62122|6212)/, '中国工商银行'],
  [/^(62284|9559)/, '中国农业银行'],
  [/^(6217[89]|62166|6013)/, '中国银行'],
  [/^(6217|6227|4367)/, '中国建设银行'],
  [/^(6225|6226|6214)/, '招商银行'],
  [/^6222/, '交通银行'],
]

/** The cards that people pay with, bound through the payment provider. One person has one already. */
export function createBankCards({ now }: Env, collector: Account) {
  let cards: BankCard[] = [{ id: newNumber(), person: collector, bank: '招商银行', tail: '0826' }]

  return {
    of: (person: Account): BankCard[] => cards.filter((card) => card.person === person),
    forget(person: Account): void {
      cards = cards.filter((card) => card.person !== person)
    },

    bind(person: Account, form: CardForm): void {
      const { name, idNumber, validFrom, validUntil, number, mobile } = form
      const today = localDate(now()).replace(/-/g, '')
      const province = districts.find(({ id }) => id === form.province)
      if (!province?.list?.some(({ id }) => id === form.city)) refuse('请选择地址')
      if (validUntil === '') refuse('请选择身份证结束日期')
      if (!name) refuse('请输入开户姓名')
      if (!isIdNumber(idNumber)) refuse('请输入正确的身份证号')
      if (person.realName && (nameIn(person.realName) !== nameIn(name) || person.cardNo !== idNumber))
        refuse('开户信息与实名认证信息不一致')
      if (!/^\d{8}$/.test(validFrom) || validFrom > today) refuse('身份证起始日期有误')
      if (validUntil && (!/^\d{8}$/.test(validUntil) || validUntil < today)) refuse('身份证已过有效期')
      if (!/^\d{15,19}$/.test(number)) refuse('请输入正确的银行卡号')
      if (!isPhoneNumber(mobile)) refuse('请输入正确的手机号')
      const mark = sealed(`bank card ${number}`)
      const bank = banks.find(([beginning]) => beginning.test(number))?.[1] ?? '银行卡'
      if (cards.some((card) => card.person === person && card.mark === mark)) refuse('该银行卡已绑定')
      leaveRoom('bankCards', cards.filter((card) => card.person === person).length)
      cards.push({ id: newNumber(), person, bank, tail: number.slice(-4), mark })
    },
  }
}
