import type { Handlers } from '../handler'

export const new_recharge = {
  get_api_version: () => ({ api_version: '2' }),
} satisfies Handlers<'new_recharge'>
