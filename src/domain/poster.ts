import { mosaic, type Tile } from './mosaic'
import { codeTiles } from './qr-code'

/** What a poster tells of a goods, a campaign or a coupon. */
export interface PosterInfo {
  name: string
  remark: string
  /** In words, "￥59.00". */
  price?: string
  /** Lower than the price, while a flash sale runs. */
  flash_price?: string
  pic_list: string[]
  /** Who passes it on. */
  nickname: string | undefined
  avatar: string | undefined
  /** Where the code leads; without it there is none. */
  link: string
}

/** The choices of the poster page, as the servers number them. */
export interface PosterForm {
  color: string
  /** One of four layouts. */
  style: number | string
  /** How many pictures. */
  typesetting: number | string
  /** 2 fades the colour. */
  type: number | string
}

export const posterSize = { width: 750, height: 1334 }

export const defaultPosterForm: PosterForm = { color: '#ff4544', style: 1, typesetting: 1, type: 2 }

export interface TextPart {
  kind: 'text'
  text: string
  x: number
  /** Of the line on which the letters stand. */
  y: number
  size: number
  color: string
  bold?: boolean
  struck?: boolean
  align?: 'left' | 'center' | 'right'
}

export type PosterPart =
  /** `fades` lets its colour grow light towards the lower right. */
  | ({ kind: 'box'; fill: string; fades?: boolean; radius?: number } & Tile)
  | ({ kind: 'picture'; source: string; radius?: number } & Tile)
  /** `dark` are the code's dark places. */
  | ({ kind: 'code'; dark: Tile[] } & Tile)
  | TextPart

const INK = '#333333'
const FAINT = '#999999'
const GAP = 8
const FADED = 2
const GREETING = 'vexo购 好物推荐'

const segmenter = new Intl.Segmenter('zh')
/** An emoji may be several that are joined: no line breaks between them. */
const signsOf = (text: string) => Array.from(segmenter.segment(text), ({ segment }) => segment)

/** Roughly: a Chinese sign is as wide as it is high, a letter a little over half of that. */
const widthOf = (sign: string) => (/[\u2e80-\uffff]/.test(sign) ? 1 : 0.56)

/** Cuts a text into lines of a width; what is too long ends in "…". */
export function wrap(text: string, size: number, width: number, lines: number): string[] {
  const room = width / size
  const wrapped: string[] = ['']
  let used = 0
  for (const sign of signsOf(text.replace(/\s+/g, ' ').trim())) {
    if (used + widthOf(sign) > room) {
      if (wrapped.length === lines) {
        wrapped[lines - 1] = `${signsOf(wrapped[lines - 1])
          .slice(0, -1)
          .join('')}…`
        break
      }
      wrapped.push('')
      used = 0
    }
    wrapped[wrapped.length - 1] += sign
    used += widthOf(sign)
  }
  return wrapped.filter(Boolean)
}

interface Place {
  x: number
  y: number
  width: number
  size: number
  color?: string
  lines?: number
  align?: 'left' | 'center' | 'right'
}

const LINE_HEIGHT = 1.4

const words = (text: string | undefined, { width, lines = 1, y, size, color = INK, ...place }: Place): TextPart[] =>
  wrap(text ?? '', size, width, lines).map((line, index) => ({
    kind: 'text',
    text: line,
    y: y + index * Math.round(size * LINE_HEIGHT),
    size,
    color,
    ...place,
  }))

/** The name has room for two lines; one alone stands in the middle of it. */
function title({ name }: PosterInfo, place: Place): TextPart[] {
  const parts = words(name, { lines: 2, ...place })
  const rest = parts.length === 1 ? Math.round((place.size * LINE_HEIGHT) / 2) : 0
  return parts.map((part) => ({ ...part, y: part.y + rest, bold: true }))
}

function pictures(info: PosterInfo, form: PosterForm, place: Tile, radius = 0): PosterPart[] {
  const shown = info.pic_list.slice(0, Math.max(1, Number(form.typesetting) || 1))
  const gap = shown.length > 1 ? GAP : 0
  return mosaic(shown.length)
    .slice(0, shown.length)
    .map((tile, index) => ({
      kind: 'picture',
      source: shown[index],
      radius,
      x: place.x + tile.x * (place.width + gap),
      y: place.y + tile.y * (place.height + gap),
      width: tile.width * (place.width + gap) - gap,
      height: tile.height * (place.height + gap) - gap,
    }))
}

/** The code on a white square: scanners need its margin. */
function code(link: string | undefined, x: number, y: number, size: number, color = FAINT): PosterPart[] {
  if (!link) return []
  const place = { x, y, width: size, height: size }
  return [
    { kind: 'box', ...place, fill: '#ffffff', radius: 12 },
    { kind: 'code', ...place, dark: codeTiles(link, place) },
    ...words('长按或扫描识别', { x: x + size / 2, y: y + size + 36, width: size, size: 22, color, align: 'center' }),
  ]
}

