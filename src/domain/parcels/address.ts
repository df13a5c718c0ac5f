import type { Value } from '../answers'
import { isSameId } from '../flags'

/** A province, a city or a district, with what lies inside it. */
export interface Region {
  id: number | string
  name: string
  list?: Region[]
}

/** What a region picker reports; banks know no districts. */
export interface RegionChoice {
  province: { id: number | string; name: string }
  city: { id: number | string; name: string }
  district?: { id: number | string; name: string }
}

/** Chosen by region, or located on the map for same-city delivery. */
export const addressTypes = { region: 0, located: 1 } as const

/** One shipping address of a person. */
export interface Address {
  id: number
  name: string
  mobile: string
  /** Regions and detail in one line. */
  address: string
  is_default: number | string
  province_id: number
  city_id: number
  district_id: number
  /** The same three regions. */
  ids: (number | string)[]
  province: string
  city: string
  district: string
  /** Street, building and door. */
  detail: string
  type: number
  /** Where it was located on the map. */
  location: string
  latitude: number | string
  longitude: number | string
}

/** Where an address is, in one line: as it was located, or from its regions on. A city that is a province of its own stands there once. */
export const addressLine = ({
  province = '',
  city = '',
  district = '',
  detail = '',
  location = '',
}: Partial<Pick<Address, 'province' | 'city' | 'district' | 'detail' | 'location'>>): string =>
  location ? `${location} ${detail}` : [...new Set([province, city, district])].join('') + detail

/** An address as pages name it to the servers beside an order, which goes to no other one. */
export const addressShown = ({ name, mobile, address }: Pick<Address, 'name' | 'mobile' | 'address'>): string =>
  `${name} ${mobile} ${address}`

/** An address as the partner takes it, in one line beside the numbers of its regions. */
export interface ConsigneeForm {
  consignee_name: string
  consignee_mobile: string
  consignee_address: string
  province_id?: Value
  city_id?: Value
  county_id?: Value
  town_id?: Value
}

/** A place to fetch goods from. */
export interface PickupStore {
  id: number
  cover_url: string
  name: string
  address: string
  mobile: string
  /** In words; empty while the person's position is unknown. */
  distance: string
  score: number
  latitude: number
  longitude: number
}

/** A shop of the mall with everything about it. */
export interface StoreDetail {
  name: string
  pic_url: { pic_url: string }[]
  score: number | string
  business_hours: string
  mobile: string
  address: string
  latitude: string
  longitude: string
  /** HTML. */
  description: string
}

/** The regions with these ids, from the top of the tree down, as far as the tree knows them. */
export function findRegions(tree: readonly Region[], ids: readonly (number | string)[]): Region[] {
  const path: Region[] = []
  for (const id of ids) {
    const region = (path.length ? path[path.length - 1].list : tree)?.find((entry) => isSameId(entry.id, id))
    if (!region) break
    path.push(region)
  }
  return path
}

export const isMobile = (text: string): boolean => /^1[3-9]\d{9}$/.test(text)
