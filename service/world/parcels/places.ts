/**
 * Holds the fixed geography of the shop and measures distances on it. Positions are in degrees,
 * while distance answers in kilometres, which is the unit distanceInWords expects. The stores are
 * built from the shop and from entries of places, so moving one of those moves its store too.
 * Riders set out from the position of shop.
 */
export interface Position {
  latitude: number
  longitude: number
}

export interface Place extends Position {
  name: string
  address: string
}

const EARTH_RADIUS = 6371
/**
 * Math.sin and Math.cos take radians, but positions are in degrees.
 */
const radians = (degrees: number) => (degrees * Math.PI) / 180

/** In kilometres, along the ground. */
export function distance(from: Position, to: Position): number {
  const across = Math.sin(radians(to.longitude - from.longitude) / 2) ** 2
  const along = Math.sin(radians(to.latitude - from.latitude) / 2) ** 2
  // Degrees of longitude shrink away from the equator, and the cosines allow for that. From the
  // shop to the first of the places this gives about 2.7 km, of which the latitude accounts for
  // only 0.7.
  const share = along + Math.cos(radians(from.latitude)) * Math.cos(radians(to.latitude)) * across
  return 2 * EARTH_RADIUS * Math.asin(Math.sqrt(share))
}

/** "850m", "3.2km" */
export const distanceInWords = (kilometres: number): string =>
  kilometres < 1 ? `${Math.round(kilometres * 1000)}m` : `${kilometres.toFixed(1)}km`

/** What the map on the phone knows. */
export const places: Place[] = [
  { name: '静安嘉里中心', address: '上海市静安区南京西路1515号', latitude: 31.2243, longitude: 121.4467 },
  { name: '上海图书馆', address: '上海市徐汇区淮海中路1555号', latitude: 31.2086, longitude: 121.4423 },
  { name: '世纪公园', address: '上海市浦东新区锦绣路1001号', latitude: 31.2158, longitude: 121.5512 },
  { name: '五角场创智天地', address: '上海市杨浦区淞沪路333号', latitude: 31.3064, longitude: 121.5106 },
  { name: '苏州博物馆', address: '江苏省苏州市姑苏区东北街204号', latitude: 31.3228, longitude: 120.6275 },
]

/** The mall's own shop, from which couriers ride. */
export const shop = {
  latitude: 31.2304,
  longitude: 121.4737,
  address: '上海市黄浦区人民大道200号 vexo购旗舰店',
  contact_way: '021-62340001',
  /** How far they ride, in kilometres. */
  range: 12,
}

export interface Store extends Place {
  id: number
  mobile: string
  /** From 1 to 5. */
  score: number
  hours: string
  pictures: string[]
  /** HTML. */
  description: string
}

/**
 * A name after the spread replaces that of the place. Ids follow the order of this list from 1, so
 * inserting a store in the middle renumbers those behind it and changes their pictures, scores and
 * hours.
 */
export const stores: Store[] = [
  {
    name: 'vexo购 人民广场旗舰店',
    address: shop.address,
    latitude: shop.latitude,
    longitude: shop.longitude,
    mobile: shop.contact_way,
  },
  { ...places[0], name: 'vexo购 静安店', mobile: '021-62340002' },
  { ...places[2], name: 'vexo购 世纪公园店', mobile: '021-62340003' },
  { ...places[3], name: 'vexo购 五角场大学路潮玩体验店', mobile: '021-62340004' },
  { ...places[4], name: 'vexo购 苏州观前街店', mobile: '0512-65230005' },
].map((store, index) => ({
  ...store,
  id: index + 1,
  score: index % 3 === 2 ? 4 : 5,
  hours: index % 2 ? '11:00-21:30' : '10:00-22:00',
  pictures: [0, 1, 2].map((view) => `/img/series/store-${index + 1}-${view}.png`),
  description: `<p>${store.name}开在${store.address}，一楼是新品展台，二楼可以坐下来慢慢拆盒。</p><p>每周六下午有换娃会，带上重复的款式来认识新朋友。</p>`,
}))
