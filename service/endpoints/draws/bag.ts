/*
 * Shows the prizes in a person's bag and sends chosen ones out as parcels. Prizes come in piles,
 * lists of pieces of one goods number, and the first piece speaks for its whole pile. On the way
 * to a parcel, get_delivery_detail checks the pieces, pack_order prices the postage and hands out
 * a token, and complete_order takes the token and the price back. That last step either ships at
 * once or answers with a bill; express_info reports on the bill, and complete_order can be called
 * again with its number.
 */
import type { Encoded, Value } from '../../../src/domain/answers'
import { codes } from '../../../src/domain/api-response'
import { localDate, localDateTime, momentOf } from '../../../src/domain/dates'
import { inYuan } from '../../../src/domain/money/money'
import { addressShown } from '../../../src/domain/parcels/address'
import type { Destination, PackQuote, PostageQuestion, ShippingRequest } from '../../../src/domain/parcels/freight'
import type { PackEntry } from '../../../src/domain/parcels/pack-order'
import { answer, type Call, type Handlers } from '../../handler'
import { prizeTier } from '../../records/draws'
import { beansFor, type Piece, type Wanted } from '../../world/draws/bag'
import { asOf, plays } from '../../world/draws/series'
import { isSameShipment, type Place } from '../../world/draws/shipments'
import { grouped } from '../../world/grouped'
import { checkWay } from '../../world/money/pay-accounts'
import { refuse } from '../../world/refusal'
import { holdTo } from '../../world/shown'

const PENDING = 1
const PAID = 2
const FAILED = 3
/**
 * These two are also the values that the app sends as type for a tab, so they can't be renamed on
 * one side alone.
 */
const CARD_PACK = 'card'
const GOODS_PACK = 'rice'
const SHIPPED = '申请成功'

type Packed = Call<{ pack_order?: Encoded<readonly PackEntry[]> }>

const wantedIn = ({ records }: Packed): Wanted[] =>
  records('pack_order').map(({ number }) => ({ series: number('series_id'), goods: number('goods_id'), num: number('num') }))

/** The address as the person has read it. */
function placeIn({ record }: Call<ShippingRequest>): Place {
  const { number, text } = record('address')
  return { id: number('id'), name: text('name'), mobile: text('mobile'), address: text('address') }
}

const piecesIn = (wanted: Wanted[]) => wanted.reduce((sum, { num }) => sum + num, 0)

/**
 * Sorts by play alone: whatever is neither a card pack nor a goods pack lands under 'not_deliver'.
 */
const tabOf = ({ series: { playId } }: Piece) =>
  playId === plays.cardPacks ? CARD_PACK : playId === plays.goodsPacks ? GOODS_PACK : 'not_deliver'

/** What can't be sent yet. */
function preSale(piles: readonly (readonly Piece[])[], now: number): string {
  // Reads the release date from the first piece of each pile, so a pile must not be empty. A
  // series released at this very moment no longer waits, which agrees with released in get_detail.
  const waiting = piles.filter(([{ series }]) => series.releasedAt > now)
  if (!waiting.length) return ''
  // One date stands for all that wait, the earliest. With 2 pieces due on 1 October and 3 on 5
  // October, the text speaks of 5 pieces and of 1 October.
  const { month, day } = momentOf(Math.min(...waiting.map(([{ series }]) => series.releasedAt)))
  return `有${waiting.reduce((sum, { length }) => sum + length, 0)}个预售赏品，${month}月${day}日起出荷`
}

