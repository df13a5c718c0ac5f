import { timeOf } from '../dates'
import { mobileIn } from '../typed'

const LONG_MONTH = '(0[13578]|1[02])(0[1-9]|[12]\\d|3[01])'
const SHORT_MONTH = '(0[469]|11)(0[1-9]|[12]\\d|30)'
const FEBRUARY = '02(0[1-9]|[12]\\d)'
const ID_NUMBER = new RegExp(`^[1-9]\\d{5}(19|20)\\d{2}(${LONG_MONTH}|${SHORT_MONTH}|${FEBRUARY})\\d{3}[\\dXx]$`)

const ADULT = 18

/** An identity-card number: a region, a date of birth, and four more signs. */
export const isIdNumber = (number: string): boolean => ID_NUMBER.test(number)

/** Whether the person behind an identity-card number is 18 by `now`. */
export function isAdult(number: string, now: number): boolean {
  if (!isIdNumber(number)) return false
  const [year, month, day] = [number.slice(6, 10), number.slice(10, 12), number.slice(12, 14)].map(Number)
  return now >= timeOf(year + ADULT, month, day)
}

/** A mobile number or an e-mail address. */
export const isAlipayAccount = (account: string): boolean =>
  /^1[3-9]\d{9}$/.test(mobileIn(account)) || /^[\w.-]*@[A-Za-z0-9.-]{1,10}\.[A-Za-z0-9]{1,20}$/.test(account)
