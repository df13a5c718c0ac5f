import type { PosterPart } from '../../src/domain/poster'
import { createAccounts } from './accounts'
import { createAddresses } from './addresses'
import { createArticles } from './articles'
import { createBank } from './bank'
import { createCarts } from './carts'
import { createComments } from './comments'
import { createCoupons } from './coupons'
import { createIdentities } from './identities'
import { createLottery } from './draws/index'
import { createLive } from './live'
import { createMarket } from './market'
import type { Env } from './env'
import { createSettings } from './settings'
import { createSms } from './sms'
import { createShops } from './shops'

/** The whole state of the servers, in memory. */
export function createWorld(env: Env) {
  const accounts = createAccounts(env)
  const bank = createBank(env)
  const coupons = createCoupons(env)
  const live = createLive()
  const lottery = createLottery(env, { accounts, bank, coupons })
  const market = createMarket(env)
  return {
    ...env,
    settings: createSettings(),
    articles: createArticles(env.now()),
    accounts,
    addresses: createAddresses(),
    bank,
    identities: createIdentities(env),
    carts: createCarts(),
    coupons,
    live,
    market,
    comments: createComments(env, market.goods),
    lottery,
    series: lottery.series,
    sms: createSms(env),
    shops: createShops(),
    /** Who wants to hear when a series opens, as "account/series". */
    reminders: new Set<string>(),
    /** Where the codes on prints and packages lead, by their token. */
    codes: new Map([['package', { path: 'plugins/blind_box/lottery/lottery', data: { series_id: 1, box_id: '' } }]]),
    /** Uploaded files by their address. */
    uploads: new Map<string, Blob>(),
    /** Posters that were asked for, by the address of their picture. */
    posters: new Map<string, PosterPart[]>(),
  }
}

export type World = ReturnType<typeof createWorld>
