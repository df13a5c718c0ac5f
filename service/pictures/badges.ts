/*
 * Draws the labels of the shop as SVG text: prize ribbons, corner badges, stamps, medals, members'
 * gems and cards, and tabs. Each drawing function makes a fresh canvas, asks it for paints and
 * hands the joined shapes to finish with a width and height; later shapes cover earlier ones. A
 * metal gives a ribbon, medal or gem its colours, and widthOf estimates how long a label runs, so
 * that the font or the picture can be fitted to it.
 */
import { shade } from './colour'
import { Canvas, HEAVY, circle, escapeText, group, path, rect, sparkle, text } from './svg'

/**
 * Colours for one look; sheen needs at least two entries, since drawTier takes the second for the
 * ribbon's tails.
 */
interface Metal {
  /** From the light upper edge to the dark lower one. */
  sheen: string[]
  edge: string
  ink: string
}

const GOLD: Metal = { sheen: ['#fff6c9', '#fbd45f', '#f0a62c', '#ffe08a'], edge: '#b86a12', ink: '#7a3a05' }
const PURPLE: Metal = { sheen: ['#f3d4ff', '#c256ff', '#7d2be0', '#d98bff'], edge: '#4f1596', ink: '#ffffff' }
const RED: Metal = { sheen: ['#ffd0b8', '#ff6a4d', '#e0263c', '#ff9a6e'], edge: '#8f1230', ink: '#ffffff' }
const BLUE: Metal = { sheen: ['#d4efff', '#4fa9ff', '#2468dd', '#8accff'], edge: '#163f99', ink: '#ffffff' }
const GREEN: Metal = { sheen: ['#dcffe6', '#4ccf8d', '#1b9a68', '#93ecbb'], edge: '#0d6142', ink: '#ffffff' }
const PINK: Metal = { sheen: ['#ffe3f0', '#ff86b7', '#ea4a8b', '#ffb8d6'], edge: '#a3235c', ink: '#ffffff' }
const SILVER: Metal = { sheen: ['#ffffff', '#cfd6e4', '#97a2ba', '#e6ebf5'], edge: '#5f6a84', ink: '#39435c' }
const RAINBOW: Metal = { sheen: ['#ffe27a', '#ff8a5c', '#f0479a', '#8d5bff'], edge: '#6a1f8f', ink: '#ffffff' }

/** Prize tiers by their name in small letters: the metal, and the words on the ribbon. */
const TIERS = new Map<string, [Metal, string]>([
  ['sp', [GOLD, 'SP赏']],
  ['ssr', [GOLD, 'SSR']],
  ['ur', [RAINBOW, 'UR']],
  ['a', [PURPLE, 'A赏']],
  ['b', [BLUE, 'B赏']],
  ['c', [GREEN, 'C赏']],
  ['d', [PINK, 'D赏']],
  ['first', [RED, 'First赏']],
  ['last', [GOLD, 'Last赏']],
  ['lastlast', [RAINBOW, 'LastLast']],
  ['flast', [PURPLE, 'Flast赏']],
  ['llast', [RED, 'LLast赏']],
  ['max', [RAINBOW, 'Max赏']],
  ['happy', [PINK, 'Happy赏']],
  ['safety', [GREEN, '必中赏']],
])

/** Roughly how wide a text is, in units of its font size. */
function widthOf(label: string): number {
  // Counted by code point, so a sign outside the basic plane is one and not two. "A赏" gives 0.62 +
  // 1 = 1.62, "SSR" 1.86.
  return Array.from(label).reduce((sum, sign) => sum + (sign.codePointAt(0)! > 0x2e80 ? 1 : 0.62), 0)
}

/** The ribbon of a tier with its name, or blank for a name that is written on it. */
export function drawTier(name: string, options?: URLSearchParams): string {
  const canvas = new Canvas()
  const short = Array.from(name).slice(0, 8).join('')
  // The ending is optional in a name: "A赏" and "a" both lead to the key "a".
  const tier = name.replace(/赏$/, '')
  // A single letter outside the table, such as "e", becomes a silver "E赏"; any other unknown name
  // is written in silver as it came, cut to eight signs.
  const [metal, label] = TIERS.get(tier.toLowerCase()) ?? [SILVER, /^[a-z]$/i.test(tier) ? `${tier.toUpperCase()}赏` : short]
  // Fits the label into 98 units: "SSR" could take 52 and is held at 31, "First赏" gets 98 / 4.1,
  // so 23. The lower bound of 1 keeps an empty label from dividing by zero.
  const size = Math.min(31, Math.floor(98 / Math.max(1, widthOf(label))))
  const sheen = canvas.fade(metal.sheen)
  const tail = path('M4 20H34V56H4L14 38Z', canvas.fade([shade(metal.sheen[1]!, 0.2), metal.edge]))
  const words = `text-anchor="middle" font-weight="900" font-style="italic"`
  const y = 32 + Math.round(size * 0.36)
  // One tail serves both sides: the group maps x to 160 - x and so mirrors it. The tails come
  // first, so that the ribbon covers their inner ends.
  return canvas.finish(
    160,
    64,
    tail +
      group('translate(160 0) scale(-1 1)', tail) +
      path('M24 8H136L144 30L136 52H24L16 30Z', sheen, `stroke="${metal.edge}" stroke-width="2.5" stroke-linejoin="round"`) +
      path('M27 12H133L139 28Q80 34 21 28Z', '#fff', 'opacity=".32"') +
      text(
        79,
        y - 1,
        size,
        metal.ink,
        options?.has('blank') ? '' : escapeText(label),
        `${words}${metal.ink === '#ffffff' ? ` stroke="${metal.edge}" stroke-width="3" paint-order="stroke" stroke-linejoin="round"` : ''}`,
      ) +
      sparkle(132, 11, 9, '#fff') +
      sparkle(27, 47, 6, '#fff'),
  )
}

