import type { UserInfo } from '@/domain/people/user'
import type { MallConfig } from '@/domain/settings'

/** What the store's actions have done for them. The services use the store, so they hand themselves over as the app starts. */
export interface StoreServices {
  token: { set(value: string): void }
  user: {
    getAccessToken(): Promise<string>
    getInfo(options?: { refresh?: boolean }): Promise<UserInfo>
    /** The layout of the user centre, and the person as it shows them. */
    getCentre(): Promise<{ layout: Record<string, any>; info: UserInfo | null } | undefined>
  }
  mallConfig: { getConfig(): Promise<MallConfig>; resetConfig(): void }
}

export const services = {} as StoreServices
