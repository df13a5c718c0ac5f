import { localDate, localDateTime } from '../../../src/domain/dates'
import { prizeTier } from '../../records/draws'
import { answer, type Call, type Handlers } from '../../handler'
import { refuse } from '../../refusal'
import { yuan } from '../../world/bank'
import { beansFor, type Piece, type Wanted } from '../../world/draws/bag'
import { plays } from '../../world/draws/series'
import { seriesIn } from './boxes'

const PENDING = 1
const PAID = 2
const FAILED = 3
const CARD_PACK = 'card'
const GOODS_PACK = 'rice'

/** A record that may travel as JSON text. */
function recordIn({ data }: Call, key: string): any {
  try {
    return typeof data[key] === 'string' ? JSON.parse(data[key] || 'null') : data[key]
  } catch {
    return refuse('打包信息有误，请重新选择')
  }
}

function wantedIn(call: Call): Wanted[] {
  const list: unknown = recordIn(call, 'pack_order')
  return (Array.isArray(list) ? list : []).map((entry) => ({
    series: Number(entry?.series_id),
    goods: Number(entry?.goods_id),
    num: Number(entry?.num),
  }))
}

function grouped<K>(pieces: Piece[], key: (piece: Piece) => K): [K, Piece[]][] {
  const groups = new Map<K, Piece[]>()
  for (const piece of pieces) groups.set(key(piece), [...(groups.get(key(piece)) ?? []), piece])
  return [...groups]
}

const tabOf = ({ series: { playId } }: Piece) =>
  playId === plays.cardPacks ? CARD_PACK : playId === plays.goodsPacks ? GOODS_PACK : 'not_deliver'

/** The series in the bag, the one with the latest change first. */
export function bagCategoryList(call: Call) {
  const { world, text, number, me } = call
  const type = [CARD_PACK, GOODS_PACK].find((tab) => tab === text('type')) ?? 'not_deliver'
  const pieces = world.lottery.bag.lying(me().id).filter((piece) => tabOf(piece) === type)
  const series = grouped(pieces, (piece) => piece.series)
    .map(([entry, own]) => ({ entry, num: own.length, at: Math.max(...own.map(({ at }) => at)) }))
    .sort((one, other) => other.at - one.at)
  const skip = Math.max(0, number('skip'))
  return answer({
    data: series.slice(skip, skip + number('limit', 20)).map(({ entry, num, at }) => ({
      series_id: entry.id,
      series_name: entry.name,
      pic_url_1: `/img/series/${entry.id}.png`,
      num,
      created_at: localDateTime(at),
      play_id: entry.playId,
      active: 0,
    })),
    tips: '',
  })
}

export const bag = {
  /** The prizes of one series in the bag. */
  get_detail(call) {
    const { world, me } = call
    const series = seriesIn(call)
    const { bag: all } = world.lottery
    const own = all.lying(me().id).filter((piece) => piece.series === series)
    const released = series.releasedAt <= world.now()
    return {
      series_id: series.id,
      lottery_data_tj: grouped(own, ({ prize }) => prize).map(([prize, { length: num }]) => ({
        ...prizeTier(prize, series.playId, { total: num, sum: num, refresh_probability: '' }),
        series_id: series.id,
        num,
        select_num: 0,
        active: 0,
        can_delivery: released ? 1 : 0,
        sell_begin_time: released ? '' : localDate(series.releasedAt),
        recycle_price: beansFor(prize) / 100,
        limit_type: prize.gift ? '' : '456',
        isLock: all.isLocked(me().id, prize.id) ? 1 : 0,
      })),
    }
  },
  bag_lock({ world, number, me }) {
    world.lottery.bag.setLock(me().id, number('goods_id'), number('is_lock') === 1)
  },

  /** The pieces of a pack order, found in the bag. */
  get_delivery_detail(call) {
    const wanted = wantedIn(call)
    call.world.lottery.shipments.pick(call.me(), wanted)
    return wanted.map(({ series, goods, num }) => ({ series_id: series, goods_id: goods, num }))
  },

  /** What the postage of a parcel comes to; without a parcel, only where it would go. */
  pack_order(call) {
    const { world, me, number } = call
    const { shipments } = world.lottery
    const account = me()
    const id = number('address_id')
    const address = id ? world.addresses.get(account.id, id) : world.addresses.defaultOf(account.id)
    const wanted = wantedIn(call)
    if (!wanted.length) return answer({ address: address ?? '' })
    const { full, price, due } = shipments.price(account, wanted, address, number('postage_coupon_id'))
    return answer({
      freePostage: full === 0,
      needPay: due > 0,
      token: shipments.token(account),
      address: address ?? '',
      express_config: full ? 1 : 0,
      express_price: yuan(price),
    })
  },

  complete_order(call) {
    const { world, me, number, text } = call
    const { shipments } = world.lottery
    const account = me()
    const paid = text('order_no') && shipments.bill(account, text('order_no'))
    if (paid && paid.state === 'sent') return answer({ msg: '申请成功' })
    if (paid && paid.state === 'failed') refuse('赏品数量已变化，已付运费已原路退回')

    const parcel = {
      wanted: wantedIn(call),
      address: world.addresses.get(account.id, Number(recordIn(call, 'address')?.id)),
      coupon: number('postage_coupon_id'),
      remark: text('remark').slice(0, 200),
    }
    const bill = shipments.request(account, parcel, text('token'))
    return bill ? answer({ code: 200, msg: bill.no, data: { order_str: bill.order } }) : answer({ msg: '申请成功' })
  },

  /** Whether the postage has arrived: 1 not yet, 2 paid, 3 it went back. */
  express_info(call) {
    const { shipments } = call.world.lottery
    const { state } = shipments.bill(call.me(), call.text('order_no'))
    const status = { open: PENDING, sent: PAID, failed: FAILED }[state]
    return { status, token: shipments.token(call.me()) }
  },
} satisfies Handlers<'blind_box'>
