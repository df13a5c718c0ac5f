/*
 * Plays the shop's owner in a simulated season: one group of habits settles what buyers wait for,
 * the other alters goods, series, boxes and settings. Where a habit looks at a desk page first, it
 * reads it through `sees`, lets the dice choose among what is shown, and sends the choice back.
 * `taps` turns an unforeseen refusal into an error, while `does` lets the shop say no. Both first
 * run whatever happens meanwhile, so what was read may be old by the time it is sent. Edits of
 * goods also report their pieces to `stocks`, which keeps the tally behind `delivered`.
 */
import { codes } from '../../src/domain/api-response'
import { DAY, HOUR, localDateTime } from '../../src/domain/dates'
import { isFreeKind, type CategoryNode } from '../../src/domain/desk'
import { plays, saleStates } from '../../src/domain/draws/series'
import { is } from '../../src/domain/flags'
import { cashOutStates } from '../../src/domain/money/cash-out'
import { inYuan, toCents } from '../../src/domain/money/money'
import { orderTabs, type DeskOrder } from '../../src/domain/sales/desk-order'
import { ownClaimStates, awaitsShop, type OwnClaim } from '../../src/domain/sales/own-claim'
import { sellerActions } from '../../src/domain/sales/own-order'
import type { Habits } from './life'

const { onSale, soldOut, announced } = saleStates

/** What the shop's owner does at the desk for those who have bought something. */
export const serving: Habits = {
  /** Whatever the list of orders offers. */
  async seesToSales({ sees, taps, pick }) {
    const { list } = await sees('app_admin.order_list', { status: orderTabs.orders, num: pick([0, 1, 1, 4]) })
    const order = pick(list as DeskOrder[])
    const action = order && pick(sellerActions(order))
    // An empty list leaves `order` undefined; the empty object then keeps this from throwing, and
    // neither branch below runs.
    const { id, is_pay, cancel_status } = order ?? {}
    if (action === 'agree' || action === 'cancel') await taps('app_admin.order_cancel', { id, is_pay, cancel_status })
    if (action === 'send') {
      const { detail } = await sees('app_admin.order_send', { id })
      // Only lines marked with `choose` 1 can go out. If none is left, nothing is sent at all.
      const ids = detail.detail.filter((line: any) => line.choose === 1).map((line: any) => line.id)
      const way = is(detail.send_type, 2) ? { is_express: 1 } : { is_express: 0, express_content: '同事顺路带去' }
      if (ids.length) await taps('app_admin.order_send', { id, ids, ...way })
    }
  },
  async decidesClaims({ sees, taps, pick }) {
    const { list } = await sees('app_admin.order_list', { status: orderTabs.claims, num: pick([0, 1]) })
    const claim = pick((list as (OwnClaim & DeskOrder)[]).filter(awaitsShop))
    if (!claim) return
    const isBack = is(claim.status, ownClaimStates.returning)
    // A number that stands twice is twice as likely: `[3, 3, 2]` gives 3 in two throws of three.
    // Which numbers are open to the dice depends on whether the claim is at `returning`.
    const status = pick(isBack ? [3, 3, 2] : [1, 1, 2])
    await taps('app_admin.order_refund', { id: claim.id, status, content: '好的' })
  },
  /** Pays people for their 岚豆, or doesn't. */
  async cashesOut({ sees, taps, pick }) {
    const model = pick(['blind_box', 'mch'])
    const { asked, agreed, refused } = cashOutStates
    const { list } = await sees('app_admin.cash', { model_type: model, status: -1 })
    const wish = pick((list as any[]).filter(({ status }) => status === asked || status === agreed))
    if (!wish) return
    const { id, type } = wish
    const decision = pick([agreed, refused])
    // A wish that was only asked for gets either decision, and an agreed one can still be refused.
    // Just an agreed wish for which the dice say `agreed` again goes on to be paid, in a way that
    // depends on its type.
    if (wish.status === asked || decision === refused)
      await taps('app_admin.cash_save', { id, model_type: model, status: decision, content: '重复申请' })
    else if (type === 'bank') await taps('app_admin.close_finance', { id })
    else await taps('app_admin.cash_apply', { id, model, type: type === 'alipay' ? 1 : 3 })
  },
  async handsOver({ sees, taps, world, pick }) {
    // Waiting orders are found in the world itself rather than on a desk page: those with a store
    // that are paid, or still have something to fetch.
    const waiting = world.sales.all.filter(({ store, state, toFetch }) => store && (state === 'paid' || toFetch?.length))
    const order = pick(waiting)
    const { detail } = (order && (await sees('order.clerk_qr_code', { id: order.id }))) ?? {}
    // The same endpoint shows the order and hands it over. `sees` asks with the endpoint's first
    // method, so this tap names POST itself.
    if (is(detail?.is_clerk)) await taps('order.clerk_qr_code', { id: order.id }, { method: 'POST' })
  },
}

