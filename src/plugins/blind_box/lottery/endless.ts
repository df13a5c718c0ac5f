import { useAction } from '@/composables/asking/action'
import { useDraw, type Draw } from '@/composables/draw'
import { loggedIn } from '@/composables/login-first'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { ask } from '@/core/dialogs'
import { codes } from '@/domain/api-response'
import type { BoxAnswer } from '@/domain/draws/draw'
import type { Query } from '@/kit/query'
import { useThrone } from './throne'

/** A payment that was begun in WeChat. */
export interface WaitingPayment {
  pay_id: number
  appid: string
}

/** How long the page waits for something beside the box. */
const KING_IN_TIME = 500

/** The draw machine of a series that never runs out, with what such series have besides: cards, a king, a lucky number for each day. */
export function useEndlessDraw() {
  const life = useLife()
  const action = useAction()
  const throne = useThrone(() => draw)
  let firstKing: Promise<void> | undefined

  const draw: Draw = useDraw({
    cards: true,
    /** At first the page waits a moment for the king, so that he pushes nothing aside later. */
    async onLoaded(answer) {
      if (Number(answer.openPray)) void getPrayNum(answer)
      if (draw.box.state.answer) void throne.getBigDevilList()
      else await Promise.race([firstKing, new Promise<void>((resolve) => life.after(KING_IN_TIME, resolve))])
    },
  })
  life.own(draw.hear('king', (pushed) => void throne.follow(pushed)))

  /** The number that is shown stays until the new one is known. */
  async function getPrayNum(answer: BoxAnswer): Promise<void> {
    answer.prayNum = draw.box.state.answer?.prayNum ?? -1
    const data = { seriesId: draw.query.series_id, boxId: 1 }
    const found = await life.need({ url: api.blind_box.get_pray_num, data })
    if (found.code !== codes.ok) return
    // The box that it came with may still wait to be shown.
    for (const shown of [draw.box.state.answer, answer]) if (shown) shown.prayNum = Number(found.data.prayNum)
  }

  async function payInWechat({ pay_id, appid }: WaitingPayment): Promise<void> {
    if (!(await life.keep(loggedIn()))) return
    const data = { id: pay_id, pay_type: 'wechat', appid }
    const tellWhy = (msg: string) => ask(msg, { title: '提示' })
    const { orders } = draw.purchase
    // The link that leads here is good for one visit.
    const answer = await action.send(
      { url: api.blind_box.pay_data_wx, method: 'POST', data },
      { refusal: tellWhy, belongsTo: orders.belongsTo() },
    )
    if (answer) await orders.payInWechat(pay_id, answer.data)
  }

  return {
    draw,
    throne,
    open(query: Query, waiting?: WaitingPayment): void {
      draw.open(query)
      if (!draw.query.series_id) return
      firstKing = throne.getBigDevilList()
      if (waiting?.pay_id) void payInWechat(waiting)
    },
  }
}
