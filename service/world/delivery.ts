import { readRegions } from '../../src/domain/address-text'
import { refuse } from '../refusal'
import { districts } from './districts'
import type { Goods } from './goods'

/** In cents. */
const FIRST_PIECE = 600
const NEXT_PIECE = 200
const OUT_OF_REACH = /^(西藏|新疆|台湾|香港|澳门)/

/** Whether a goods is brought to a province. */
export function isReached({ noDeliveryTo }: Goods, provinceId: number | string): boolean {
  const province = districts.find(({ id }) => Number(id) === Number(provinceId))?.name ?? ''
  return !OUT_OF_REACH.test(province) && !noDeliveryTo.some((name) => province.startsWith(name))
}

/** What the partner mall asks for bringing goods to an address, and the regions as it numbers them. */
export function deliveryTo(address: string, pieces: number, goods: Goods[] = []) {
  const { province, city, district } = readRegions(districts, address) ?? refuse('没有认出收货地区，请修改收货地址')
  if (OUT_OF_REACH.test(province.name) || goods.some((entry) => !isReached(entry, province.id)))
    refuse('抱歉，该地区暂不支持配送')
  return {
    freight: FIRST_PIECE + NEXT_PIECE * Math.max(0, pieces - 1),
    addressInfo: { provinceId: province.id, cityId: city.id, countyId: district.id, townId: 0 },
  }
}
