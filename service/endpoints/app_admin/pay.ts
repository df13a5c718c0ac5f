/*
 * Shows the merchant how buyers pay and saves changes to it: the payment options and the scan
 * codes. Both are kept in `world.payAccounts` but have edition keys of their own. Any method but
 * POST reads and hands out a mark, which the POST gives back to `editions.save`.
 */
import type { Value } from '../../../src/domain/answers'
import { isRecord } from '../../../src/kit/query'
import { answer, type Call, type Handlers } from '../../handler'
import { bindAccounts, changeCodes, type PayOption } from '../../world/money/pay-accounts'
import { refuse } from '../../world/refusal'
import { formIn } from './form'

const CODES = 'payment-code'
const WAYS = 'pay-ways'

export const pay = {
  pay_type({ world }: Call<{ limit: Value }>) {
    // Whatever else the accounts hold goes out, so a new field there shows up in this answer too.
    const { option: _, codes: _codes, ...accounts } = world.payAccounts
    return accounts
  },
  pay_type_setting_edit({ world, method, sent: all }: Call<Partial<PayOption>>) {
    const accounts = world.payAccounts
    if (method !== 'POST') return { option: { ...accounts.option, edition: world.editions.mark(WAYS) } }
    // `r`, `_mall_id` and the edition are taken off, so that only the rest reaches `bindAccounts`.
    const { r: _, _mall_id, edition, ...sent } = all
    if (!isRecord(sent.wxapp) && !isRecord(sent.app)) refuse('保存失败，请重试')
    world.editions.save(WAYS, edition, () => bindAccounts(accounts, sent))
    return answer({ msg: '保存成功' })
  },
  /** The pictures that buyers scan when they pay the merchant face to face. */
  payment_code_edit(call: Call<{ form?: Value }>) {
    const { world, method } = call
    const { codes } = world.payAccounts
    if (method !== 'POST') return { detail: { ...codes, edition: world.editions.mark(CODES) } }
    const { text } = formIn(call)
    world.editions.save(CODES, text('edition'), () =>
      changeCodes(world.payAccounts, { weixin: text('weixin'), alipay: text('alipay') }),
    )
    return answer({ msg: '保存成功' })
  },
} satisfies Handlers
