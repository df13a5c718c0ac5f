import { inYuan } from '../../src/domain/money/money'
import { troubles, type Order, type Purse } from '../world/draws/orders'

export const orderTypes = { chances: 1, draw: 2 } as const

/** The ways to pay, as the app names them. */
export const payMethods = new Map<string, Purse>([
  ['app_alipay', 'outside'],
  ['app_wechat', 'outside'],
  ['market', 'cash'],
  ['bag', 'beans'],
])

/** What the card has brought that was played with an order. */
export const cardText = ({ back }: Order): string => (back === undefined ? '' : `道具卡已使用，返还${back}积分`)

/** Why an order failed, and where its money is. */
export const troubleText = ({ trouble, isBilled, price }: Order): string =>
  trouble ? `${troubles[trouble]}${isBilled ? `，已付的￥${inYuan(price.due)}已原路退回` : ''}` : ''
