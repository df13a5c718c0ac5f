import { MINUTE } from '../../../src/domain/dates'
import type { Agenda } from '../agenda'
import type { Env } from '../env'
import type { Account } from '../people/accounts'
import { refuse } from '../refusal'
import { newSecret } from '../secrets'
import { orderText, type createBank } from './bank'
import type { createBankCards } from './bank-cards'

/** Whoever tries the app has no phone that rings: the code that they type decides what the bank does. */
const decisions: Record<string, 'pay' | 'fail' | 'silent' | 'late'> = {
  '123456': 'pay',
  '000000': 'fail',
  '111111': 'silent',
  '222222': 'late',
}
const LATE = 8000
const VALID = 10 * MINUTE
const TRIES = 5

interface Message {
  serial: string
  until: number
  tries: number
}

interface Parts {
  agenda: Agenda
  bank: ReturnType<typeof createBank>
  cards: ReturnType<typeof createBankCards>
}

/** Bills that are paid by bank card, once the code comes back that the bank has sent to the card's owner. */
export function createCardPayments({ now }: Env, { agenda, bank, cards }: Parts) {
  /** The last message for each bill; older ones are worth nothing. */
  const messages = new Map<string, Message>()

  return {
    /** Has a code sent, and gives the serial that it belongs to. */
    begin(person: Account, number: string, cardId: number): { serial: string; tail: string } {
      const bill = bank.due(person, number)
      const card = cards.of(person).find(({ id }) => id === cardId) ?? refuse('请选择银行卡')
      const serial = newSecret()
      messages.set(bill.number, { serial, until: now() + VALID, tries: 0 })
      return { serial, tail: card.tail }
    },

    /** The person pays in another way: the last message is worth nothing, either. */
    drop: (number: string): void => void messages.delete(number),

    /** Whether the bank says that it has paid. It may say so later, or never. */
    confirm(person: Account, number: string, serial: string, code: string): boolean {
      const bill = bank.due(person, number)
      const message = messages.get(bill.number)
      if (!message || message.serial !== serial || message.until < now() || message.tries >= TRIES)
        refuse('验证码已失效，请返回后重新支付')
      const decision = Object.hasOwn(decisions, code) && decisions[code]
      if (!decision) {
        message.tries++
        refuse('验证码错误')
      }
      messages.delete(bill.number)
      if (decision === 'fail') refuse('银行卡余额不足，支付失败')
      const take = () => void bank.pay(orderText(bill), 'card')
      if (decision === 'late') agenda.at(now() + LATE, take)
      else take()
      return decision === 'pay'
    },
  }
}