/** What they change in the shop. */
export const changing: Habits = {
  /** Other prices, more or fewer pieces, on the shelf or off it. */
  async changesGoods({ does, hesitates, sees, taps, pick, stocks }) {
    const { list } = await sees('app_admin.goods', { status: pick(['0', '1']) })
    const { id } = pick(list) ?? {}
    if (!id) return
    // Half of the throws edit, a third switch and a sixth destroy.
    const what = pick(['edit', 'edit', 'edit', 'switch', 'switch', 'destroy'])
    // Prizes of campaigns stay.
    if (what === 'destroy') return void (await does('app_admin.goods_destroy', { id }))
    if (what === 'switch') return void (await taps('app_admin.goods_switch', { id, status: pick(['0', '1', '1']) }))
    const { detail } = await sees('app_admin.goods_edit', { id })
    // Serves the goods as a whole and each row of styles alike. The stock stays as it was seen,
    // drops to 0 or becomes 50, whatever has been sold since.
    const change = ({ price, stock, ...row }: any) => ({
      ...row,
      price: Number(price) + pick([0, 1, 5]),
      stock: pick([stock, 0, 50]),
    })
    const form = { ...change(detail), original_price: '', attr: detail.attr.map(change) }
    // Gives one number for each style, or a single one for goods without styles. The order of rows
    // is kept, because the tally below compares the lists place by place.
    const stocksOf = ({ attr, ...only }: any): number[] => (attr.length ? attr : [only]).map(({ stock }: any) => stock)
    // Has to come before the second look, so that sales made meanwhile show in `left`. The tap
    // below finds nothing more to wait for, since this happens only once for each look.
    await hesitates()
    // What was sold meanwhile can't be taken off the shelf any more.
    const left = stocksOf((await sees('app_admin.goods_edit', { id }))?.detail ?? detail)
    const { code } = await taps('app_admin.goods_edit', { form: JSON.stringify(form) }, { method: 'POST' })
    const [seen, wanted] = [detail, form].map(stocksOf)
    // Counts the difference between form and page, but never takes away more than was left. Seen
    // 10, wanted 0 and 3 sold meanwhile: 7 are left, so -10 becomes -7. With 50 wanted it is +40.
    // A refused edit counts nothing.
    if (code === codes.ok) left.forEach((stock, place) => stocks(Math.max(-stock, wanted[place] - seen[place])))
  },
  /** Closes the mall, or opens it again. */
  async changesOpening({ sees, taps, pick }) {
    const { detail } = await sees('app_admin.open_time_edit')
    const form = JSON.stringify({ ...detail, is_open: pick(['1', '1', '2']) })
    await taps('app_admin.open_time_edit', { form }, { method: 'POST' })
  },
  /** Puts something into somebody's purse, or takes it out. */
  async changesPurse({ does, pick, meets }) {
    // `meets` gives anybody but the one whose life this is, so the owner's own purse is never
    // chosen here.
    const { id: user_id } = meets().person
    await does('app_admin.user_recharge', {
      user_id,
      purse: pick(['integral', 'balance']),
      type: pick(['add', 'sub']),
      num: pick([1, 500]),
    })
  },
  /** Takes a way to pay out of the app, or brings it back. */
  async switchesWays({ sees, taps, pick }) {
    const { option } = await sees('app_admin.pay_type_setting_edit')
    const [binding] = option.app.app_ali_pay_ids
    // An empty binding is always filled again; one that has something is emptied half of the time.
    const target_pay_id = binding.target_pay_id?.length && pick([true, false]) ? [] : [11]
    const app = { ...option.app, app_ali_pay_ids: [{ ...binding, target_pay_id }] }
    await taps('app_admin.pay_type_setting_edit', { ...option, app }, { method: 'POST' })
  },
  /** Its price above all; also whether and to whom it is sold, how it is played, and what those have who wait for it. */
  async changesSeries({ sees, taps, does, pick, meets, world, time, aSeries }) {
    const { series_info } = await sees('app_admin.series_edit', { id: aSeries().id })
    const boxes_num = String(Number(series_info.boxes_num) || 1)
    // Reckoned in cents and never below one yuan: 1.50 less 100 cents would be 50, and becomes
    // 100.
    const price = inYuan(Math.max(100, toCents(series_info.price) + pick([-100, 0, 500])))
    const save = (change: object) => ({ series_info: { ...series_info, boxes_num, ...change }, initialize: pick([0, 1]) })
    // Half of the time only the price changes, and that must not be refused. The changes further
    // down go through `does`, since the shop may turn them down.
    if (pick([true, false])) return void (await taps('app_admin.series_edit', save({ price }), { method: 'POST' }))
    // Coupons come a day from now, and so before the opening, which is 2 or 20 days away.
    const [opens, gives] = [pick([2, 20]), 1].map((days) => localDateTime(time.now + days * DAY))
    const announcement = { status: announced, foreshow_time: opens, coupon_time: gives }
    // All of these objects are built before one is chosen, so the inner picks throw their dice
    // every time. Adding or moving an entry changes what a given seed plays.
    const change = pick([
      { play_id: pick(Object.values(plays)) },
      { status: soldOut },
      { status: onSale },
      { ...announcement, is_coupon: 1, fore_coupon_id: pick(world.coupons.kinds).id },
      { ...announcement, is_coupon: 0 },
      { show_permission: pick([0, 1]), permission_user_list: JSON.stringify([meets().person.id]) },
      { pay_currency: pick([0, 1]), price: '30.00' },
    ])
    await does('app_admin.series_edit', save(change), { method: 'POST' })
  },
  /** More or less of each prize, or only some of them. */
  async changesPool({ sees, does, pick, oneIn, aSeries }) {
    const isShorter = oneIn(2)
    const { id } = aSeries()
    const { bind_kinds } = await sees('app_admin.series_edit', { id })
    const rows = (bind_kinds as any[]).filter(() => !isShorter || oneIn(2))
    // What is told of the chances has to come to a hundred.
    const [first] = rows.filter(({ kinds }) => !isFreeKind(kinds))
    // In a shortened pool the first prize that isn't free takes the whole hundred and the others
    // get 0; otherwise the chances stay as they were read. A total of 1 can't fall any lower.
    const changed = rows.map((row) => ({
      ...row,
      ...(isShorter && { probability: row === first ? 100 : 0 }),
      total: Math.max(1, Number(row.total) + pick([0, 0, 1, -1])),
    }))
    const { data, bind_kinds_id } = await does('app_admin.bind_kinds', { id, type: 2, bind_kinds: changed })
    // The new pool's id may stand in the answer itself or in its data. Without one, no boxes are
    // loaded from it.
    const pool = bind_kinds_id ?? data?.bind_kinds_id
    if (pool && oneIn(2)) await does('app_admin.load_boxes', { id, bind_kinds_id: pool })
  },
  /** At once, or in an hour that is to come, perhaps every day. */
  async addsBoxes({ does, pick, time, aSeries }) {
    const boxes = { id: aSeries().id, add_boxes_num: pick([1, 3]) }
    const type = pick([0, 1, 2])
    // Type 2 takes a time of day alone, type 1 a full date and time an hour ahead. Type 0 needs
    // neither and loads at once.
    const foreshow_time = type === 2 ? '09:30' : localDateTime(time.now + HOUR)
    if (type) await does('app_admin.load_boxes_fore', { ...boxes, type, foreshow_time })
    else await does('app_admin.load_boxes', boxes)
  },
  /** Puts more into a box, or takes some out. */
  async changesBox({ sees, does, pick, aSeries }) {
    const { boxes_list } = await sees('app_admin.series_edit', { id: aSeries().id })
    const { id } = pick(boxes_list) ?? {}
    if (!id) return
    const { edit_box_data } = await sees('app_admin.load_boxes_data', { id })
    // Unlike in `changesPool`, a prize may go down to 0 here.
    const changed = edit_box_data.map((row: any) => ({ ...row, total: Math.max(0, Number(row.total) + pick([0, 0, 1, -1])) }))
    await does('app_admin.load_boxes_data', { id, edit_box_data: changed }, { method: 'POST' })
  },
  /** One of them, or all but the first. */
  async removesBoxes({ sees, does, pick, aSeries }) {
    const { boxes_list } = await sees('app_admin.series_edit', { id: aSeries().id })
    const ids = boxes_list.map(({ id }: any) => id)
    // With a single box, "all but the first" is an empty list, and it is sent like that.
    if (ids.length) await does('app_admin.delete_all_boxes', { ids: pick([[pick(ids)], ids.slice(1)]) })
  },
  /** A category of the mall; its goods may lie elsewhere, too. */
  async removesCategory({ sees, does, pick }) {
    const { list } = await sees('mch.cat', { mch_id: 0 })
    // Puts parents and their children into one list, so that either may be removed.
    const all = (list as CategoryNode[]).flatMap((one) => [one, ...(one.children ?? [])])
    await does('app_admin.cat_destroy', { id: pick(all).value })
  },
  /** Goods aren't made in one of their styles any more. */
  async removesOption({ hesitates, sees, does, pick, stocks }) {
    const { list } = await sees('app_admin.goods', { status: '1' })
    const { id } = pick(list) ?? {}
    const { detail } = (id && (await sees('app_admin.goods_edit', { id }))) ?? {}
    const [group, ...others] = detail?.attr_groups ?? []
    // With just one group, each style has its own row, so dropping a style drops one row. At least
    // two are needed for something to remain.
    if (!group || others.length || detail.attr.length < 2) return
    const gone = pick(detail.attr as any[])
    const isOf = ({ attr_id }: any) => gone.attr_list[0].attr_id === attr_id
    const attr_groups = [{ ...group, attr_list: group.attr_list.filter((attr: any) => !isOf(attr)) }]
    const form = { ...detail, original_price: '', attr_groups, attr: detail.attr.filter((row: any) => row !== gone) }
    await hesitates()
    // Looks again after the pause and finds the row by its id, as the new page brings new objects.
    // Seen 10 and 4 sold meanwhile: only 6 are taken off the tally. A row that has vanished counts
    // as 0.
    const left = (await sees('app_admin.goods_edit', { id }))?.detail.attr.find((row: any) => row.id === gone.id)?.stock ?? 0
    const { code } = await does('app_admin.goods_edit', { form: JSON.stringify(form) }, { method: 'POST' })
    if (code === codes.ok) stocks(-left)
  },
  async removesSeries({ does, oneIn, aSeries }) {
    // Three times in four nothing happens, which leaves more series for the other habits.
    if (oneIn(4)) await does('app_admin.series_del', { id: aSeries().id })
  },
}
