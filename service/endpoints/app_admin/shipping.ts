/*
 * Sends the goods of an order or the replacements of an exchange claim, and shows or changes where
 * an order goes. In order_send and order_address, any method but POST returns what the form shows,
 * and a POST carries the change out. When sending, the form is first turned into a Sending; that
 * goes to the claims if `order_refund_id` names one, and otherwise to the parcels with the chosen
 * lines.
 */
import type { Value } from '../../../src/domain/answers'
import { is } from '../../../src/domain/flags'
import { inYuan } from '../../../src/domain/money/money'
import { alreadySent } from '../../../src/domain/sales/desk-order'
import { sendTypes } from '../../../src/domain/sales/own-order'
import { answer, type Call, type Handlers } from '../../handler'
import { deskOrder, exchangeInWords } from '../../records/desk-orders'
import { leavesBefore, type OrderOrShipment } from '../../records/own-orders'
import { rideTo } from '../../world/parcels/freight'
import { carriers, couriers, isRidden, riders, type Carried, type Sending } from '../../world/parcels/parcels'
import { refuse } from '../../world/refusal'
import { claimIn, orderFor, orderIn } from './orders'

const LONGEST = 200
const POSTCODE = /^\d{6}$/

/**
 * Values of `is_express`. A sent "0" is a non-empty string and so survives the `||` in sendingIn;
 * only an empty field falls back to the carrier.
 */
const ways = { words: 0, carrier: 1, ownCourier: 2 }

/** The claim that new goods are sent for, if there is one. */
const claimOf = ({ world, text, number }: Call<{ order_refund_id: Value }>) =>
  number('order_refund_id') ? claimIn(world, text('order_refund_id')) : undefined

interface SendForm {
  code?: Value
  delivery?: Value
  express?: Value
  express_content?: Value
  express_no?: Value
  is_express?: Value
  words?: Value
}

/**
 * An address that is ridden to is settled first: there only way 2 names a courier, and any other
 * way keeps just the remark. Elsewhere way 0 needs a text, and every other value is read as a
 * parcel with a carrier.
 */
function sendingIn({ text }: Call<SendForm>, own: OrderOrShipment): Sending {
  const remark = text('words').trim()
  const content = text('express_content').trim()
  // Both texts are measured before the way is known, so one that is too long is refused even if
  // the chosen way doesn't use it.
  if (Math.max(remark.length, content.length) > LONGEST) refuse(`最多可填${LONGEST}个字`)
  const way = Number(text('is_express') || ways.carrier)
  if (own.address && isRidden(own.address)) {
    if (way !== ways.ownCourier) return { remark }
    return { remark, courier: text('delivery') || refuse('请选择配送员') }
  }
  if (way === ways.words) return { content: content || refuse('请输入物流内容') }
  if (text('code') && !POSTCODE.test(text('code'))) refuse('请输入正确的邮编')
  return { carrier: text('express'), no: text('express_no').trim(), remark }
}

interface AddressForm {
  id: Value
  edition?: Value
  name?: Value
  mobile?: Value
  detail?: Value
  province_id?: Value
  city_id?: Value
  district_id?: Value
}

/** What the shop sends, and where. */
export const shipping = {
  order_send(call: Call<SendForm & { id: Value; order_refund_id: Value; ids?: (number | string)[]; preview?: Value }>) {
    const { world, method, numbers, number } = call
    const own = orderIn(call)
    const claim = claimOf(call)
    if (method !== 'POST') {
      const record = deskOrder(own, world.now())
      const sent = own.parcels.flatMap(({ lines }) => lines.map(({ id }) => id))
      const lines = record.detail.filter(({ id }) => !claim || claim.lines.some((line) => line.id === id))
      // Lines with a refund drop out of the form altogether, unlike claimed ones, which stay in it
      // with `choose` 0.
      const left = lines.filter(({ id }) => !own.lines.some((line) => line.id === id && line.refund))
      // What somebody wants their money back for stays here until that is decided, and what was ordered ahead until it is there.
      const stays = (line: Carried) => line.claimed || leavesBefore(own, line, world.now())
      const kept = claim ? [] : own.lines.filter(stays).map(({ id }) => id)
      const chooseOf = (id: number) => (sent.includes(id) ? alreadySent : kept.includes(id) ? 0 : 1)
      return {
        detail: {
          ...record,
          remark: own.remark,
          detail: left.map((line) => ({ ...line, choose: chooseOf(Number(line.id)) })),
        },
        express: carriers.map(({ name }) => ({ name })),
        delivery: couriers.map(({ name }) => ({ name })),
        service: [{ name: riders.name }],
      }
    }
    // A preview ends here with the fee of the ride, before the ids and the rest of the form are
    // read, so it sends nothing.
    if (number('preview')) return { name: riders.name, fee: inYuan(rideTo(own.address ?? refuse('该订单无需发货'))) }
    const ids = new Set(numbers('ids'))
    const sending = sendingIn(call, own)
    if (claim) {
      if (claim.order !== own || claim.lines.some(({ id }) => !ids.has(id))) refuse('请选择全部换货商品')
      // This check stands before takeBack, so that a sending turned down here leaves the claim as
      // it was.
      if (own.address) world.parcels.checkSending(sending, own.address)
      world.claims.takeBack(claim, sending)
      return answer({ msg: exchangeInWords(claim) })
    }
    world.parcels.sendNow(
      own,
      own.lines.filter(({ id }) => ids.has(id)),
      sending,
    )
    return answer({ msg: '发货成功' })
  },

  order_waybill: ({ world, text }: Call<{ express: Value }>) => ({ express_no: world.parcels.waybill(text('express')) }),

  /** Where an order goes, as long as something of it is here. */
  order_address(call: Call<AddressForm>) {
    const { world, method, text } = call
    const { own } = orderFor(call, 'address')
    const { address } = own
    if (!address) return refuse('该订单没有收货地址')
    // The order's id is part of the key, which keeps the editions of different orders apart.
    // Reading and saving must use the same key, or the mark that the form sends back would belong
    // to something else.
    const edited = `order-address/${own.id}`
    if (method !== 'POST')
      return {
        detail: { ...address, edition: world.editions.mark(edited) },
        is_city: is(deskOrder(own, world.now()).send_type, sendTypes.rider),
      }
    world.editions.save(edited, text('edition'), () =>
      world.parcels.redirect(own, {
        name: text('name').trim(),
        mobile: text('mobile').trim(),
        detail: text('detail').trim(),
        ids: [text('province_id'), text('city_id'), text('district_id')],
      }),
    )
    return answer({ msg: '修改成功' })
  },
} satisfies Handlers