const sharer = ({ avatar, nickname }: PosterInfo, x: number, y: number, color: string, width = 360): PosterPart[] =>
  nickname
    ? [
        { kind: 'picture', source: avatar ?? '', x, y, width: 72, height: 72, radius: 36 },
        ...words(nickname, { x: x + 88, y: y + 32, width: width - 88, size: 26, color }),
        ...words('向你推荐', { x: x + 88, y: y + 64, width: width - 88, size: 22, color }),
      ]
    : words(GREETING, { x, y: y + 48, width, size: 32, color })

const PRICE_SIZE = 52
/** A price is read whole or not at all: a long one stands in smaller letters. */
const priceSize = (text: string, width: number) =>
  Math.min(PRICE_SIZE, Math.floor(width / signsOf(text).reduce((sum, sign) => sum + widthOf(sign), 0)))

const emphasised = (parts: TextPart[]): TextPart[] => parts.map((part) => ({ ...part, bold: true }))

function price({ price: full, flash_price }: PosterInfo, x: number, y: number, color: string, width = 420): PosterPart[] {
  const [main = '', old] = flash_price ? [flash_price, full] : [full, undefined]
  const size = priceSize(main, width)
  const parts = emphasised(words(main, { x, y, width, size, color }))
  const end = x + signsOf(main).reduce((sum, sign) => sum + widthOf(sign) * size, 0) + 20
  const before = words(old, { x: end, y, width: 200, size: 28, color: color === '#ffffff' ? '#ffffffb3' : FAINT })
  return [...parts, ...before.map((part) => ({ ...part, struck: true }))]
}

const page = { x: 0, y: 0, ...posterSize }

const layouts: ((info: PosterInfo, form: PosterForm) => PosterPart[])[] = [
  /** A white card on a coloured ground. */
  (info, form) => [
    { kind: 'box', ...page, fill: form.color, fades: Number(form.type) === FADED },
    ...sharer(info, 48, 56, '#ffffff', 640),
    { kind: 'box', x: 40, y: 168, width: 670, height: 1116, fill: '#ffffff', radius: 32 },
    ...pictures(info, form, { x: 72, y: 200, width: 606, height: 606 }, 20),
    ...title(info, { x: 72, y: 864, width: 606, size: 36 }),
    ...price(info, 72, 1010, form.color, 380),
    ...words(info.remark, { x: 72, y: 1090, width: 360, size: 26, color: FAINT, lines: 3 }),
    ...code(info.link, 448, 976, 230),
  ],
  /** The goods over the whole width, a coloured panel below. */
  (info, form) => [
    { kind: 'box', ...page, fill: form.color, fades: Number(form.type) === FADED },
    ...pictures(info, form, { x: 0, y: 0, width: 750, height: 750 }),
    ...title(info, { x: 40, y: 820, width: 670, size: 36, color: '#ffffff' }),
    ...price(info, 40, 960, '#ffffff'),
    ...sharer(info, 40, 1010, '#ffffff', 420),
    ...words(info.remark, { x: 40, y: 1150, width: 400, size: 26, color: '#ffffff', lines: 3 }),
    ...code(info.link, 480, 1010, 230, '#ffffff'),
  ],
  /** Everything in the middle, like an invitation. */
  (info, form) => [
    { kind: 'box', ...page, fill: '#ffffff' },
    { kind: 'box', x: 0, y: 0, width: 750, height: 520, fill: form.color, fades: Number(form.type) === FADED },
    ...words(info.nickname ? `${info.nickname} 向你推荐` : GREETING, {
      x: 375,
      y: 88,
      width: 660,
      size: 30,
      color: '#ffffff',
      align: 'center',
    }),
    ...pictures(info, form, { x: 105, y: 136, width: 540, height: 540 }, 28),
    ...title(info, { x: 375, y: 744, width: 640, size: 36, align: 'center' }),
    ...emphasised(
      words(info.flash_price ?? info.price, { x: 375, y: 880, width: 640, size: 52, color: form.color, align: 'center' }),
    ),
    ...code(info.link, 245, 936, 260),
    ...words(info.remark, { x: 375, y: 1282, width: 640, size: 24, color: FAINT, align: 'center' }),
  ],
  /** A page of a magazine: words first. */
  (info, form) => [
    { kind: 'box', ...page, fill: '#ffffff' },
    { kind: 'box', x: 0, y: 0, width: 24, height: 1334, fill: form.color, fades: Number(form.type) === FADED },
    ...title(info, { x: 72, y: 108, width: 620, size: 46 }),
    ...words(info.remark, { x: 72, y: 236, width: 620, size: 26, color: FAINT }),
    ...pictures(info, form, { x: 72, y: 276, width: 630, height: 700 }, 8),
    ...price(info, 72, 1076, form.color),
    ...sharer(info, 72, 1120, INK, 380),
    ...code(info.link, 472, 1020, 230),
  ],
]

/** A poster as parts to be painted one over the other, in units of `posterSize`. */
export function posterParts(info: PosterInfo, form: PosterForm): PosterPart[] {
  const layout = layouts[Number(form.style) - 1] ?? layouts[0]
  return layout({ ...info, pic_list: Array.isArray(info.pic_list) ? info.pic_list : [] }, form)
}