/** The series in the bag, the one with the latest change first. */
export function bagCategoryList(call: Call<{ limit?: Value; skip: Value; type: Value }>) {
  const { world, text, number, me } = call
  // An unknown or absent type falls back to 'not_deliver' instead of being refused.
  const type = [CARD_PACK, GOODS_PACK].find((tab) => tab === text('type')) ?? 'not_deliver'
  const piles = world.lottery.bag.piles(me().id).filter(([piece]) => tabOf(piece) === type)
  // A series has one pile for each of its goods, so piles are gathered by series: num adds up
  // their lengths, and at is the latest time of any piece. Piles of 4 and 3 pieces make one row
  // with num 7.
  const series = grouped(piles, ([piece]) => piece.series)
    .map(([entry, own]) => ({
      entry,
      num: own.reduce((sum, { length }) => sum + length, 0),
      at: own.reduce((last, pile) => pile.reduce((latest, { at }) => Math.max(latest, at), last), 0),
    }))
    .sort((one, other) => other.at - one.at)
  // A negative skip would make slice count from the end of the list.
  const skip = Math.max(0, number('skip'))
  // Name and pictures are taken as of the latest change, not as the series stands today. The tips
  // cover every pile of the tab, not only the page that is returned.
  return answer({
    data: series.slice(skip, skip + number('limit', 20)).map(({ entry, num, at }) => ({
      series_id: entry.id,
      series_name: asOf(entry, at).name,
      pic_url_1: asOf(entry, at).pictures.cover,
      num,
      created_at: localDateTime(at),
      play_id: entry.playId,
      active: 0,
    })),
    tips: preSale(piles, world.now()),
  })
}

