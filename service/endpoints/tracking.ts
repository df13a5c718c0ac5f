/*
 * Tells where a parcel is, as a list of stops or as positions on a map. Each endpoint first asks
 * parcelIn, which yields a parcel only to its owner or an admin. The stops passed so far then
 * decide the state, and legs turns that into words and a number. express and fd_express still
 * answer when nothing is found, with an empty way, while city_map refuses.
 */
import type { Value } from '../../src/domain/answers'
import { localDateTime, localTime } from '../../src/domain/dates'
import type { ParcelWay } from '../../src/domain/parcels/tracking'
import type { Call, Handlers } from '../handler'
import { passed, positionOf, type Leg } from '../world/parcels/parcels'
import { shop } from '../world/parcels/places'
import { refuse } from '../world/refusal'

/** Where a parcel is, in words and as the couriers' app numbers it: 101 nobody has it yet, 302 there is nothing left to wait for. */
const legs: Record<Leg, { text: string; status: number }> = {
  waiting: { text: '待揽收', status: 101 },
  moving: { text: '运输中', status: 201 },
  near: { text: '派送中', status: 301 },
  there: { text: '已送达', status: 302 },
}

/** A parcel of this person; the shop's own people see all. */
function parcelIn({ world, me }: Call, wanted: string) {
  // A parcel of somebody else gives undefined just like an unknown number, so callers treat both
  // alike.
  const found = world.parcels.find(wanted)
  return found && (found.of.person === me() || me().isAdmin) ? found : undefined
}

/** What it is called; whatever comes without a carrier has no number that anybody knows. */
const named = (found: ReturnType<typeof parcelIn>, express: string, express_no: string) => {
  // When nothing is found, the carrier and number that were asked for are given back as they came.
  // A parcel with content gets an empty number.
  const { carrier, no = express_no, content } = found?.parcel ?? {}
  return { express: carrier?.name ?? express, express_no: content ? '' : no }
}

function way({ world }: Call, found: ReturnType<typeof parcelIn>): ParcelWay | '' {
  if (!found) return ''
  // The newest stop must come first, since it gives the status. The ids count down, so three stops
  // have 3, 2 and 1, and a stop keeps its id when a newer one is put before it.
  const stops = passed(found.parcel, world.now())
  return {
    status_text: legs[stops[0].leg].text,
    list: stops.map(({ at, text }, index) => ({ id: stops.length - index, status: text, time: localDateTime(at) })),
  }
}

export const tracking = {
  /** Carriers tell the way of a parcel to whoever names its receiver. */
  express(call: Call<{ customer_name?: Value; express: Value; express_no: Value; mobile?: Value }>) {
    const { text } = call
    const [express, express_no] = [text('express'), text('express_no')]
    const found = parcelIn(call, express_no)
    const { name, mobile } = found?.of.address ?? {}
    // A mobile number, if given, decides alone, and the name counts only without one. A parcel
    // without an address leaves both undefined, which equals no text, so its way is not told.
    const isNamed = text('mobile') ? text('mobile') === mobile : text('customer_name') === name
    return { order: named(found, express, express_no), express: isNamed ? way(call, found) : '' }
  },
} satisfies Handlers

export const couriers = {
  // Unlike express, this asks for no match with the receiver's details: parcelIn's check is the
  // only one, and customer_name is not read.
  fd_express(call: Call<{ customer_name: Value; express: Value; express_no: Value }>) {
    const found = parcelIn(call, call.text('express_no'))
    return { order: named(found, call.text('express'), call.text('express_no')), express: way(call, found) }
  },
  /** Where the shop's own courier is. */
  city_map(call: Call<{ express_id: Value }>) {
    const { parcel, of } = parcelIn(call, call.text('express_id')) ?? refuse('包裹不存在')
    // Only a parcel with a rider has a position to show, so others end here, before positionOf is
    // asked.
    if (!parcel.rider) refuse('该包裹由快递公司配送，暂无骑手位置')
    const now = call.world.now()
    const man = positionOf(parcel, now)
    // The last stop is the destination: it gives the expected time and the user's position, or the
    // shop's if it names no place.
    const door = parcel.stops[parcel.stops.length - 1]
    const home = door.place ?? shop
    const [{ leg }] = passed(parcel, now)
    // While the parcel still waits, the rider's name and number are left empty, though the
    // positions are sent all the same.
    const rider = leg === 'waiting' ? undefined : parcel.rider
    return {
      express_data: {
        user_latitude: home.latitude,
        user_longitude: home.longitude,
        man_latitude: man.latitude,
        man_longitude: man.longitude,
        shop_latitude: shop.latitude,
        shop_longitude: shop.longitude,
        corporation_icon: '/img/icon/rider-round.png',
        corporation_name: parcel.carrier.name,
        goods_pic: of.lines[0].picture,
        goods_name: of.lines[0].name,
        goods_num: parcel.lines.reduce((sum, { count }) => sum + count, 0),
        status: legs[leg].status,
        status_text: legs[leg].text,
        estimate_time: `预计${localTime(door.at)}送达`,
        city_name: rider?.name ?? '',
        city_mobile: rider?.mobile ?? '',
      },
    }
  },
} satisfies Handlers
