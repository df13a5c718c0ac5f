import type { PickupStore } from '../../src/domain/address'
import type { Handler } from '../handler'
import { distance, distanceInWords, shop, stores } from '../world/places'

/** The shops that hand out goods, the nearest first when the person's position is known. */
export const store_list = (({ text }) => {
  const here = { latitude: Number(text('latitude')), longitude: Number(text('longitude')) }
  const isKnown = text('latitude') !== '' && text('longitude') !== ''
  const list = stores
    .filter(({ name, address }) => `${name} ${address}`.includes(text('keyword')))
    .map((store) => ({ store, away: isKnown ? distance(here, store) : 0 }))
    .sort((one, other) => one.away - other.away)
    .map(({ store: { id, name, mobile }, away }): PickupStore => ({
      id,
      name,
      mobile,
      cover_url: `/img/box/store-${id}.png`,
      distance: isKnown ? distanceInWords(away) : '',
    }))
  return { list }
}) satisfies Handler

export const delivery = (() => {
  const { latitude, longitude, address, contact_way, range } = shop
  return { config: { range, address: { latitude, longitude, address }, contact_way } }
}) satisfies Handler
