/*
 * Answers one call of the phone's sheets, chosen by the service's name, from fields that are read
 * once at the top. A message is sent and then, like an unknown name, answered with an empty
 * object.
 */
import { readData } from '../request-data'
import type { World } from '../world/index'
import { places } from '../world/parcels/places'
import { SIM_NUMBER } from '../world/people/accounts'
import { newSecret } from '../world/secrets'

/** The carrier, the bank and the identity services behind the phone's own sheets. */
export async function phoneServices(world: World, name: string, request: Request): Promise<unknown> {
  const { number, text, sent } = await readData(request)
  if (name === 'sim') return { number: SIM_NUMBER }
  if (name === 'number')
    return text('access_token') === `carrier-${SIM_NUMBER}` ? { code: 0, data: { phoneNumber: SIM_NUMBER } } : { code: 1 }
  if (name === 'account') {
    // A fresh sign-in gets an owner of its own; otherwise it is `demo`, so the same provider
    // vouches for the same identity again.
    const owner = sent.fresh ? newSecret() : 'demo'
    return { code: world.identities.vouch(`${text('provider') === 'apple' ? 'apple' : 'weixin'}-${owner}`) }
  }
  if (name === 'bill') return world.bank.describe(sent.order)
  // Any provider other than `wxpay` counts as Alipay.
  if (name === 'pay') return { paid: world.bank.pay(sent.order, text('provider') === 'wxpay' ? 'wechat' : 'alipay') }
  if (name === 'identity') return { code: world.identities.authorise(number('user_id')) }
  if (name === 'places') return places
  if (name === 'message') world.messenger.send(text('link'))
  return {}
}
