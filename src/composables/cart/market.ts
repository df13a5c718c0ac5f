import { reactive } from 'vue'
import { tell, useAction } from '@/composables/asking/action'
import { usePagedList, type PagedList } from '@/composables/asking/paged-list'
import { useTicks, type CartItem, type Ticks } from '@/composables/cart/ticks'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { obtain, request, type NoAnswer } from '@/core/asking/request'
import { ask, inform } from '@/core/dialogs'
import { codes } from '@/domain/api-response'
import { is } from '@/domain/flags'
import { cartChanges } from '@/domain/goods/market'
import { ORDERED_ALONE, type MarketCartLine } from '@/domain/goods/market-goods'
import { phone } from '@/kit'
import { layers } from '@/kit/feedback'

const read = ({ id, images, title, rule, price, goods_num, min_number, trouble }: MarketCartLine): CartItem => ({
  id: String(id),
  picture: images,
  name: title,
  style: rule,
  price,
  count: Number(goods_num) || 0,
  least: Math.max(1, Number(min_number) || 1),
  trouble,
})

export interface MarketCart {
  list: PagedList<MarketCartLine, void>
  ticks: Ticks<MarketCartLine>
  read: typeof read
  /** From the first page on, with nothing ticked. */
  load(): Promise<void>
  more(): Promise<void>
  addNum(line: MarketCartLine): Promise<void>
  decreaseNum(line: MarketCartLine): Promise<void>
  inputNum(line: MarketCartLine, text: string): Promise<void>
  /** What is ticked, once it can be ordered together and counts that were changed a moment ago are known. */
  toOrder(): Promise<MarketCartLine[]>
  /** Gives false when the servers refused, which has been told. */
  remove(lines: MarketCartLine[]): Promise<boolean>
  removeAll(): Promise<boolean>
}

/** In ms: who gets their answers at once shall see nothing flash. */
const SOON = 500

/** The cart that the market and the mall share. Each change is asked of the servers, who know what else was changed. */
export function useMarketCart({ pageSize = 10 } = {}): MarketCart {
  const life = useLife()
  const removing = useAction()
  const market = api.vexo_shopping_market
  const list = usePagedList<MarketCartLine>(
    async (page) => {
      const data = { page, limit: String(pageSize) }
      const answer = await life.keep(obtain({ url: market.list, data, shape: { data: [{ id: '' }] } }))
      return { rows: answer.data.data as MarketCartLine[], last: page >= Number(answer.data.last_page) }
    },
    { loading: { title: '加载中', mask: true } },
  )
  const ticks = useTicks(
    () => list.rows,
    read,
    () => list.finished,
  )
  /** Changes to one line follow each other. */
  const queues = new Map<string, Promise<void>>()

  async function send(line: MarketCartLine, type: number, num: number, objection: string) {
    const answer = await life.keep(
      request({ url: market.change, method: 'POST', data: { id: line.id, type, num } }).catch((failure: NoAnswer) => failure),
    )
    // Why it isn't what they typed stays in sight.
    tell(answer.code === codes.ok ? objection || answer.msg : answer.msg)
    // The line may have been changed or taken out from another phone.
    if (answer.code !== codes.ok) return void list.refresh()
    // The list may have come anew meanwhile.
    const shown = list.rows.find(({ id }) => id === line.id) ?? line
    const counts: Record<number, number> = { [cartChanges.more]: read(line).count + 1, [cartChanges.fewer]: read(line).count - 1 }
    shown.goods_num = answer.data?.goods_num ?? counts[type] ?? num
    shown.trouble = answer.data?.trouble
    // What is on its way doesn't know of it yet.
    if (list.loading) void list.refresh()
  }
  function change(line: MarketCartLine, type: number, num = 1, objection = ''): Promise<void> {
    const { id } = read(line)
    let lower = life.after(SOON, () => {
      // Whoever goes on to the checkout waits under its mask.
      if (!layers.loading) lower = life.own(phone.feedback.showLoading({ title: '加载中' }))
    })
    const next = (queues.get(id) ?? Promise.resolve()).then(() => send(line, type, num, objection)).finally(() => lower())
    queues.set(id, next)
    return next
  }

  const cart: MarketCart = reactive({
    list,
    ticks,
    read,
    async load() {
      ticks.clear()
      await list.reload()
    },
    async more() {
      const known = list.rows.length
      await list.more()
      if (list.rows.length > known) ticks.unmark()
    },
    addNum: (line: MarketCartLine) => change(line, cartChanges.more),
    decreaseNum: (line: MarketCartLine) => change(line, cartChanges.fewer),
    inputNum(line: MarketCartLine, text: string) {
      const typed = Number(text)
      const { least = 1 } = read(line)
      const isCount = Number.isInteger(typed) && typed >= least
      return change(line, cartChanges.set, isCount ? typed : least, isCount ? '' : `该商品不得小于${least}件`)
    },
    async toOrder() {
      const lower = life.own(phone.feedback.showLoading({ title: '加载中', mask: true }))
      await Promise.all(queues.values()).finally(lower)
      const { ticked } = ticks
      const alone = ticked.filter(({ has_deposit }) => is(has_deposit))
      if (!alone.length || ticked.length === 1) return ticked
      const objection = `${alone.map(({ title }) => title).join('、')}：${ORDERED_ALONE}`
      if (alone.length === ticked.length) return inform(objection).then(() => [])
      const { confirm } = await ask(objection, { confirmText: '先结算其他' })
      if (confirm) ticks.set(alone, false)
      return confirm ? ticks.ticked : []
    },
    async remove(lines: MarketCartLine[]) {
      const data = { ids: lines.map(({ id }) => id).join() }
      return Boolean(await removing.send({ url: market.rmOne, method: 'POST', data }))
    },
    async removeAll() {
      const answer = await removing.send({ url: market.rmAll, method: 'POST' }, { mask: '清空购物车中' })
      if (answer) tell(answer.msg)
      return Boolean(answer)
    },
  })
  return cart
}
