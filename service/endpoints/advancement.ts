/*
 * Answers the requests by which somebody trades prizes from the bag, or what is in the purses, for
 * a target, and lists past trades. A handler finds its target, has the total agreed to and only
 * then spends anything. The lists of usable pieces share one shape from materialsFor, and the
 * chosen pieces come back through piecesIn. Records are read from the journal by month and
 * filtered by the kind of target.
 */
import type { Value } from '../../src/domain/answers'
import { localDateTime, monthSpan } from '../../src/domain/dates'
import { advanceTypes, recordTabs } from '../../src/domain/goods/advancement'
import { inYuan } from '../../src/domain/money/money'
import type { ConsigneeForm } from '../../src/domain/parcels/address'
import { fieldsOf } from '../fields'
import type { Call, Handlers } from '../handler'
import { answer, pageOf } from '../handler'
import type { Advancement, Target } from '../world/draws/advancements'
import { beansFor } from '../world/draws/bag'
import { refuse } from '../world/refusal'
import { receiverIn } from './order-terms'
import { partnerStyle } from './partner-goods'

/** What somebody can spend on a target (or on any amount, in hundredths of a bean), the cheapest first, and what is needed. */
function materialsFor({ world, me }: Call, target: Target | { worth: number }) {
  // A full target has `accepts` and narrows the piles to what it takes. A bare amount has no such
  // rules, so it passes undefined and also gets no max_num or none_msg in the answer.
  const piles = world.advancements.materials(me(), 'accepts' in target ? target : undefined)
  return {
    all_bags: piles
      .sort(([one], [other]) => one.prize.value - other.prize.value)
      .map((pile) => {
        // The pieces of a pile are alike, so the first one stands for all in name, picture and
        // price, while `uuids` lists every piece for the client to choose from.
        const [{ number: id, prize }] = pile
        return {
          id,
          goods_name: prize.name,
          cover_pic: prize.cover,
          num: pile.length,
          cost_price: inYuan(beansFor(prize)),
          uuids: pile.map(({ id }) => id),
          use_num: 0,
        }
      }),
    total: '0.00',
    advance_total: inYuan(target.worth),
    /** How many of it the person can have now, and why where that is none. */
    ...('accepts' in target && {
      max_num: world.advancements.mostFor(me(), target),
      none_msg: world.advancements.objectionTo(me(), target),
    }),
  }
}

/** The numbers of the chosen pieces: a JSON list in base64. */
export function piecesIn({ text }: Call<{ uuids?: Value }>): number[] {
  // The text "WzEsMl0=" decodes to "[1,2]" and gives the numbers 1 and 2. Broken base64 makes atob
  // throw, and that ends in the same refusal as a list that cannot be read.
  try {
    return fieldsOf({ ids: atob(text('uuids')) }).numbers('ids')
  } catch {
    return refuse('请选择进阶材料')
  }
}

/** What was spent, as records tell it. */
const spentOn = ({ world }: Call, { taken }: Advancement) =>
  world.lottery.bag.alike(taken.pieces).map(([goods_id, pieces]) => ({
    goods_id,
    goods_name: pieces[0].prize.name,
    num: pieces.length,
  }))

/** Somebody's advancements of a month ("2026-03"), the latest first. */
function advancementsIn({ world, me }: Call, month: string): Advancement[] {
  // The reversal works on the new array made by map, so the journal keeps its own order.
  return world.journal
    .read('advancement', { by: me(), ...monthSpan(month) })
    .map(({ what }) => what)
    .reverse()
}

/** Where the goods go, or the money; nothing of both for what comes into the bag. */
interface AdvancementForm extends Partial<ConsigneeForm> {
  advance_id: Value
  detail_id?: Value
  uuids: Value
  /**
   * This flag and useBalance choose the purses to pay from, points and beans. They matter only
   * when `uuids` is empty.
   */
  useIntegral?: Value
  useBalance?: Value
  /**
   * The name and account are needed for red packets alone, where a missing one is refused.
   */
  username?: Value
  account?: Value
  remark?: Value
}

