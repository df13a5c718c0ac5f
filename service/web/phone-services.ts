import { readData } from '../request-data'
import type { World } from '../world/index'
import { places } from '../world/parcels/places'
import { SIM_NUMBER } from '../world/people/accounts'
import { newSecret } from '../world/secrets'

/** The carrier, the bank and the identity services behind the phone's own sheets. */
export async function phoneServices(world: World, name: string, request: Request): Promise<unknown> {
  const data = await readData(request)
  if (name === 'sim') return { number: SIM_NUMBER }
  if (name === 'number')
    return data.access_token === `carrier-${SIM_NUMBER}` ? { code: 0, data: { phoneNumber: SIM_NUMBER } } : { code: 1 }
  if (name === 'account') {
    const owner = data.fresh ? newSecret() : 'demo'
    return { code: world.identities.vouch(`${data.provider === 'apple' ? 'apple' : 'weixin'}-${owner}`) }
  }
  if (name === 'bill') return world.bank.describe(data.order)
  if (name === 'pay') return { paid: world.bank.pay(data.order, data.provider === 'wxpay' ? 'wechat' : 'alipay') }
  if (name === 'identity') return { code: world.identities.authorise(Number(data.user_id)) }
  if (name === 'places') return places
  if (name === 'message') world.messenger.send(String(data.link))
  return {}
}
