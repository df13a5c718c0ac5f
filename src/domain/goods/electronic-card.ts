/** What an electronic card is redeemed with; which fields count depends on its kind. */
export interface CardCouponSecret {
  type: number | string
  code: string
  pass: string
  crc?: string
  url: string
  url_pass: string
}

type Field = Exclude<keyof CardCouponSecret, 'type'>

const labels: Record<Field, string> = { code: '卡号', pass: '密码', crc: '验证码', url: '链接', url_pass: '验证码' }

/** The fields of each kind beside the card's number, which some kinds don't have. Unknown kinds have nothing else. */
const kinds: Record<string, { fields: readonly Field[]; withoutNumber?: boolean }> = {
  101: { fields: ['pass'] },
  201: { fields: ['pass'] },
  203: { fields: ['pass', 'crc'] },
  301: { fields: ['url'], withoutNumber: true },
  302: { fields: ['url', 'url_pass'], withoutNumber: true },
  303: { fields: ['url', 'url_pass'] },
  304: { fields: ['url'] },
}

export interface SecretLine {
  label: string
  value: string
}

/** What a card's owner has to know, line by line. */
export function secretLines(card: CardCouponSecret): SecretLine[] {
  const { fields, withoutNumber } = kinds[String(card.type)] ?? { fields: [] }
  const shown: Field[] = card.code && !withoutNumber ? ['code', ...fields] : [...fields]
  return shown.map((field) => ({ label: labels[field], value: card[field] ?? '' }))
}

/** Names what the cards of an order have, after the first of them. */
export const secretHeading = ([first]: readonly CardCouponSecret[]): string =>
  first
    ? secretLines(first)
        .map(({ label }) => label)
        .join('')
    : ''

/** All cards in one text, to be sent or kept. */
export const secretText = (cards: readonly CardCouponSecret[]): string =>
  cards
    .flatMap((card) =>
      secretLines(card).map(({ label, value }, index, { length }) => {
        const goesOn = label === labels.code || index < length - 1
        return `${label}：${value}${goesOn ? '，' : '；'}`
      }),
    )
    .join('')

export const cardOrderStates = { pending: 1, sent: 2, done: 3 } as const

export const cardOrderStateNames: Record<number, string> = { 1: '待生效', 2: '待收货', 3: '已完成' }

/** An order of electronic cards in its list. */
export interface CardCouponOrder {
  id: number
  order_sn: string
  status: number
  image: string
  coupon_name: string
  num: number
}
