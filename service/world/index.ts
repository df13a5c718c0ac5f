import { createAccounts } from './accounts'
import { createAddresses } from './addresses'
import { createBank } from './bank'
import { createComments } from './comments'
import { createCoupons } from './coupons'
import { createLive } from './live'
import { createMarket } from './market'
import { createSeries } from './series'
import { createSettings } from './settings'

/** What every part of the world may ask for; tests set both. */
export interface Env {
  now: () => number
  random: () => number
}

/** The whole state of the servers, in memory. */
export function createWorld(env: Env) {
  const market = createMarket(env)
  return {
    ...env,
    settings: createSettings(),
    accounts: createAccounts(env),
    addresses: createAddresses(),
    bank: createBank(env),
    coupons: createCoupons(env),
    live: createLive(),
    market,
    comments: createComments(env, market.goods),
    series: createSeries(),
    /** Uploaded files by their address. */
    uploads: new Map<string, Blob>(),
  }
}

export type World = ReturnType<typeof createWorld>
