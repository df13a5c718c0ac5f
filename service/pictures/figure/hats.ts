/*
 * Holds the hats as functions that turn a canvas and a look into SVG markup, placed on a head
 * whose middle is 0,0. Most of the numbers are negative in y, since the crown lies above the
 * middle. The head builders pick from the two lists when a look names no hat, while MARKS is an
 * object whose entries are reached by name. Each hat paints from back to front, so bands, brims
 * and bobbles follow the parts whose edges they cover. SMALL_HATS is also read by position
 * elsewhere, and its three blank entries at the end make some picks come out bare.
 */
import { shade, tint } from '../colour'
import { type Canvas, circle, ellipse, group, heart, line, path, rect, star } from '../svg'
import type { Look } from './look'

/** Drawn over the hair, in the coordinates of the head. */
export type Hat = (canvas: Canvas, look: Look) => string

/**
 * Five petals of radius 10 stand 11 to 12 away from the middle, close enough to overlap. The heart
 * comes last and covers the place where they meet. It is drawn around 0,0, so the caller has to
 * move it into place.
 */
const flower = (canvas: Canvas, colour: string, heartColour: string) =>
  canvas.repeated(circle(0, 0, 10, colour), [
    [0, -11],
    [11, -3],
    [7, 10],
    [-7, 10],
    [-11, -3],
  ]) + circle(0, 0, 7, heartColour)

/** Small enough to sit between a pair of ears. */
export const SMALL_HATS: Hat[] = [
  (canvas) =>
    path(
      'M-32-74L-38-112L-18-96L0-122L18-96L38-112L32-74Q0-66-32-74Z',
      canvas.fade(['#ffe78a', '#f2a93b']),
      'stroke="#f7c04f" stroke-width="5" stroke-linejoin="round"',
    ) + circle(0, -88, 6, '#ff5d7d'),
  (canvas, { accent }) =>
    group(
      'translate(52 -58) rotate(22)',
      path('M0 0C-18-26-40-22-38 0S-18 26 0 0C18-26 40-22 38 0S18 26 0 0Z', canvas.vinyl(accent)) +
        circle(0, 0, 9, tint(accent, 0.3)),
    ),
  (canvas, { second, main }) =>
    group('translate(-54 -54) rotate(-14) scale(1.25)', flower(canvas, second === '#ffffff' ? main : second, '#ffc93c')),
  (canvas, { accent, second }) =>
    path('M-30-72L4-134L34-70Q2-60-30-72Z', canvas.vinyl(accent)) +
    line('M-18-88Q4-80 24-86M-6-108Q6-102 14-108', second, 6) +
    circle(4, -134, 11, canvas.vinyl(second)),
  () =>
    ellipse(0, -72, 46, 17, '#fff') +
    ellipse(24, -66, 26, 13, '#fff') +
    ellipse(-2, -78, 19, 12, '#ffb52e') +
    ellipse(-8, -82, 6, 3, '#fff', 'opacity=".7"'),
  (canvas, { main }) =>
    rect(-44, -80, 88, 12, 6, canvas.vinyl(shade(main, 0.4))) +
    path('M-26-76L-30-124Q0-132 30-124L26-76Z', canvas.vinyl(shade(main, 0.4))) +
    path('M-27-90H27L26-78H-26Z', '#ff5d7d'),
  () =>
    ellipse(0, -112, 40, 11, 'none', 'stroke="#ffd95c" stroke-width="8"') +
    ellipse(0, -114, 40, 11, 'none', 'stroke="#fff4c2" stroke-width="2.5"'),
  (canvas) =>
    line('M0-80Q4-104 26-112', '#6a9a4a', 5) +
    circle(-2, -82, 17, canvas.vinyl('#f0384f')) +
    circle(-8, -88, 4, '#fff', 'opacity=".8"'),
  () => star(-50, -52, 17, '#ffd045') + star(-26, -68, 9, '#ff8ab0'),
  () => '',
  () => '',
  () => '',
]

/**
 * The band ends at 100,0 on either side, and a cup spans x 86 to 114 and y -22 to 30. The cups
 * come after the band and hide its ends. This has a name of its own, besides its place in
 * LARGE_HATS, so that it can be used directly.
 */
