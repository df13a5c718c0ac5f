import { readRegions } from '../../../src/domain/parcels/address-text'
import type { Goods } from '../goods/goods'
import { refuse } from '../refusal'
import type { Receiver, Seller } from '../sales/order'
import { districts } from './districts'
import { distance, shop } from './places'

/** What bringing an order costs, and from which worth of its goods on the shop pays that; in cents. */
interface Rate {
  first: number
  next: number
  freeFrom: number
}

const own: Rate = { first: 800, next: 0, freeFrom: 9900 }
/** Whoever isn't named here brings everything for nothing. */
export const rates = { mall: own, market: own, partner: { first: 600, next: 200, freeFrom: 19_900 } }

export function freightFor(seller: Seller, cents: number, pieces: number): number {
  const rate = (rates as Partial<Record<Seller, Rate>>)[seller]
  return rate && cents < rate.freeFrom ? rate.first + rate.next * Math.max(0, pieces - 1) : 0
}

/** What the shop asks for bringing goods of this worth, for whoever has yet to order them. */
export const postageInWords = (cents: number): string =>
  cents < own.freeFrom ? `运费${own.first / 100}元，满${own.freeFrom / 100}元包邮` : '包邮'

const NEAR = { postage: 1200, freeFrom: 9900 }
const FAR = { postage: 2000, freeFrom: 29_900 }
const farProvinces = ['内蒙古', '新疆', '西藏', '青海', '宁夏', '甘肃', '海南']

/** What it costs to send prizes out of the bag, and from which retail value on the shop pays that; in cents. */
export const prizeRateTo = (province = '') => (farProvinces.some((far) => province.includes(far)) ? FAR : NEAR)

const inWords = ({ postage, freeFrom }: typeof NEAR) => ({ free: `满${freeFrom / 100}元包邮`, postage: `${postage / 100}元` })
/** The same for texts about it. */
export const prizePostage = { near: inWords(NEAR), far: inWords(FAR), farProvinces: farProvinces.join('、') }

/** What the riders ask, in cents: for the first kilometres, and for each one more. */
const ride = { first: 600, within: 3, next: 150 }

/** What riders ask for bringing something from the shop. */
export function rideTo({ latitude, longitude }: Pick<Receiver, 'latitude' | 'longitude'>): number {
  const kilometres = distance(shop, { latitude: Number(latitude), longitude: Number(longitude) })
  return ride.first + ride.next * Math.max(0, Math.ceil(kilometres) - ride.within)
}

/** The partner brings nothing there. */
const BEYOND_PARTNER = /^(西藏|新疆|台湾|香港|澳门)/

/** Whether a goods is brought to a province by whoever sells it. */
export function isReached({ noDeliveryTo }: Goods, provinceId: number | string, seller: Seller = 'mall'): boolean {
  const province = districts.find(({ id }) => Number(id) === Number(provinceId))?.name ?? ''
  return !(seller === 'partner' && BEYOND_PARTNER.test(province)) && !noDeliveryTo.some((name) => province.startsWith(name))
}

/** What the partner mall asks for bringing goods to an address, the regions as it numbers them, and what follows them. */
export function freightTo(address: string, pieces: number, goods: Goods[] = [], cents = 0) {
  const { province, city, district, detail } = readRegions(districts, address) ?? refuse('没有认出收货地区，请修改收货地址')
  if (BEYOND_PARTNER.test(province.name) || goods.some((entry) => !isReached(entry, province.id)))
    refuse('抱歉，该地区暂不支持配送')
  return {
    freight: freightFor('partner', cents, pieces),
    addressInfo: { provinceId: province.id, cityId: city.id, countyId: district.id, townId: 0 },
    detail,
  }
}
