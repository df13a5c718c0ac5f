/*
 * Runs `verdict` through a table of evidence and expected outcomes. A row names only the evidence
 * that matters to it, and the assertion fills in the rest. An expected `undefined` means that it
 * is too early to say.
 */
import { expect, test } from 'vitest'
import { codes, type ApiResponse } from '@/domain/api-response'
import { verdict, type Evidence, type Outcome } from './verdict'

const says = (code: number): ApiResponse => ({ code, msg: '库存不足', data: null })
const settled = says(codes.ok)
const refused = says(codes.refused)
/**
 * `verdict` takes this code and `unconfirmed` alike, as an open order. Only `isPaid` tells them
 * apart, so rows with this answer set it too.
 */
const paid = says(codes.paymentDue)
const unpaid = says(codes.unconfirmed)

/**
 * Past the 20 seconds for an order that should be settled, but short of the five minutes for a
 * silent paying app: the word 'paid' then ends as open, while 'silence' stays undecided. `5 *
 * MINUTE` meets the longer limit exactly, which is enough.
 */
const MINUTE = 60_000

test.each<[string, Partial<Evidence<ApiResponse>>, Outcome | undefined]>([
  ['settled, whatever the paying app says', { answer: settled, word: 'unpaid' }, { state: 'done', answer: settled }],
  ['settled while the word was on its way', { answer: settled, word: undefined }, { state: 'done', answer: settled }],
  ['refused', { answer: refused, word: 'paid' }, { state: 'refused', msg: '库存不足' }],
  ['refused, but the person may still pay', { answer: refused, word: 'silence', mayStillPay: true }, undefined],
  ['paid on another phone, but the person may still pay', { answer: settled, word: 'silence', mayStillPay: true }, undefined],
  ['logged out, and not paid', { answer: says(codes.loggedOut), word: 'unpaid' }, { state: 'unpaid' }],
  ['logged out while the person is at the cashier', { answer: says(codes.loggedOut), word: 'silence' }, undefined],
  ['logged out, and back without a word', { answer: says(codes.loggedOut) }, { state: 'open', isPaid: false }],
  ['logged out after it was paid', { answer: says(codes.loggedOut), isPaid: true }, { state: 'open', isPaid: true }],

  ['not paid, and nobody says otherwise', { answer: unpaid, word: 'none' }, { state: 'unpaid' }],
  ['not paid, and the paying app agrees', { answer: unpaid, word: 'unpaid' }, { state: 'unpaid' }],
  ['asked before the paying app had said so', { answer: unpaid, word: undefined }, undefined],
  ['the paying app knows more than the servers', { answer: unpaid, word: 'paid' }, undefined],
  ['paid, whatever the paying app says', { answer: paid, word: 'unpaid', isPaid: true }, undefined],
  ['the servers are silent', { word: 'unpaid' }, undefined],

  [
    'paid, and not settled for long',
    { answer: paid, word: 'paid', isPaid: true, waited: MINUTE },
    { state: 'open', isPaid: true },
  ],
  ['paid by its word alone, for long', { answer: unpaid, word: 'paid', waited: MINUTE }, { state: 'open', isPaid: false }],
  ['no answer for long', { word: 'none', waited: MINUTE }, { state: 'open', isPaid: false }],
  ['the person takes their time at the cashier', { answer: unpaid, word: 'silence', waited: MINUTE }, undefined],
  ['nobody has paid for very long', { answer: unpaid, word: 'silence', waited: 5 * MINUTE }, { state: 'unpaid' }],
])('%s', (_, evidence, outcome) => {
  // The row is spread last, so that its explicit `word: undefined` replaces 'none'. With an unpaid
  // answer, 'none' gives the state 'unpaid' at once, and a missing word gives nothing yet.
  expect(verdict({ word: 'none', waited: 0, isPaid: false, mayStillPay: false, ...evidence })).toEqual(outcome)
})
