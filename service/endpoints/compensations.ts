/*
 * Takes applications for compensation and lists a person's earlier ones by month and state. States
 * travel as positions in `states`, which the list turns into names and `record` turns back into
 * numbers, so reordering that array changes what the app reads.
 */
import type { Value } from '../../src/domain/answers'
import { isWithin, localDateTime, monthSpan } from '../../src/domain/dates'
import { answer, pageOf, type Call, type Handlers } from '../handler'
import { inPurse } from '../records/purses'
import type { Compensation, CompensationState } from '../world/campaigns/compensations'

/** In the order of the numbers that the app sends; -1 asks for all. */
const states: CompensationState[] = ['waiting', 'granted', 'paid', 'refused']
/**
 * Used only once a compensation has a purse; until then `record` sends empty strings for type and
 * number.
 */
const purseNumbers = { points: 1, beans: 2 }

const record = ({ state, at, paidAt, reason, purse, amount }: Compensation) => ({
  status: states.indexOf(state),
  created_at: localDateTime(at),
  content: reason,
  remittance_at: paidAt ? localDateTime(paidAt) : '',
  ...(purse ? { type: purseNumbers[purse], number: inPurse(purse, amount) } : { type: '', number: '' }),
})

export const compensations = {
  user_log: ({ world, me }) =>
    answer({ date: { setting_count: world.compensations.most, apply_count: world.compensations.count(me()) } }),
  apply({ world, me }) {
    world.compensations.apply(me())
    return answer({ msg: '申请已提交，请等待审核' })
  },
  list({ world, me, number, text }: Call<{ date: Value; page: Value; status: Value; type: Value }>) {
    const month = monthSpan(text('date'))
    // A number outside 0 to 3 finds nothing, and then every state passes; 2 gives "paid".
    const wanted = states[number('status', -1)]
    const found = world.compensations.of(me()).filter(({ at, state }) => isWithin(at, month) && (!wanted || state === wanted))
    return { list: pageOf(found, number('page', 1)).rows.map(record) }
  },
} satisfies Handlers
