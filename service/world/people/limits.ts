import { HOUR } from '../../../src/domain/dates'
import { askForPhone, refuse } from '../refusal'

const MEGABYTE = 1024 * 1024

/**
 * What costs its maker nothing has an end all the same, where nobody comes who only uses the app. Whatever keeps something of
 * people has its line here, and asks for room before it keeps more.
 */
const limits = {
  addresses: [100, '最多保存100个收货地址，请先删除不用的地址'],
  bankCards: [20, '最多绑定20张银行卡'],
  claimsOfGoods: [20, '该商品申请售后次数过多，请联系客服'],
  favouriteBoxes: [1000, '最多收藏1000个箱子，请先取消不用的收藏'],
  feedbackToday: [20, '今天反馈得够多啦，我们会尽快处理，请明天再来'],
  offersToday: [30, '今天发起的积分交易过多，请明天再来'],
  presentsToday: [100, '今天转赠次数过多，请明天再来'],
  pictures: [1000, '您上传的图片过多，请联系客服'],
  pictureBytes: [100 * MEGABYTE, '您上传的图片过多，请联系客服'],
  /** Of all together who haven't shown who they are: there is no end of them. */
  pictureBytesOfStrangers: [200 * MEGABYTE, askForPhone],
  unpaidOrders: [20, '待付款订单过多，请先付款或取消后再下单'],
  unpaidPieces: [200, '待付款商品过多，请先付款或取消后再下单'],
  /** Of one goods, while others come for its flash sale. */
  unpaidPiecesInSale: [10, '该商品正在限时抢购，待付款最多10件，请先付款'],
  /** Of one goods that is still to come, for a small deposit. */
  piecesAhead: [10, '每人最多同时预购10件该商品，付清尾款后可继续购买'],
  /** How long orders kept one goods from others within a day, without being paid. */
  unpaidTimeOfGoods: [2 * HOUR, '该商品多次下单未付款，请先付款，或明天再来'],
  /** Of all strangers together. */
  unpaidPiecesOfStrangers: [500, askForPhone],
  unpaidToday: [100, '今天未付款的订单过多，请明天再来'],
  unpaidDrawsToday: [300, '今天未付款的订单过多，请明天再来'],
  unpaidPostageToday: [100, '今天未付款的运费订单过多，请明天再来'],
  waysToPay: [50, '该订单更换支付方式次数过多，请重新下单'],
} satisfies Record<string, [most: number, refusal: string | (() => never)]>

/** Refuses more of something than there is room for. */
export function leaveRoom(what: keyof typeof limits, held: number, more = 1): void {
  const [most, refusal] = limits[what]
  if (held + more > most) return typeof refusal === 'string' ? refuse(refusal) : refusal()
}

/** Of what is only good for a while, the oldest makes room; all of it counts, or what is of one kind. */
export function keepLatest<K, V>(all: Map<K, V>, most: number, isCounted: (one: V) => boolean = () => true): void {
  const counted = [...all].filter(([, one]) => isCounted(one))
  for (const [key] of counted.slice(0, -most)) all.delete(key)
}
