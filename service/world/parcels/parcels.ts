import { DAY, MINUTE } from '../../../src/domain/dates'
import { addressTypes } from '../../../src/domain/parcels/address'
import type { Agenda } from '../agenda'
import type { Env } from '../env'
import type { Account } from '../people/accounts'
import { refuse } from '../refusal'
import type { OrderState, Receiver } from '../sales/order'
import type { AddressForm, createAddresses } from './addresses'
import { shop, type Position, type Store } from './places'

/** What lies in a parcel: goods of an order, or prizes. */
export interface Carried {
  id: number
  name: string
  /** The chosen options, in words. */
  options: string
  picture: string
  count: number
  /** Its money went back. */
  refund?: object
  /** Its buyer wants the money or another one for it: somebody has to decide that first. */
  claimed?: boolean
  /** It was ordered before it was made, and can't leave earlier than that. */
  preSale?: { due: number }
}

/** Goods for one address: an order, or what somebody has sent out of their bag. It leaves in one parcel or in several. */
export interface Consignment {
  /** Read by people. */
  no: string
  person: Account
  address?: Receiver
  /** Its buyer fetches it there. */
  store?: Store
  lines: readonly Carried[]
  state: OrderState
  parcels: Parcel[]
  /** When it counts as received, unless its buyer says so before. */
  dueAt?: number
  /** When it was received. */
  doneAt?: number
  /** Others in place of what came back, which wait at the store. */
  toFetch?: Carried[]
}

/** Whether a parcel waits to be fetched, is on its way, at the last stop before the door, or there. */
export type Leg = 'waiting' | 'moving' | 'near' | 'there'

export interface Stop {
  at: number
  leg: Leg
  text: string
  /** Where a rider is then. */
  place?: Position
}

export interface Parcel {
  id: number
  /** By which it is tracked. */
  no: string
  carrier: Carrier
  /** The shop's own courier, who brings it within the city. */
  rider?: { name: string; mobile: string }
  lines: Carried[]
  sentAt: number
  /** From stop to stop, the last one being the door; those ahead have their time already. */
  stops: Stop[]
  /** The shop's words to the buyer. */
  remark?: string
  /** What the buyer gets in another way than by a carrier, in words. */
  content?: string
}

/** How the shop sends goods by hand: by a carrier with its number, by a courier within the city, or as `content` tells. */
export interface Sending {
  carrier?: string
  no?: string
  courier?: string
  remark?: string
  content?: string
}

export interface Carrier {
  code: string
  name: string
  prefix: string
}

/** From the payment until the first parcel leaves, and from one parcel to the next. */
const PACKING = 2 * MINUTE
/** From stop to stop. */
const LEG = MINUTE
/** How long the shop waits for a word from the buyer, once everything is there. */
const TIME_TO_RECEIVE = 7 * DAY
const FIRST_ID = 400_001
/** So many kinds of goods fill a parcel, as long as there are no more parcels than this. */
const KINDS = 2
const MOST_PARCELS = 3

export const carriers: readonly Carrier[] = [
  { code: 'yunlu', name: '云鹿速运', prefix: 'YL' },
  { code: 'xingtu', name: '星途快递', prefix: 'XT' },
]
export const riders: Carrier = { code: 'tongcheng', name: '同城骑士', prefix: 'QS' }
/** The shop's own. */
const ownRiders: Carrier = { code: 'own', name: '商家配送', prefix: 'SJ' }
/** Nobody carries it: it comes in another way. */
const nobody: Carrier = { code: '', name: '无需物流', prefix: 'WL' }
export const couriers = [
  { name: '周师傅', mobile: '13700000021' },
  { name: '陈师傅', mobile: '13700000022' },
  { name: '吴师傅', mobile: '13700000023' },
]
const HOME = '上海市'

const nowhere = { detail: '', location: '', latitude: 0, longitude: 0 }

/** With its options, as they were when it was ordered. */
export const nameOf = ({ name, options }: Pick<Carried, 'name' | 'options'>): string => `${name} ${options}`.trim()

