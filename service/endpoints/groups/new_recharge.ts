import type { Value } from '../../../src/domain/answers'
import type { Call, Handlers } from '../../handler'
import { wallet } from '../purses'
import { payBills } from './payment'

export const new_recharge = {
  ...wallet,
  ...payBills,
  /** Whether money may leave the app at all for this person. */
  get_jump_info: ({ me }: Call<{ appid: Value }>) => void me(),
  get_api_version: () => ({ api_version: '2' }),
} satisfies Handlers
