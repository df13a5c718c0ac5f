import type { Identity } from '@/kit/identity'
import { appIdentity } from '@/siteinfo'

/** Where the phone keeps who is logged in. */
export const ACCESS_TOKEN = '_USER_ACCESS_TOKEN'

/** What our own servers learn with every request: which app asks, on which phone, and for whom. */
export function clientHeaders(phone: Identity, accessToken: string): Record<string, string> {
  const headers: Record<string, string> = {
    'X-App-Platform': phone.platform,
    'X-App-Version': phone.version ?? appIdentity.runtimeVersion,
    'X-Device': phone.deviceId,
  }
  if (accessToken) headers['X-Access-Token'] = accessToken
  return headers
}