export const HEADPHONES: Hat = (canvas, { accent, second }) =>
  line('M-100 0C-112-122 112-122 100 0', second, 15) + canvas.mirrored(rect(86, -22, 28, 52, 14, canvas.vinyl(accent)))

/**
 * Worn pushed up on the forehead: a lens reaches down to -55 + 23 = -32, clear of eyes centred on
 * y 14. The lenses are repeated, not mirrored, so the glint slants the same way in both, and they
 * come after the strap to cover it.
 */
export const GOGGLES: Hat = (canvas, { accent }) =>
  line('M-94-22Q0-76 94-22', shade(accent, 0.4), 12) +
  canvas.repeated(
    circle(0, 0, 23, shade(accent, 0.3)) + circle(0, 0, 16, canvas.fade(['#c9f3ff', '#5fb7ec'])) + line('M-7-3L1-10', '#fff', 4),
    [
      [-27, -55],
      [27, -55],
    ],
  )

/** Cover the crown: for heads without ears on top. */
export const LARGE_HATS: Hat[] = [
  // beret
  (canvas, { accent }) =>
    path('M-88-40C-112-92-40-124 20-116C84-110 110-72 88-44Q0-78-88-40Z', canvas.vinyl(accent)) +
    line('M4-114Q6-126 14-130', shade(accent), 8),
  // knitted hat
  (canvas, { main, second }) =>
    circle(0, -116, 20, canvas.vinyl(second)) +
    path('M-94-34C-92-126 92-126 94-34Q0-66-94-34Z', canvas.vinyl(main)) +
    path('M-98-28Q-100-48-90-54Q0-84 90-54Q100-48 98-28Q0-62-98-28Z', canvas.vinyl(second)),
  // cap
  (canvas, { main, accent }) =>
    path('M-94-36C-92-120 92-120 94-36Q0-70-94-36Z', canvas.vinyl(main)) +
    path('M-70-46Q0-84 70-46Q88-22 66-22Q0-52-66-22Q-88-22-70-46Z', canvas.vinyl(accent)) +
    star(0, -80, 13, '#fff'),
  // wizard
  (canvas, { main }) =>
    path('M-70-62Q-30-150 34-156Q62-156 60-134Q40-140 36-124Q46-92 70-62Z', canvas.vinyl(shade(main, 0.35))) +
    ellipse(0, -56, 116, 20, canvas.vinyl(shade(main, 0.35)), 'transform="rotate(-3)"') +
    path('M-66-74Q0-54 66-74L70-60Q0-42-70-60Z', '#ffcf40') +
    star(0, -104, 11, '#ffe38a'),
  // straw hat
  (canvas, { accent }) =>
    ellipse(0, -52, 122, 22, canvas.vinyl('#f2cd84')) +
    path('M-66-56C-64-124 64-124 66-56Q0-40-66-56Z', canvas.vinyl('#f7d998')) +
    path('M-66-66Q0-50 66-66V-52Q0-36-66-52Z', accent),
  // strawberry
  (canvas) =>
    path('M-98-22C-104-116 104-116 98-22Q0-66-98-22Z', canvas.vinyl('#ff5a6e')) +
    canvas.repeated(ellipse(0, 0, 3, 5, '#ffe9a0'), [
      [-66, -54],
      [66, -54],
      [-34, -72],
      [34, -72],
      [0, -64],
      [-50, -82],
      [50, -82],
    ]) +
    path(
      'M0-92L-42-84L-26-102L-36-116L-8-110L0-128L10-110L38-116L26-102L42-84Z',
      '#6fbf52',
      'stroke="#6fbf52" stroke-width="6" stroke-linejoin="round"',
    ),
  // mushroom
  (canvas, { accent }) =>
    path('M-122-30C-124-150 124-150 122-30Q0-74-122-30Z', canvas.vinyl(accent)) +
    circle(0, -98, 19, '#fff7ea') +
    ellipse(-62, -74, 14, 17, '#fff7ea') +
    ellipse(64, -76, 16, 18, '#fff7ea') +
    ellipse(98, -46, 8, 9, '#fff7ea'),
  HEADPHONES,
  // chef
  (canvas) =>
    canvas.repeated(circle(0, 0, 33, canvas.vinyl('#ffffff')), [
      [-42, -104],
      [42, -104],
      [0, -116],
    ]) + path('M-62-56L-66-100H66L62-56Q0-76-62-56Z', canvas.vinyl('#ffffff')),
  GOGGLES,
  // a cake's icing
  (canvas, { second, accent }) =>
    path(
      'M-98-14C-108-112 108-112 98-14Q86-4 78-24Q66-34 58-20Q48-4 38-26Q22-44 8-28Q-4-12-18-34Q-34-46-44-24Q-56-8-64-28Q-80-36-84-16Q-94-4-98-14Z',
      canvas.vinyl(second),
    ) +
    canvas.repeated(rect(-2, -6, 4, 12, 2, accent), [
      [-60, -56],
      [50, -60],
      [-20, -70],
    ]) +
    circle(0, -98, 18, canvas.vinyl('#f0384f')) +
    heart(72, -44, 7, accent),
]