const CORNERS = [
  ['#ff7a45', '#ff3d55'],
  ['#a06bff', '#7040e8'],
  ['#ffb52e', '#ff7a1c'],
  ['#3fb6f2', '#2f7fe6'],
  ['#3ccf9a', '#16a57c'],
]

/** A label for the corner of a picture, at most six characters long. */
export function drawBadge(words: string): string {
  const canvas = new Canvas()
  const label = Array.from(words).slice(0, 6).join('')
  // About 22 units a sign plus 28 for the margins: "NEW" takes 41 + 28 = 69, and a very short
  // label still gets 56.
  const width = Math.max(56, Math.ceil(widthOf(label) * 22) + 28)
  // The sum of the code points picks the pair, so the same words get the same colours each time:
  // "NEW" is 78 + 69 + 87 = 234, and 234 % 5 = 4. An empty label gets pair 0.
  const colours = CORNERS[Array.from(label).reduce((sum, sign) => sum + sign.codePointAt(0)!, 0) % CORNERS.length]!
  return canvas.finish(
    width,
    40,
    path(`M0 12Q0 0 12 0H${width - 20}Q${width} 0 ${width} 20T${width - 20} 40H0Z`, canvas.fade(colours, 'right')) +
      path(`M4 12Q4 4 12 4H${width - 20}Q${width - 8} 4 ${width - 5} 14Z`, '#fff', 'opacity=".2"') +
      text(width / 2 - 2, 28, 22, '#fff', escapeText(label), 'text-anchor="middle" font-weight="700"'),
  )
}

/** A round rubber stamp, such as "已售罄", to lie over a picture. */
export function drawStamp(words: string): string {
  const label = Array.from(words).slice(0, 5).join('')
  // Three wide signs reach the full 44, five come down to 26.
  const size = Math.min(44, Math.floor(132 / Math.max(1, widthOf(label))))
  const ring = (radius: number, width: number) => circle(100, 100, radius, 'none', `stroke="#fff" stroke-width="${width}"`)
  return new Canvas().finish(
    200,
    200,
    circle(100, 100, 92, '#00000066') +
      ring(88, 5) +
      ring(76, 2) +
      group(
        'rotate(-14 100 100)',
        text(100, 100 + Math.round(size * 0.36), size, '#fff', escapeText(label), 'text-anchor="middle" font-weight="800"'),
      ),
  )
}

const MEDALS = [GOLD, SILVER, { sheen: ['#ffe2c4', '#eaa26a', '#b96a34', '#ffc796'], edge: '#7d3f18', ink: '#5e2c0e' }]

/** For the first three places of a ranking. */
export function drawMedal(place: string): string {
  const canvas = new Canvas()
  // A place outside 1 to 3, or one that is no number, finds no entry and falls back to silver.
  const { sheen, edge, ink } = MEDALS[Number(place) - 1] ?? SILVER
  const ribbon = path('M30 4H50L60 44H44ZM90 4H70L60 44H76Z', canvas.fade(['#ff6a5c', '#d8324a']))
  return canvas.finish(
    120,
    120,
    ribbon +
      circle(60, 74, 40, canvas.fade(sheen, 'slant'), `stroke="${edge}" stroke-width="3"`) +
      circle(60, 74, 31, 'none', `stroke="${edge}" stroke-width="2" opacity=".5"`) +
      text(60, 90, 44, ink, escapeText(place.slice(0, 2)), HEAVY) +
      sparkle(86, 48, 9, '#fff'),
  )
}

/** Members' gems, from the highest level down. */
const GEMS: [level: number, metal: Metal][] = [
  [29, RAINBOW],
  [21, BLUE],
  [16, PURPLE],
  [10, RED],
  [6, GOLD],
  [0, SILVER],
]

