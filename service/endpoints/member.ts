import type { Handlers } from '../handler'
import { receiveCoupon } from './coupon'

export const member = { receive: receiveCoupon } satisfies Handlers<'member'>
