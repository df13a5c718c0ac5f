/*
 * Two sets of form lines write into one record: the choice lands in `status`, and the `when` of
 * later lines reads it back, so those appear or vanish as the choice changes.
 */
import { claimDecisions } from '@/domain/sales/own-claim'
import type { DeskRecord, Field } from './fields'

const answerField: Field = {
  kind: 'text',
  key: 'content',
  title: '',
  placeholder: '给买家的留言，拒绝时必填',
  long: true,
  most: 200,
}
/**
 * False while nothing is chosen yet, so the amount stays hidden until 同意 is picked.
 */
export const isAgreed = ({ status }: DeskRecord) => status === claimDecisions.agree
/**
 * Also false before a choice, so the message line shows until 已收到 is picked.
 */
export const isReceived = ({ status }: DeskRecord) => status === claimDecisions.received

/** What the shop says to an application; a refund may be less than was asked for. */
export const claimFields = (pays: boolean): Field[] => [
  {
    kind: 'choice',
    key: 'status',
    title: '',
    options: [
      { value: claimDecisions.agree, label: '同意' },
      { value: claimDecisions.decline, label: '拒绝' },
    ],
  },
  { kind: 'number', key: 'refund_price', title: '退款金额', decimal: true, when: (record) => pays && isAgreed(record) },
  answerField,
]

/** Whether the goods came back. */
export const returnFields: Field[] = [
  {
    kind: 'choice',
    key: 'status',
    title: '',
    options: [
      { value: claimDecisions.received, label: '已收到' },
      { value: claimDecisions.decline, label: '未收到' },
    ],
  },
  { ...answerField, when: (record) => !isReceived(record) },
]
