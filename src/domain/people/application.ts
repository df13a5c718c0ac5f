import type { OrderAnswer } from '../sales/desk-order'

/** What somebody wants to become, as the desk numbers it. */
export const applicationTypes = { merchant: 1, region: 3, community: 4 } as const
export const applicationStates = { waiting: 0, passed: 1, refused: 2 } as const

export const applicationNames: Record<number, string> = { 1: '商家入驻', 3: '区域代理', 4: '社区团长' }

/** What all applications have at the desk. What else the servers keep with one goes back unchanged. */
export interface Application {
  id: number
  type: number | string
  /** 0 waiting, 1 passed, 2 refused. */
  status: number | string
  created_at: string
  user: { user_id: number | string; nickname: string; userInfo: { avatar: string } }
  realname: string
  mobile: string
  /** Why it was refused. */
  review_remark: string
  [more: string]: unknown
}

export interface MchApplication extends Application {
  wechat: string
  scope: string
  districts: string
  address: string
  cat_name: string
  service_mobile: string
  form_data: OrderAnswer[]
  transfer_rate: number | string
}

export interface Named {
  id: number | string
  name: string
}

/** How far an agent's region reaches. */
export const agentLevels = { province: 1, city: 2, district: 3 } as const

export interface RegionApplication extends Application {
  level: number | string
  province: Named
  /** Several for the agent of cities, the one around their districts for others. */
  city: Named[]
  district: Named[]
}

export interface CommunityApplication extends Application {
  /** Where people would fetch their goods. */
  address: string
  community: string
  form_data: OrderAnswer[]
}