/**
 * A hat that draws nothing, which is not the same as no hat given: with `wears` undefined the head
 * builders roll for one, while this settles that the head stays bare.
 */
export const NO_HAT: Hat = () => ''

/** What some of the shop's characters are known by. */
export const MARKS = {
  // The cap droops to a tip at 98,-52. The bobble, centred on 98,-46 with a radius of 14, is drawn
  // after it and covers that point, as the pale band covers the lower edge.
  nightcap: (canvas) =>
    path('M-58-58C-56-104-10-126 34-118C72-110 96-84 98-52Q84-60 76-76Q64-84 56-58Q0-84-58-58Z', canvas.vinyl('#8f7be6')) +
    path('M-64-52Q-66-68-56-70Q0-96 58-70Q68-66 64-50Q0-76-64-52Z', '#fff6df') +
    circle(98, -46, 14, canvas.vinyl('#fff3b0')) +
    star(10, -98, 10, '#ffe27a'),
  // Takes no canvas because its flat colours need no paint from it; a function with fewer
  // parameters still counts as a Hat.
  paperHat: () =>
    path('M-66-56L-6-128L66-62Q0-84-66-56Z', '#fffdf6', 'stroke="#d9cbb8" stroke-width="3" stroke-linejoin="round"') +
    path('M-66-56Q0-84 66-62L58-82Q0-100-54-74Z', '#e6463f'),
  // The check goes on between the cap and the peak. Its upright lines end at y -50 and -58, where
  // the peak lies over them, so their loose ends do not show.
  detective: (canvas) =>
    path('M-90-36C-92-122 92-122 90-36Q0-72-90-36Z', canvas.vinyl('#d9c79c')) +
    line('M-62-86Q-44-60-46-50M-22-104Q-14-70-16-58M22-104Q14-70 16-58M62-86Q44-60 46-50M-82-62Q0-100 82-62', '#a5553f', 4) +
    path('M-78-42Q0-84 78-42Q86-22 64-24Q0-54-64-24Q-86-22-78-42Z', canvas.vinyl('#c4ad7c')) +
    circle(0, -102, 9, '#a5553f'),
  // The disc comes after the rays and hides their inner ends: the top ray starts 24 - 8 = 16 from
  // the sun's middle, inside the radius of 21. There is no ray pointing down, where the head is.
  sun: (canvas) =>
    canvas.repeated(circle(0, 0, 8, '#ffb52e'), [
      [0, -96],
      [22, -86],
      [-22, -86],
      [28, -66],
      [-28, -66],
    ]) + circle(0, -72, 21, canvas.vinyl('#ffd23f')),
  // Both leaves are one path that starts and ends at 0,-96 and covers the top of the stem. They
  // differ a little, the left reaching -48 and the right 50, so they are written out instead of
  // mirrored.
  sprout: (canvas) =>
    line('M0-68Q2-88 0-98', '#5fae54', 7) +
    path('M0-96C-10-122-42-120-48-108C-36-90-12-88 0-96C10-126 46-124 50-110C36-92 12-90 0-96Z', canvas.vinyl('#86cf5c')),
} satisfies Record<string, Hat>