/** Whether a courier brings it within the city. */
export const isRidden = ({ type }: Receiver): boolean => type === addressTypes.located

const between = (from: Position, to: Position, share: number): Position => ({
  latitude: from.latitude + (to.latitude - from.latitude) * share,
  longitude: from.longitude + (to.longitude - from.longitude) * share,
})

type Way = Omit<Stop, 'at'>[]

function ride({ latitude, longitude }: Receiver, courier: string): Way {
  const door = { latitude: Number(latitude), longitude: Number(longitude) }
  return [
    { leg: 'waiting', text: '商品已备好，等待骑手接单', place: shop },
    { leg: 'moving', text: `${courier}已取货，正在赶来`, place: shop },
    { leg: 'moving', text: `${courier}已骑行一半路程`, place: between(shop, door, 0.5) },
    { leg: 'near', text: `${courier}就在附近，请保持电话畅通`, place: between(shop, door, 0.9) },
    { leg: 'there', text: '商品已送达', place: door },
  ]
}

function post({ city, district = '', address }: Receiver, { name: carrier }: Carrier, courier: string): Way {
  const there = city || address.slice(0, 6)
  const transit: Way = [
    { leg: 'moving', text: `【${HOME}】快件已从上海转运中心发出，下一站${there}` },
    { leg: 'moving', text: `【${there}】快件已到达转运中心` },
  ]
  return [
    { leg: 'waiting', text: `【${HOME}】商品已打包，等待${carrier}揽收` },
    { leg: 'moving', text: `【${HOME}】${carrier}已揽收` },
    ...(there === HOME ? [] : transit),
    { leg: 'near', text: `【${there}】${district}快递员${courier}正在派件，请保持电话畅通` },
    { leg: 'there', text: `【${there}】快件已送达` },
  ]
}

/** Its buyer wants to give all of it back, or all that is left. */
export const isClaimed = ({ lines }: Consignment): boolean =>
  lines.some(({ claimed }) => claimed) && lines.every(({ claimed, refund }) => claimed || refund)

/** Why its buyer can't fetch it now; nothing when they can. */
export function keptBack({ store, state, lines, toFetch = [] }: Consignment): string | undefined {
  if (!store) return '该订单不是自提订单'
  if (state !== 'paid' && !toFetch.length) return state === 'done' ? '该订单已核销，请勿重复核销' : '该订单当前不能核销'
  return lines.some(({ claimed }) => claimed) ? '买家正在申请退款，请先处理' : undefined
}

const linesIn = (parcels: readonly Parcel[]) => parcels.flatMap(({ lines }) => lines)

/** The stops that a parcel has reached, the latest first. */
export const passed = ({ stops }: Parcel, now: number): Stop[] => stops.filter(({ at }) => at <= now).reverse()

/** Where a rider is now: on the way from the last stop to the next. */
export function positionOf({ stops }: Parcel, now: number): Position {
  const next = stops.findIndex(({ at }) => at > now)
  const [from, to] = [stops.at(next - 1), stops.at(next)] as [Stop, Stop]
  return between(from.place ?? shop, to.place ?? shop, next > 0 ? (now - from.at) / (to.at - from.at) : 1)
}

interface Sent {
  parcel: Parcel
  of: Consignment
}

interface Parts {
  addresses: ReturnType<typeof createAddresses>
  agenda: Agenda
}

