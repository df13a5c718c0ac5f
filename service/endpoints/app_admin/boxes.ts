/*
 * Lets an administrator change which prizes a series or a single box holds, see what boxes cost
 * and brought, and delete boxes. Rows go out through `kindRows` with an edition mark and come back
 * through `rowsIn`, and `world.editions.save` compares the mark before a pool or box changes. A
 * box also carries its number of draws, because buyers change its stock without saving any form.
 */
import type { Value } from '../../../src/domain/answers'
import { codes } from '../../../src/domain/api-response'
import { inYuan } from '../../../src/domain/money/money'
import { finder } from '../../../src/domain/search'
import { pageOf, answer, type Call, type Handlers } from '../../handler'
import type { Box } from '../../world/draws/boxes'
import { costOf } from '../../world/draws/prizes'
import { soldOut, type Series } from '../../world/draws/series'
import type { World } from '../../world/index'
import { refuse } from '../../world/refusal'
import { kindRows, rowsIn, type KindRow } from './kind-rows'
import { editionOf } from './series-info'

/** By the number that the merchant's side has for them. */
const pools = { '1': 'winners', '2': 'pool', '3': 'losers' } as const
type Pool = (typeof pools)[keyof typeof pools]

const SEARCHED = 50

/**
 * Each pool of a series has a key of its own, so saving the winners' presents doesn't make an open
 * form for the losers' outdated.
 */
const poolEdition = ({ id }: Series, pool: Pool) => `${pool}/${id}`

/** So many pieces of each prize people have from a series. */
function soldIn({ lottery }: World, series: Series): Map<number, number> {
  const sold = new Map<number, number>()
  for (const { won } of lottery.draws.of(series))
    for (const { prize, num } of won) sold.set(prize.id, (sold.get(prize.id) ?? 0) + num)
  return sold
}

/**
 * A series without a list for this pool shows its bound prizes, and failing that its own. An empty
 * list would not fall back, as only null and undefined do.
 */
export const poolRows = (world: World, series: Series, pool: Pool) =>
  kindRows(series[pool] ?? series.bound ?? series.prizes, {
    series,
    isBig: world.lottery.isBig,
    edition: world.editions.mark(poolEdition(series, pool)),
    sold: soldIn(world, series),
  })

/** What a box cost and brought so far. */
function boxFigures(world: World, box: Box) {
  const { series, prizes, remain, id, no } = box
  const draws = world.lottery.draws.ofBox(box)
  const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0)
  const cost = sum(draws.flatMap(({ won }) => won.map(({ prize, num }) => costOf(prize) * num)))
  const takings = sum(draws.map(({ paid }) => paid))
  // An endless box has no fixed stock, so its total cost is that of what was drawn. Takings of
  // 10000 against a cost of 7500 give '25.00%'; with no takings the rate is set to '0%' to avoid
  // dividing by zero.
  return {
    id: no,
    box_id: id,
    series_id: series.id,
    totalCostPrice: inYuan(series.endless ? cost : sum(prizes.map((prize) => costOf(prize) * prize.count))),
    salesCostPrice: inYuan(cost),
    salesAmount: inYuan(takings),
    profitLossAmount: inYuan(takings - cost),
    profitLossRateXs: takings ? `${(((takings - cost) / takings) * 100).toFixed(2)}%` : '0%',
    status: remain ? 1 : 3,
  }
}

/**
 * The numbers are paged first, so boxes are fetched and their draws added up only for the page
 * that is shown.
 */
export const boxPage = (world: World, series: Series, page: number) =>
  pageOf(world.lottery.boxes.numbers(series), page).rows.map((id) => boxFigures(world, world.lottery.boxes.boxOf(series.id, id)))

const boxIn = ({ world, number }: Call<{ id: Value }>): Box => world.lottery.boxes.find(number('id')) ?? refuse('该箱不存在')

/**
 * `draws` is copied onto every row so that it comes back with the form, where `load_boxes_data`
 * reads it from the first one.
 */
const boxRows = (world: World, box: Box) =>
  kindRows(box.prizes, {
    series: box.series,
    isBig: world.lottery.isBig,
    edition: world.editions.mark(`box/${box.no}`),
    sold: world.lottery.pools.drawn(box),
    left: box.series.endless ? undefined : box.left,
  }).map((row) => ({ ...row, draws: box.drawn }))

export const boxes = {
  bind_kinds(call: Call<{ id: Value; type: Value; bind_kinds: KindRow[] }>) {
    const { world, records } = call
    const series = world.lottery.boxes.seriesOf(call.number('id'))
    const pool = call.choice('type', pools) ?? refuse('请选择奖池')
    const sent = records('bind_kinds')
    const rows = rowsIn(sent)
    // The edition of the whole pool travels in the first row. `poolNo` is read only after this
    // call, so the answer names the pool just saved.
    world.editions.save(poolEdition(series, pool), sent[0].text('edition'), () => world.lottery.pools.save(series, pool, rows))
    return answer({ msg: '保存成功', bind_kinds_id: series.poolNo ?? '' })
  },

  delete_all_boxes({ world, numbers }: Call<{ type: Value; ids: (number | string)[] }>) {
    const { boxes } = world.lottery
    // Numbers sent twice are taken once, and all boxes are looked up before any is removed: one
    // missing box refuses the whole request and leaves the others in place.
    const gone = [...new Set(numbers('ids'))].map((no) => boxes.find(no) ?? refuse('所选箱子有的已被删除，请重新确认'))
    if (!gone.length) refuse('请选择箱子')
    // Must be noted before the removal, which can turn a series to sold out. Those already sold
    // out are left aside, so the message speaks only of a change made here.
    const onSale = new Set(gone.map(({ series }) => series).filter(({ status }) => status !== soldOut))
    world.lottery.pools.remove(gone)
    const empty = [...onSale].filter(({ status }) => status === soldOut)
    // The status changed without the series' own form being saved, so its edition is moved on
    // here.
    for (const series of empty) world.editions.touch(editionOf(series))
    return answer({ msg: empty.length ? '删除成功，该系列已无箱子，显示为售罄' : '删除成功' })
  },

  /** What lies in a box now. Who saves it must know what was drawn meanwhile. */
  load_boxes_data(call: Call<{ id: Value; edit_box_data?: (KindRow & { draws?: Value })[] }>) {
    const { world, method, records } = call
    const box = boxIn(call)
    if (method !== 'POST') return answer({ edit_box_data: boxRows(world, box) })
    const sent = records('edit_box_data')
    const rows = rowsIn(sent)
    // A missing count becomes NaN, which equals nothing, and so is treated as outdated. The answer
    // brings fresh rows to go on from.
    if (sent[0].number('draws', NaN) !== box.drawn)
      return answer({ code: codes.refused, msg: '该箱刚刚有人抽赏，库存已更新，请重新修改', edit_box_data: boxRows(world, box) })
    world.editions.save(`box/${box.no}`, sent[0].text('edition'), () => world.lottery.pools.restock(box, rows))
    return answer({ msg: '修改成功' })
  },

  search_goods({ world, text }: Call<{ keyword: Value }>) {
    const words = text('keyword')
    const isNamed = finder(words)
    // Digits match the beginning of an id, so '12' finds 12 and 120 but not 312; names go through
    // the finder.
    const found = world.lottery.boxes.goods().filter(({ id, name }) => String(id).startsWith(words) || isNamed(name))
    return { list: found.slice(0, SEARCHED).map(({ id, name }) => ({ name, goods_id: id })) }
  },
} satisfies Handlers
