import { api } from '@/core/asking/api'
import { prepared, type PreparedRequest } from '@/core/asking/prepared'
import type { SentTo } from '@/domain/answers'
import type { TrackingInfo } from '@/domain/parcels/tracking'
import type { Query } from '@/kit/query'

/** Where a parcel is. */
export interface Tracked {
  express: string
  express_no: string
  /** Nothing while the carrier knows nothing of it. */
  status_text?: string
  steps: { text: string; time: string }[]
}

interface Source {
  ask(query: Query): PreparedRequest
  read(data: any): Tracked
}

/** Somebody to ask whose answer can be read. */
const source = <T>(asked: { ask(query: Query): PreparedRequest<T>; read(data: T): Tracked }): Source => asked

function read({ order, express }: TrackingInfo): Tracked {
  const { status_text, list = [] } = express || {}
  return { ...order, status_text, steps: list.map(({ status: text, time }) => ({ text, time })) }
}

const asked = (data: SentTo<'question.express'>) =>
  prepared({ url: api.question.express, data, shape: { order: { express: '', express_no: '' } } })

/** Whoever gets a parcel proves it: by their name, or by their number. */
const byName = source({
  ask: ({ express_no, express, customer_name }) => asked({ express_no, express, customer_name }),
  read,
})
const byNumber = source({ ask: ({ express_no, express, mobile }) => asked({ express_no, express, mobile }), read })

/** Who is asked about a parcel, by the `type` of the page's address. */
const sources: Record<string, Source> = {
  show: byNumber,
  vexo: byNumber,
  fd: source({
    ask: ({ express, express_id }) =>
      prepared({
        url: api.order.fd_express,
        data: { express, customer_name: '', express_no: express_id },
        shape: { order: { express: '', express_no: '' } },
      }),
    read,
  }),
  jd: source({
    ask: ({ order_sn }) => prepared({ url: api.jd.delivery_list, data: { order_sn }, shape: [] }),
    read([parcel]) {
      const steps = parcel?.trackInfoList ?? []
      return {
        express: '',
        express_no: parcel?.logisticInfoList?.[0]?.deliveryOrderId ?? '',
        steps: steps.map(({ trackContent: text, trackMsgTime: time }) => ({ text, time })),
      }
    },
  }),
}

export const trackingSource = ({ type = '' }: Query): Source => (Object.hasOwn(sources, type) ? sources[type] : byName)

/** The picture beside the parcel is that of its goods, where the opener knows it. */
export const showsGoods = ({ type = '' }: Query): boolean => trackingSource({ type }) !== byNumber
