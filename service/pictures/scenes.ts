/*
 * Turns a seed into the larger scenes of the shop: series, carton, banner, notice and card. Each
 * exported function makes its own canvas, asks for the seed's character and layers the scene from
 * the background forwards. Besides the drawing, the character comes with a look, whose colours
 * tint the surroundings so that the scene matches its figure. The banner is the exception and
 * picks its colours with dice. Where a choice is left to dice, their seed carries a prefix for the
 * kind of picture.
 */
import { Dice } from '../world/dice'
import { bannerWords } from '../world/owner/banners'
import { mix, shade, tint } from './colour'
import { character, companion, portrait } from './figure/figure'
import type { Look } from './figure/look'
import { Canvas, HEAVY, circle, ellipse, group, line, path, rays, rect, sparkle, star, text } from './svg'

/** A companion that looks out of the lower half of its capsule. Its middle is at 0,0. */
function capsule(canvas: Canvas, look: Look): string {
  return (
    ellipse(0, 128, 96, 14, '#43205c', 'opacity=".2"') +
    group('translate(0 -26)', companion(canvas, look)) +
    path('M-112 34Q0 62 112 34C112 98 66 130 0 130S-112 98-112 34Z', canvas.vinyl(look.accent)) +
    line('M-112 34Q0 62 112 34', tint(look.accent, 0.6), 9)
  )
}

/** The key visual of a series: its character on a stage, two companions in their capsules. */
export function drawSeries(seed: string): string {
  const canvas = new Canvas()
  const { look, drawing } = character(canvas, seed)
  const sky = look.backdrop
  const deep = tint(look.main, 0.3)
  // The pedestal is its side first and then the ellipse at y 486 as its top, both 300 wide, and
  // the character stands on that ellipse at 492. Both capsules get the same look, so their
  // companions match.
  return canvas.finish(
    600,
    600,
    rect(0, 0, 600, 600, 0, canvas.fade([deep, sky])) +
      path(rays(300, 300, 620), '#fff', 'opacity=".16"') +
      circle(300, 270, 205, canvas.fade([tint(sky, 0.8), tint(sky, 0.3)])) +
      sparkle(92, 110, 28, '#fff') +
      sparkle(506, 84, 22, '#fff') +
      star(536, 190, 15, look.second) +
      star(64, 228, 12, look.second) +
      ellipse(300, 560, 420, 110, tint(sky, 0.6)) +
      path('M150 486V548Q300 600 450 548V486Z', canvas.fade([tint(deep, 0.3), shade(deep, 0.15), tint(deep, 0.2)], 'right')) +
      ellipse(300, 486, 150, 30, tint(sky, 0.8)) +
      group('translate(300 492) scale(1.28)', drawing) +
      group('translate(106 462) scale(.86)', capsule(canvas, look)) +
      group('translate(494 462) scale(.86)', capsule(canvas, look)),
  )
}

/** The closed carton that hides one figure of the series. */
export function drawBox(seed: string): string {
  const canvas = new Canvas()
  const { look, drawing } = character(canvas, seed)
  const { main, second, accent, backdrop } = look
  // The front runs from 62 to 300 across, which puts its middle, and everything centred on it, at
  // 181. The character's origin at 328 lies 10 below the top of the label band, so the band must
  // come later to cover that part. The question mark is skewed and narrowed to lie on the side
  // face, whose middle is x 321.
  return canvas.finish(
    400,
    400,
    rect(0, 0, 400, 400, 0, canvas.fade([tint(backdrop, 0.6), backdrop])) +
      ellipse(206, 374, 168, 15, canvas.glow(['#43205c90', '#43205c00'])) +
      path('M62 62L104 30H342L300 62Z', canvas.fade([tint(main, 0.55), tint(main, 0.3)])) +
      path('M300 62L342 30V334L300 372Z', canvas.fade([shade(main, 0.18), shade(main, 0.4)])) +
      rect(62, 62, 238, 310, 0, canvas.fade([tint(main, 0.15), main])) +
      path('M78 128Q78 78 128 78H234Q284 78 284 128V318H78Z', canvas.fade([tint(backdrop, 0.7), backdrop])) +
      path(rays(181, 210, 100), '#fff', 'opacity=".4"') +
      group('translate(181 328) scale(.78)', drawing) +
      rect(62, 318, 238, 54, 0, accent) +
      text(181, 355, 29, '#fff', 'VEXO 盲盒', `${HEAVY} letter-spacing="2"`) +
      group('translate(321 214) skewY(-42) scale(.62 1)', text(0, 20, 62, second, '?', HEAVY)) +
      path('M62 62H300V66H62ZM62 62H65V372H62Z', '#fff', 'opacity=".45"'),
  )
}