export const bag = {
  /** The prizes of one series in the bag. */
  get_detail({ world, me, number }: Call<{ series_id: Value; play_id?: Value; is_advance?: Value }>) {
    const { bag: all } = world.lottery
    const series_id = number('series_id')
    const piles = all.piles(me().id, series_id)
    // Must come before the destructuring below, which would throw on an empty list.
    if (!piles.length) return { series_id, lottery_data_tj: [] }
    const [[{ series }]] = piles
    const released = series.releasedAt <= world.now()
    return {
      series_id,
      lottery_data_tj: piles.map((pile) => {
        const [{ number: goods_id, prize }] = pile
        const num = pile.length
        return {
          series_id,
          num,
          select_num: 0,
          active: 0,
          can_delivery: released ? 1 : 0,
          sell_begin_time: released ? '' : localDate(series.releasedAt),
          recycle_price: beansFor(prize) / 100,
          limit_type: prize.gift ? '' : '456',
          isLock: all.isLocked(pile[0]) ? 1 : 0,
          // Last: there may be thousands of them, and records that fields are added to take thirty times as long.
          ...prizeTier({ ...prize, id: goods_id }, series.playId, { total: num, sum: num, refresh_probability: '' }),
        }
      }),
    }
  },
  // Only 1 locks; any other value unlocks. The lock is set by goods number for the whole pile, and
  // series_id is not used.
  bag_lock({ world, number, me }: Call<{ series_id: Value; goods_id: Value; is_lock: number }>) {
    world.lottery.bag.setLock(me().id, number('goods_id'), number('is_lock') === 1)
  },

  /** The pieces of a pack order, found in the bag; a refusal tells which of them can still go. */
  get_delivery_detail(call: Packed) {
    const { shipments } = call.world.lottery
    const entries = (list: Wanted[]) => list.map(({ series, goods, num }) => ({ series_id: series, goods_id: goods, num }))
    const wanted = wantedIn(call)
    // left holds how much of each wanted entry can still go. If 3 and 2 are wanted and 3 and 1 are
    // left, 4 is less than 5, so the call is refused and the list with 3 and 1 goes along for the
    // app to offer instead.
    const left = shipments.left(call.me(), wanted)
    if (piecesIn(left) < piecesIn(wanted)) refuse('部分赏品已不能发货', codes.refused, entries(left))
    shipments.pick(call.me(), wanted)
    return entries(wanted)
  },

  /** What the postage of a pack order comes to; without one, only where it would go, or where the goods of some orders would. */
  pack_order(call: Call<Partial<PostageQuestion>>) {
    const { world, me, number, text } = call
    const { shipments } = world.lottery
    const account = me()
    // Partner orders are looked at first. When they yield a receiver, the answer is that address
    // alone, and neither the address book nor the pack order is read.
    const waiting = world.sales.of(account, 'partner').filter(({ no }) => text('order_sn').split(',').includes(no))
    const to = world.advancements.receiverOf(waiting)
    if (to) return answer<Destination>({ address: { ...to, detail: to.address } })
    // An address_id that isn't among the person's own addresses is passed over silently in favour
    // of the default one.
    const chosen = world.addresses.of(account.id).find(({ id }) => id === number('address_id'))
    const address = chosen ?? world.addresses.defaultOf(account.id)
    const wanted = wantedIn(call)
    if (!wanted.length) return answer<Destination>({ address: address ?? '' })
    // full decides whether postage is free as such, due whether something is left to pay, and
    // price is what is shown. With full at 1000 and due at 0, freePostage and needPay are both
    // false.
    const { full, price, due } = shipments.price(account, { wanted, address, coupon: number('postage_coupon_id') })
    return answer<PackQuote>({
      freePostage: full === 0,
      needPay: due > 0,
      token: shipments.token(account),
      address: address ?? '',
      express_config: full ? 1 : 0,
      express_price: inYuan(price),
    })
  },

  // Ships a pack order, or asks for its postage first. It is built to be called repeatedly: a bill
  // that is named or a token that was used before is settled at the top, so only a new request
  // reaches the address and price checks.
  complete_order(call: Call<ShippingRequest>) {
    const { world, me, number, text, cents, shown } = call
    const { shipments } = world.lottery
    const account = me()
    // What identifies the parcel. The same form is held against a paid bill and against shipments
    // that have left, so a changed address or piece list must show up here.
    const form = {
      wanted: wantedIn(call),
      address: placeIn(call),
      coupon: number('postage_coupon_id'),
      remark: text('remark').slice(0, 200),
    }
    // Set only when the app names a bill. Sent and failed bills end the call here; an open one
    // falls through to the steps below.
    const paid = text('order_no') && shipments.bill(account, text('order_no'))
    if (paid) {
      // Checked before the state, so a bill for one parcel can't be taken as the answer for
      // another.
      if (!isSameShipment(paid, form)) refuse('该运费是为其他包裹支付的，请重新提交')
      if (paid.state === 'sent') return answer({ msg: SHIPPED })
      if (paid.state === 'failed') refuse('赏品数量已变化，已付运费已原路退回')
    }
    // The token from pack_order marks one attempt. If the answer to the first call got lost, the
    // second finds the parcel gone and is told of success without shipping again.
    if (shipments.hasLeft(account, text('token'), form)) return answer({ msg: SHIPPED })
    // The parcel goes to the stored address, not to the text from the request. The spread makes a
    // new object, so the form doesn't share the one that get returned.
    const known = { ...world.addresses.get(account.id, form.address.id) }
    // Both sides pass through addressShown, so the address the person read is compared with the
    // stored one in the form in which it is displayed.
    holdTo({ address: addressShown(form.address) }, { address: addressShown(known) })
    // What the person agreed to, handed to request together with the parcel: the token, the
    // postage in cents and the parts that were on the screen.
    const quote = { token: text('token'), shown: cents('express_price'), parts: shown }
    const bill = shipments.request(account, { ...form, address: known }, quote)
    if (bill) checkWay(call.world.payAccounts, 'app_alipay')
    // No bill means that nothing is left to pay. Otherwise msg carries the number that the app
    // sends back as order_no, here and to express_info.
    return bill ? answer({ code: codes.paymentDue, msg: bill.no, data: { order_str: bill.order } }) : answer({ msg: SHIPPED })
  },

  /** Whether the postage has arrived: 1 not yet, 2 paid, 3 it went back. */
  express_info(call: Call<{ order_no: string }>) {
    const { shipments } = call.world.lottery
    const { state } = shipments.bill(call.me(), call.text('order_no'))
    const status = { open: PENDING, sent: PAID, failed: FAILED }[state]
    return { status, token: shipments.token(call.me()) }
  },
} satisfies Handlers
