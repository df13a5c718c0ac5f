/*
 * Tells a person which collections of a series they can complete, how far they have come and what
 * their finished ones have brought. A collection names tiers of prizes and a reward, which is
 * either a prize or a coupon. The current lists show only collections that are offered to this
 * person, while the log is read from the journal and so doesn't depend on that. All three methods
 * look the series up with everMade, and both lists of rewards share one record format.
 */
import type { Value } from '../../../src/domain/answers'
import { localDateTime, monthSpan } from '../../../src/domain/dates'
import { inYuan } from '../../../src/domain/money/money'
import { pageOf, type Call, type Handlers } from '../../handler'
import { tierName } from '../../records/draws'
import { beansFor } from '../../world/draws/bag'
import { prizesOf, rewardOf, type Collection } from '../../world/draws/collections'
import type { Prize } from '../../world/draws/prizes'
import type { Series } from '../../world/draws/series'

const COUPON = 2
const GOODS = 1
/** Series are made around one character. */
const ONLY_IP = 1
/**
 * The type by the pool that a collection draws on; one without a pool gets 1 in my_gather_list.
 */
const pools = { winners: 2, losers: 3 }

const inWords = ({ tiers }: Collection) => tiers.map(tierName).join('、')

/**
 * Without a prize the reward is a coupon, and collection.reward then holds the number of its kind.
 * The log passes the prize that the journal kept, my_gather_list the one that rewardOf finds now.
 */
function rewardRecord(call: Call, collection: Collection, prize?: Prize) {
  if (!prize) {
    const { name: couponName } = call.world.coupons.kind(Number(collection.reward))
    return { send_type: COUPON, couponName, couponPic: '/img/voucher/coupon.png' }
  }
  const { name, cover } = prize
  return { send_type: GOODS, name, send_goods_data: { name, cover_pic: cover, cost_price: inYuan(beansFor(prize)) } }
}

const offeredIn = ({ world: { lottery }, account }: Call, series: Series) =>
  series.collections.filter((collection) => lottery.collections.isOffered(series, collection, account))

export const collections = {
  get_ip(call: Call<{ seriesId: Value }>) {
    const series = call.world.lottery.boxes.everMade(call.number('seriesId'))
    return { list: offeredIn(call, series).length ? [{ ip: ONLY_IP, name: series.hero }] : [] }
  },
  my_gather_list(call: Call<{ ip: Value; seriesId: Value }>) {
    const series = call.world.lottery.boxes.everMade(call.number('seriesId'))
    const progress = (collection: Collection) => {
      // Looked up once for each collection; the tiers below only ask whether a prize id is in it.
      const own = call.world.lottery.collections.gathered(call.me(), series, collection)
      return collection.tiers.map((tier) => {
        // A copy of the collection narrowed to one tier, so that prizes are counted tier by tier.
        // With 3 prizes in tier A and 2 of them owned, its entry reads 2 of 3.
        const prizes = prizesOf(series, { ...collection, tiers: [tier] })
        return {
          kinds: tier,
          progress_num: prizes.filter(({ id }) => own.has(id)).length,
          all_num: prizes.length,
          goods: prizes.map(({ id, name, cover, value }) => ({
            id,
            kinds: tier,
            kinds_name: tierName(tier),
            name,
            cover_pic: cover,
            cost_price: inYuan(value),
            is_has: own.has(id),
          })),
        }
      })
    }
    return {
      list: offeredIn(call, series).map((collection) => ({
        choose_kinds: inWords(collection),
        type: collection.pool ? pools[collection.pool] : 1,
        ...rewardRecord(call, collection, rewardOf(series, collection)),
        progress_data: progress(collection),
      })),
    }
  },
  /** The rewards that somebody's collections have brought, month by month. */
  my_gather_log(call: Call<{ seriesId?: Value; ip?: Value; month: Value; page: Value }>) {
    const { world, me, text, number } = call
    const wanted = call.world.lottery.boxes.everMade(call.number('seriesId'))
    // The series is compared as an object, not by id, so journal entries have to hold the same
    // object that everMade returns.
    const done = world.journal
      .read('collection', { by: me(), ...monthSpan(text('month')) })
      .filter(({ what }) => what.series === wanted)
    // reverse works in place, which is fine here because filter made a new array. The newest come
    // first as long as the journal reads from old to new.
    return {
      list: pageOf(done.reverse(), number('page', 1)).rows.map(({ at, what: { series, collection, prize } }) => ({
        id: `${at}/${series.collections.indexOf(collection)}`,
        ...rewardRecord(call, collection, prize),
        ip: ONLY_IP,
        ip_name: series.hero,
        condition: { kind: inWords(collection) },
        created_at: localDateTime(at),
      })),
    }
  },
} satisfies Handlers