const SLOGANS = [
  ['新品首发', '抢先带走心动款'],
  ['欧气满满', '下一个隐藏款就是你'],
  ['开盒有惊喜', '每一盒都值得期待'],
  ['好运加倍', '今日抽赏福利多'],
  ['一发入魂', '人气大赏等你来'],
  ['收藏心动', '把可爱带回家'],
  ['周末狂欢', '限时优惠不停歇'],
  ['集齐它们', '全套端盒更划算'],
] as const

const BANNERS = [
  ['#ff5f6d', '#ffb65c'],
  ['#7a5cff', '#e58bff'],
  ['#1fa2ff', '#7be3f5'],
  ['#ff7eb3', '#ffb199'],
  ['#12b886', '#a3e26b'],
  ['#ff8a00', '#ffd34e'],
  ['#4a4fd8', '#59c1ff'],
  ['#e0356b', '#ff9472'],
] as const

/** At the head of a page: these lead nowhere. */
const HEADS = ['redeem', 'forecast-16']

export function drawBanner(seed: string): string {
  const canvas = new Canvas()
  const dice = new Dice(`banner ${seed}`)
  const [from, to] = dice.pick(BANNERS)
  // Words kept for this seed win over the dice. The colours are picked before this line, so they
  // do not depend on whether such words exist.
  const [slogan, promise] = bannerWords.get(seed) ?? dice.pick(SLOGANS)
  // A slogan of five characters is set at 60 and one of four at 70, so they come out about as
  // wide: 300 against 280. The button takes its label colour from the start of the background and
  // is left out for the seeds in HEADS.
  return canvas.finish(
    702,
    300,
    rect(0, 0, 702, 300, 0, canvas.fade([from, to], 'slant')) +
      path(rays(520, 170, 620), '#fff', 'opacity=".12"') +
      circle(520, 168, 132, '#fff', 'opacity=".28"') +
      path('M0 262Q170 214 360 258T702 244V300H0Z', '#fff', 'opacity=".22"') +
      group('translate(618 212) scale(.72)', portrait(canvas, `${seed} guest`).drawing) +
      group('translate(478 292) scale(.84)', character(canvas, seed).drawing) +
      sparkle(366, 60, 17, '#fff') +
      sparkle(656, 48, 13, '#fff') +
      text(
        40,
        128,
        slogan.length > 4 ? 60 : 70,
        '#fff',
        slogan,
        `font-weight="900" stroke="${shade(from, 0.3)}" stroke-width="8" stroke-linejoin="round" paint-order="stroke"`,
      ) +
      text(42, 174, 26, '#fff', promise, 'font-weight="500"') +
      (HEADS.includes(seed)
        ? ''
        : rect(42, 202, 126, 46, 23, '#fff') + text(105, 233, 23, from, '去看看', 'text-anchor="middle" font-weight="700"')),
  )
}

/** Over a notice: whoever it is about, and two friends who have heard of it. */
export function drawNotice(seed: string): string {
  const canvas = new Canvas()
  const { look, drawing } = character(canvas, seed)
  const ground = tint(look.main, 0.35)
  // The two friends are seeded by species and not by the notice, so notices about the same species
  // ask for the same pair. The main character follows them and may overlap both.
  return canvas.finish(
    702,
    300,
    rect(0, 0, 702, 300, 0, canvas.fade([ground, tint(look.backdrop, 0.3)])) +
      path(rays(351, 190, 460), '#fff', 'opacity=".2"') +
      circle(351, 176, 138, '#fff', 'opacity=".45"') +
      path('M0 262Q170 226 351 258T702 244V300H0Z', '#fff', 'opacity=".6"') +
      group('translate(150 232) scale(.56)', portrait(canvas, `${look.species} 1`).drawing) +
      group('translate(552 232) scale(.56)', portrait(canvas, `${look.species} 2`).drawing) +
      group('translate(351 290) scale(.88)', drawing) +
      sparkle(236, 70, 16, '#fff') +
      sparkle(470, 56, 20, '#fff') +
      star(64, 92, 13, look.accent) +
      star(640, 110, 15, look.accent),
  )
}

