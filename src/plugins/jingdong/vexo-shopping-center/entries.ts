export const MARKET_ORDERS = '/plugins/jingdong/vexo-shopping-status/vexo-shopping-status'

export interface OrderTile {
  /** The state of the orders behind it, as the servers number them. */
  id: number
  text: string
  icon: string
  num: number
  /** Its page, when that isn't the list of orders. */
  to?: string
}

export const deliveryList: Omit<OrderTile, 'num'>[] = [
  { id: 2, text: '待付款', icon: 'wallet' },
  { id: 3, text: '待发货', icon: 'gift' },
  { id: 4, text: '待收货', icon: 'address' },
  { id: 6, text: '已完成', icon: 'order' },
  { id: 5, text: '售后', icon: 'refresh', to: '/plugins/jingdong/vexo-shopping-status/vexo-shopping-returned-status' },
]

export const functionList = [
  { id: 1, text: '联系客服', icon: 'service', url: '/pages/customer/index' },
  { id: 2, text: '地址管理', icon: 'address', url: '/pages/address/address' },
  { id: 3, text: '建议反馈', icon: 'edit', url: '/plugins/user_feature_feedback/feedback_and_help/feedback_and_help' },
]