export const advancement = {
  advance_detail(call: Call<{ detail_id: Value; id: Value }>) {
    const { world, account } = call
    const target = world.advancements.find(call.number('id'), call.number('detail_id'))
    const { id, kind, name, picture, worth, stock, perDay } = target
    // The rules belong to the offer that the target is part of. If no offer has that id, the list
    // is empty and the detail is still shown.
    const rules = world.advancements.offers.find((offer) => offer.id === target.advancement)?.rules ?? []
    return {
      info: {
        type: kind,
        price: inYuan(worth),
        thumb: picture,
        name,
        card_rule: rules.map((rule) => ({ name: rule })),
        detail_data: [
          {
            id,
            goods_id: id,
            cover_pic: picture,
            goods_name: name,
            stock,
            day_limit: perDay,
            recharge_count: account ? world.advancements.doneToday(account, target) : 0,
            type: kind,
          },
        ],
      },
    }
  },
  /** For pieces of the bag; without any, for what is in the purses. */
  advance_exchange(call: Call<AdvancementForm>) {
    const { world, me, text, number, agree } = call
    const target = world.advancements.find(number('advance_id'), number('detail_id'))
    // With both flags set the list is points first, then beans.
    const purses = [...(number('useIntegral') ? ['points' as const] : []), ...(number('useBalance') ? ['beans' as const] : [])]
    // Chosen pieces take precedence: when `uuids` is filled, the purse flags have no effect.
    if (!text('uuids') && purses.length) {
      agree(target.worth)
      world.advancements.buy(me(), target, purses)
      return answer({ msg: '兑换成功，可在赏袋中查看' })
    }
    const { partner, redPacket } = advanceTypes
    // The receiver is read just for partner goods, so other kinds can be requested without an
    // address.
    const to = target.kind === partner ? receiverIn(call) : undefined
    const account = target.kind === redPacket ? { username: text('username'), account: text('account') } : undefined
    if (account && !(account.username && account.account)) refuse('请填写充值账户')
    const pieces = piecesIn(call)
    // The quote comes before the advancement so that a total that is not agreed to leaves the
    // pieces in the bag.
    agree(world.advancements.quote(me(), target, pieces).total)
    return { num: world.advancements.advance(me(), target, pieces, { account, to }).num, type: target.kind }
  },
} satisfies Handlers

const PAGE_SIZE = 10

/** Goods of the partner; they wait among the orders until their owner has them sent out. */
export const partnerAdvancement = {
  avdance_stuff: (call: Call<{ sku_id: Value }>) =>
    materialsFor(call, call.world.advancements.find(partnerStyle(call, call.text('sku_id')).style.id)),
  // Only an amount is known here, so the answer lists pieces without saying how many of something
  // can be had.
  avdance_stuff_v2: (call: Call<{ price: Value }>) => materialsFor(call, { worth: call.cents('price') }),
  save_advance(call: Call<{ sku_id: Value; sku_num?: Value; type?: Value; uuids: Value }>) {
    const { world, me, text, agree } = call
    const { style } = partnerStyle(call, text('sku_id'))
    const [target, pieces] = [world.advancements.find(style.id), piecesIn(call)]
    agree(world.advancements.quote(me(), target, pieces).total)
    const { num } = world.advancements.advance(me(), target, pieces)
    // The cart is touched last and by the number really obtained, so a refused advancement leaves
    // it as it was.
    if (text('type') === 'car') world.partner.carts.takeOut(me().id, style, num)
    return { num }
  },
  user_avdance_order(call: Call<{ limit: Value; month: Value; page: Value }>) {
    // Filtering comes before paging; the other way round, pages would come out short or empty.
    const records = advancementsIn(call, call.text('month')).filter(({ target }) => target.kind === advanceTypes.partner)
    return pageOf(records, call.number('page', 1), call.number('limit', PAGE_SIZE)).rows.map((record) => ({
      sku_name: record.target.name,
      sku_num: record.num,
      exchange_data: spentOn(call, record),
      is_cancel: record.undone ? 1 : 0,
      created_at: localDateTime(record.at),
    }))
  },
} satisfies Handlers

export const advancementMaterials = {
  get_advance_bag: (call: Call<{ advance_id: Value; detail_id: Value }>) =>
    materialsFor(call, call.world.advancements.find(call.number('advance_id'), call.number('detail_id'))),
} satisfies Handlers

export const advancementRecords = {
  advance_exchange_log(call: Call<{ month: Value; page: Value; type: Value }>) {
    // A tab stands for a list of kinds. Without a usable `type`, the second tab is shown.
    const kinds = call.choice('type', recordTabs) ?? recordTabs[1]
    const records = advancementsIn(call, call.text('month')).filter(({ target }) => kinds.includes(target.kind))
    return {
      list: pageOf(records, call.number('page', 1)).rows.map((record) => ({
        id: record.no,
        num: record.num,
        goods_data: { goods_name: record.target.name },
        card_data: { brand_name: '', card_name: record.target.name },
        exchange_data: spentOn(call, record),
        is_cancel: record.undone ? 1 : 0,
        created_at: localDateTime(record.at),
      })),
    }
  },
} satisfies Handlers