const FOILS = [
  { name: 'A', stars: 5, foil: ['#fff3b8', '#f5b942', '#ff9ecb', '#a7b8ff', '#f7d774'] },
  { name: 'B', stars: 4, foil: ['#f1d9ff', '#a06bf5', '#7ec8f5', '#f0a6ff', '#7a4fe0'] },
  { name: 'C', stars: 3, foil: ['#e8f6ff', '#6bb4f5', '#b6f0e0', '#8fb7ff', '#4a86e0'] },
  { name: 'SP', stars: 6, foil: ['#ffe27a', '#ff7eb3', '#8d7bff', '#5fe0d0', '#ffcf5c'] },
] as const

/** A seed may name the tier that the card shows: "SP-17". */
export function drawCard(seed: string): string {
  const canvas = new Canvas()
  // The hyphen belongs to the test: "SP-17" names a tier, while "SP17" does not and leaves the
  // tier to the dice.
  const named = FOILS.find(({ name }) => seed.startsWith(`${name}-`))
  const { name, stars, foil } = named ?? new Dice(`card ${seed}`).pick(FOILS)
  // The tier is cut off before the character is made, so "A-17", "SP-17" and a plain "17" all ask
  // for the character of "17" and differ in their foil.
  const { look, drawing } = character(canvas, named ? seed.slice(name.length + 1) : seed)
  // Centres the stars on x 150 at steps of 26, for odd and even counts alike: three stand at 124,
  // 150 and 176, four at 111, 137, 163 and 189. Six reach from 85 to 215, still inside the plate.
  const row = Array.from({ length: stars }, (_, i): [number, number] => [150 + (i - (stars - 1) / 2) * 26, 386])
  const window = 'M20 40Q20 20 40 20H260Q280 20 280 40V330Q280 350 260 350H40Q20 350 20 330Z'
  // The window path serves three times: as the ground, as the bound for the scene and as a white
  // outline, which comes after the scene to lie over its edge. The foil is copied before it is
  // reversed, since reverse works in place and would otherwise turn the shared table round for
  // later cards.
  return canvas.finish(
    300,
    420,
    rect(0, 0, 300, 420, 20, canvas.fade([...foil], 'slant')) +
      path(window, canvas.fade([mix(look.backdrop, look.main, 0.6), tint(look.backdrop, 0.4)])) +
      canvas.within(
        window,
        path(rays(150, 190, 300), '#fff', 'opacity=".3"') +
          ellipse(150, 346, 150, 34, '#fff', 'opacity=".55"') +
          group('translate(150 338) scale(.9)', drawing) +
          path('M-20 250L190 0H240L-20 320ZM120 360L300 140V180L150 360Z', '#fff', 'opacity=".2"'),
      ) +
      path(window, 'none', 'stroke="#fff" stroke-width="4"') +
      path(
        'M14 14H96L80 48H14Z',
        canvas.fade([...foil].reverse(), 'slant'),
        'stroke="#fff" stroke-width="3" stroke-linejoin="round"',
      ) +
      text(
        48,
        40,
        24,
        '#fff',
        name,
        `text-anchor="middle" font-weight="900" font-style="italic" stroke="${shade(foil[1], 0.5)}" stroke-width="4" paint-order="stroke"`,
      ) +
      rect(40, 366, 220, 40, 20, '#ffffff', 'opacity=".5"') +
      canvas.repeated(star(0, 0, 10, shade(foil[1], 0.12)), row) +
      sparkle(256, 52, 16, '#fff') +
      sparkle(44, 318, 12, '#fff'),
  )
}
