import type { DeskRecord, Field, Option } from '@/composables/desk/fields'

interface Named {
  name: string
}

/** Who can bring goods: carriers, the shop's own couriers, and a rider's service. */
export interface Senders {
  express: Named[]
  delivery: Named[]
  service: Named[]
}

/** How goods go: those of the city by a rider's service or the shop's own courier, all others by a carrier or in other ways. */
export const ways = { words: 0, carrier: 1, service: 1, ownCourier: 2 }

const optionsOf = (entries: Named[]): Option[] => entries.map(({ name }) => ({ value: name, label: name }))
const by =
  (way: number) =>
  ({ is_express }: DeskRecord) =>
    is_express === way

export const cityFields = ({ delivery, service }: Senders): Field[] => [
  {
    kind: 'choice',
    key: 'is_express',
    title: '选择配送方式',
    options: [
      { value: ways.ownCourier, label: '商家自己配送' },
      { value: ways.service, label: '第三方配送' },
    ],
  },
  { kind: 'wheel', key: 'city.delivery', title: '配送员', options: optionsOf(delivery), when: by(ways.ownCourier) },
  { kind: 'wheel', key: 'city.cityService', title: '选择配送', options: optionsOf(service), when: by(ways.service) },
]

export const parcelFields = ({ express }: Senders): Field[] => [
  {
    kind: 'choice',
    key: 'is_express',
    title: '选择发货方式',
    options: [
      { value: ways.carrier, label: '快递配送' },
      { value: ways.words, label: '无需物流' },
    ],
  },
  { kind: 'wheel', key: 'express', title: '快递公司', options: optionsOf(express), when: by(ways.carrier) },
  { kind: 'own', key: 'express_no', title: '快递单号', when: by(ways.carrier) },
  { kind: 'number', key: 'code', title: '收件人邮编', placeholder: '选填', most: 6, when: by(ways.carrier) },
  { kind: 'text', key: 'words', title: '商家留言', placeholder: '选填', most: 200, when: by(ways.carrier) },
  {
    kind: 'text',
    key: 'express_content',
    title: '物流内容',
    placeholder: '请输入物流内容',
    most: 200,
    when: by(ways.words),
  },
]