/** Brings goods to people: what is packed here leaves, travels, and counts as received after a while. */
export function createParcels({ now }: Env, { addresses, agenda }: Parts) {
  const all = new Map<number, Sent>()
  const byNo = new Map<string, Sent>()
  const listeners = new Set<(consignment: Consignment) => void>()
  const observers = new Set<(parcel: Parcel, of: Consignment) => void>()

  const numberFor = ({ prefix }: Carrier) => `${prefix}${String(now()).slice(-9)}${FIRST_ID + all.size}`

  function carrierFor(id: number, ridden: boolean, { carrier, courier, content }: Sending): Carrier {
    if (content) return nobody
    if (ridden) return courier ? ownRiders : riders
    return carriers.find(({ name }) => name === carrier) ?? carriers[id % carriers.length]
  }

  function sendOff(
    consignment: Consignment,
    lines: Carried[],
    address = consignment.address as Receiver,
    sending: Sending = {},
  ): Parcel {
    const { remark, content } = sending
    const id = FIRST_ID + all.size
    const courier = couriers.find(({ name }) => name === sending.courier) ?? couriers[id % couriers.length]
    const ridden = !content && isRidden(address)
    const carrier = carrierFor(id, ridden, sending)
    const way: Way = content
      ? [{ leg: 'there', text: content }]
      : ridden
        ? ride(address, courier.name)
        : post(address, carrier, courier.name)
    // Whoever follows the parcel reads it, wherever they have bought.
    if (remark) way[0].text += `，商家留言：${remark}`
    const stops = way.map((stop, leg) => ({ ...stop, at: now() + leg * LEG }))
    const no = sending.no || numberFor(carrier)
    const rider = ridden ? courier : undefined
    const parcel: Parcel = { id, no, carrier, lines, sentAt: now(), stops, rider, remark, content }
    const sent = { parcel, of: consignment }
    all.set(id, sent)
    if (!byNo.has(no)) byNo.set(no, sent)
    consignment.parcels.push(parcel)
    for (const tell of observers) tell(parcel, consignment)
    return parcel
  }

  /** The next parcel, until everything has left. What somebody has to decide about first stays here, and so does what isn't made yet. */
  function sendNext(consignment: Consignment): void {
    const { state, lines, parcels } = consignment
    if (state !== 'paid') return
    const sent = linesIn(parcels)
    const waiting = lines.filter((line) => !line.refund && !sent.includes(line))
    const size = Math.max(KINDS, Math.ceil(lines.length / MOST_PARCELS))
    const isMade = ({ preSale }: Carried) => !preSale || preSale.due <= now()
    const ready = waiting.filter((line) => !line.claimed && isMade(line)).slice(0, size)
    if (ready.length) sendOff(consignment, ready)
    const left = waiting.filter((line) => !ready.includes(line))
    if (!left.length) return expect(consignment)
    const next = Math.min(...left.map((line) => (isMade(line) ? 0 : (line.preSale?.due ?? 0))))
    agenda.at(Math.max(now() + PACKING, next), () => sendNext(consignment))
  }

  /** Nothing waits any more, once the last goods have left or were paid back. */
  function settle(consignment: Consignment): void {
    const { state, lines, parcels } = consignment
    const sent = linesIn(parcels)
    if (state === 'paid' && sent.length && lines.every((line) => line.refund || sent.includes(line))) expect(consignment)
  }

  /** Everything has left. */
  function expect(consignment: Consignment): void {
    consignment.state = 'sent'
    const arrivals = consignment.parcels.map(({ stops }) => stops[stops.length - 1].at)
    consignment.dueAt = Math.max(now(), ...arrivals) + TIME_TO_RECEIVE
    agenda.at(consignment.dueAt, () => receiveByItself(consignment))
  }

  const find = (wanted: number | string): Sent | undefined => byNo.get(String(wanted)) ?? all.get(Number(wanted))

  /** Refuses what can't leave like this. */
  function checkSending({ carrier, no, courier, content }: Sending, address: Receiver): void {
    if (content) return
    if (isRidden(address)) {
      if (courier && !couriers.some(({ name }) => name === courier)) refuse('请选择配送员')
      return
    }
    if (!carriers.some(({ name }) => name === carrier)) refuse('请选择快递公司')
    if (!/^[A-Za-z0-9-]{6,30}$/.test(no ?? '')) refuse('请输入正确的快递单号')
    if (find(no as string)) refuse('该快递单号已使用')
  }

  /** The shop doesn't wait until the goods are packed by themselves. */
  function sendNow(consignment: Consignment, lines: Carried[], sending: Sending): void {
    const { address, state, store, parcels } = consignment
    if (state !== 'paid') refuse('订单状态已变化，请刷新后重试')
    if (store || !address) return refuse('该订单无需发货')
    const sent = linesIn(parcels)
    if (!lines.length) refuse('请选择发货商品')
    if (lines.some((line) => line.refund || sent.includes(line))) refuse('所选商品已发出或已退款，请刷新后重试')
    if (lines.some(({ claimed }) => claimed)) refuse('所选商品正在申请退款，请先处理')
    checkSending(sending, address)
    sendOff(consignment, lines, address, sending)
    settle(consignment)
  }

  function receiveByItself(consignment: Consignment): void {
    if (consignment.state !== 'sent') return
    if (consignment.lines.some(({ claimed }) => claimed)) agenda.at(now() + DAY, () => receiveByItself(consignment))
    else receive(consignment)
  }

  function receive(consignment: Consignment): void {
    if (consignment.state !== 'sent')
      refuse(consignment.state === 'done' ? '该订单已确认收货' : '商品尚未全部发出，请稍后再确认收货')
    consignment.state = 'done'
    consignment.doneAt = now()
    for (const tell of listeners) tell(consignment)
  }

  return {
    /** Whoever lives at the address has left the shop. */
    takeDown(consignment: Consignment): void {
      if (consignment.address)
        consignment.address = { ...consignment.address, name: '已注销用户', mobile: '', address: '', ...nowhere }
      for (const parcel of consignment.parcels) parcel.stops = parcel.stops.map(({ at, leg, text }) => ({ at, leg, text }))
    },
    /** Has an order or a shipment packed as soon as its goods are there; it leaves in one parcel or several. */
    pack: (consignment: Consignment): void => void agenda.at(now() + PACKING, () => sendNext(consignment)),
    /** Another shop packs and brings it. */
    leaveToOthers: (consignment: Consignment): void =>
      void agenda.at(now() + PACKING, () => void (consignment.state === 'paid' && expect(consignment))),
    /** The buyer has fetched it at the counter. */
    handOver(consignment: Consignment): void {
      const reason = keptBack(consignment)
      if (reason) refuse(reason)
      if (consignment.toFetch?.length) return void (consignment.toFetch = [])
      consignment.state = 'sent'
      receive(consignment)
    },
    /** Changes where it goes, as long as something of it is here; what has left goes where it was sent. */
    redirect(consignment: Consignment, form: Pick<AddressForm, 'name' | 'mobile' | 'detail' | 'ids'>): void {
      const { address, state } = consignment
      if (!address) return refuse('该订单没有收货地址')
      if (state !== 'paid') refuse('订单状态已变化，请刷新后重试')
      const { type = addressTypes.region, location = '', latitude = 0, longitude = 0 } = address
      const place = { type, location, latitude: Number(latitude), longitude: Number(longitude) }
      consignment.address = { ...address, ...addresses.complete({ ...form, ...place }, !isRidden(address)) }
    },
    sendNow,
    settle,
    checkSending,
    /** A carrier's number for what it will fetch. */
    waybill: (name: string): string => numberFor(carriers.find((carrier) => carrier.name === name) ?? refuse('请选择快递公司')),
    /** The same goods once more, in place of others that came back. */
    sendAgain: sendOff,
    /** Marks goods as sent that nobody has to bring: they are there already. */
    expect,
    /** The buyer says that everything has come. */
    receive,
    /** Hears of every parcel that leaves. */
    onSent: (listener: (parcel: Parcel, of: Consignment) => void) => void observers.add(listener),
    /** Hears of everything that was received. */
    onReceived: (listener: (consignment: Consignment) => void) => void listeners.add(listener),
    /** A parcel by its number for computers or for people, and what it belongs to. */
    find,
  }
}

export type Parcels = ReturnType<typeof createParcels>