const metalOf = (name: string): Metal => {
  // Takes the first run of digits: "V9" is 9, and a name without digits counts as 0.
  const level = Number(/\d+/.exec(name)?.[0] ?? 0)
  // The rows must stay in descending order, as the first one reached wins: 9 stops at the row of
  // 6, gold. The row of 0 ensures that there is a match.
  return GEMS.find(([from]) => level >= from)![1]
}

/** On a field of 48 × 48. */
const gem = (canvas: Canvas, { sheen, edge }: Metal) =>
  path('M14 8H34L44 20L24 42L4 20Z', canvas.fade(sheen, 'slant'), `stroke="${edge}" stroke-width="2.5" stroke-linejoin="round"`) +
  path('M14 8L24 20L34 8M4 20H44M24 20V42', 'none', 'stroke="#fff" stroke-width="1.6" opacity=".7"') +
  sparkle(36, 10, 7, '#fff')

/** The sign of a member's level, such as "V9", without words. */
export function drawLevel(name: string): string {
  const canvas = new Canvas()
  return canvas.finish(48, 48, gem(canvas, metalOf(name)))
}

/** The card that a member of the level carries. */
export function drawLevelCard(name: string): string {
  const canvas = new Canvas()
  const metal = metalOf(name)
  const ink = '#2b2140'
  return canvas.finish(
    690,
    260,
    rect(0, 0, 690, 260, 24, canvas.fade([shade(metal.edge, 0.55), shade(metal.edge, 0.2), metal.edge], 'slant')) +
      path('M0 190Q180 120 380 190T690 160V236Q690 260 666 260H24Q0 260 0 236Z', ink, 'opacity=".28"') +
      circle(560, 130, 112, '#fff', 'opacity=".08"') +
      group('translate(464 30) scale(4.1)', gem(canvas, metal)) +
      text(44, 118, 84, '#fff', escapeText(name.slice(0, 4)), 'font-weight="900" font-style="italic"') +
      text(46, 172, 28, '#ffe9a8', 'vexo购 会员', 'letter-spacing="4"') +
      sparkle(410, 60, 12, '#ffe9a8') +
      rect(8, 8, 674, 244, 18, 'none', 'stroke="#ffe9a8" stroke-width="2" opacity=".5"'),
  )
}

/** What stands under a member's card. */
export function drawLevelFoot(name: string): string {
  const canvas = new Canvas()
  const gold = '#b98a2f'
  // The same gold with an alpha of 00, so the rule fades in from nothing.
  const rule = canvas.fade(['#b98a2f00', gold], 'right')
  // The second rule is turned half round about its own middle, 470 + 65 = 535, so the two fade in
  // opposite directions.
  return canvas.finish(
    690,
    64,
    rect(90, 31, 130, 2, 1, rule) +
      group('rotate(180 535 32)', rect(470, 31, 130, 2, 1, rule)) +
      sparkle(232, 32, 10, gold) +
      sparkle(458, 32, 10, gold) +
      text(345, 42, 28, gold, `${escapeText(name.slice(0, 4))}专享权益`, 'text-anchor="middle" letter-spacing="2"'),
  )
}

/** Lies behind a tab of a member's tasks: "chosen", or one of the others. */
export function drawLevelTab(name: string): string {
  const canvas = new Canvas()
  const isChosen = name === 'chosen'
  const ground = canvas.fade(isChosen ? ['#fff6dc', '#ffdf9c'] : ['#ffffff', '#f3f3f6'])
  // The pill ends at 71; the rest of the 80 is room for the chosen tab's little pointer.
  return canvas.finish(
    224,
    80,
    rect(1, 1, 222, 70, 35, ground, `stroke="${isChosen ? '#f0c566' : '#e6e6ea'}" stroke-width="2"`) +
      (isChosen ? path('M100 70H124L112 80Z', '#f0c566') + sparkle(30, 22, 8, '#fff') + sparkle(198, 48, 10, '#fff') : ''),
  )
}

/** The label of a tab; "一番赏-active" is the chosen one. */
export function drawTab(words: string): string {
  const canvas = new Canvas()
  const active = words.endsWith('-active')
  // Seven is the length of "-active".
  const label = Array.from(active ? words.slice(0, -7) : words)
    .slice(0, 6)
    .join('')
  // Reckoned with 34 a sign in both states, though the words are written at 36 or 30, so a tab
  // keeps its width when it is chosen: "一番赏" gives 102 + 40 = 142.
  const width = Math.max(120, Math.ceil(widthOf(label) * 34) + 40)
  const write = (colour: string, more: string) =>
    text(width / 2, 46, active ? 36 : 30, colour, escapeText(label), `text-anchor="middle" ${more}`)
  return canvas.finish(
    width,
    72,
    active
      ? path(
          `M${width * 0.2} 58Q${width / 2} 70 ${width * 0.8} 56L${width * 0.78} 62Q${width / 2} 74 ${width * 0.22} 64Z`,
          '#f39800',
        ) + write('#ff4544', 'font-weight="900" font-style="italic"')
      : write('#666666', 'font-weight="500"'),
  )
}
