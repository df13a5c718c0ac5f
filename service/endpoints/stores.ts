/*
 * Finds the shops that hand out goods and describes one of them, and gives the position and range
 * from which the shop itself delivers. The list and the detail read the same stores, so an id from
 * the list leads to its detail.
 */
import type { Value } from '../../src/domain/answers'
import type { PickupStore, StoreDetail } from '../../src/domain/parcels/address'
import { finder } from '../../src/domain/search'
import type { Call, Handlers } from '../handler'
import { distance, distanceInWords, shop, stores } from '../world/parcels/places'
import { refuse } from '../world/refusal'

/** The shops that hand out goods, the nearest first when the person's position is known. */
export function store_list({ text }: Call<{ latitude?: Value; longitude?: Value; keyword?: Value; goods_id?: Value }>) {
  const here = { latitude: Number(text('latitude')), longitude: Number(text('longitude')) }
  // An empty text turns into 0, which is a valid coordinate, so the texts are tested here and not
  // the numbers.
  const isKnown = text('latitude') !== '' && text('longitude') !== ''
  const isWanted = finder(text('keyword'))
  // The filter makes a new array, so sorting does not reorder the shared stores. Without a
  // position each distance is 0, and the stable sort keeps the stores as they are listed.
  const list = stores
    .filter(({ name, address }) => isWanted(name, address))
    .map((store) => ({ store, away: isKnown ? distance(here, store) : 0 }))
    .sort((one, other) => one.away - other.away)
    .map(({ store: { id, name, address, mobile, score, latitude, longitude }, away }): PickupStore => ({
      id,
      name,
      address,
      mobile,
      score,
      latitude,
      longitude,
      cover_url: `/img/box/store-${id}.png`,
      distance: isKnown ? distanceInWords(away) : '',
    }))
  return { list }
}

export const store = {
  detail({ number }: Call<{ id: Value }>) {
    // These four are taken out so that the spread of shown does not pass them on as they are:
    // below they return as objects, under another name or as text.
    const { pictures, hours, latitude, longitude, ...shown } =
      stores.find(({ id }) => id === number('id')) ?? refuse('门店不存在')
    const list: StoreDetail = {
      ...shown,
      pic_url: pictures.map((pic_url) => ({ pic_url })),
      business_hours: hours,
      latitude: String(latitude),
      longitude: String(longitude),
    }
    return { list }
  },
} satisfies Handlers

export function delivery() {
  const { latitude, longitude, address, contact_way, range } = shop
  return { config: { range, address: { latitude, longitude, address }, contact_way } }
}
