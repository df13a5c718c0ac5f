/*
 * Draws the home page's artwork and the pictures for empty lists, each as an SVG string. A key is
 * looked up among the plates first, then among the ornaments, and what neither holds goes to
 * drawFigure. A plate is data plus an emblem set into one common layout, while an ornament has a
 * function of its own. Each drawing here has a Canvas to itself: it supplies the paints, the
 * shapes are joined as strings with later ones lying over earlier ones, and finish takes the size
 * and that body at the end.
 */
import { Dice } from '../world/dice'
import { shade, tint } from './colour'
import { plainFace } from './figure/face'
import { companion, drawFigure } from './figure/figure'
import { chooseLook } from './figure/look'
import { Canvas, HEAVY, circle, ellipse, group, heart, line, path, rect, sparkle, star, text } from './svg'

interface Plate {
  label: string
  hint: string
  colour: string
  /** Drawn around 0,0 within a circle of radius 50. */
  emblem: (canvas: Canvas) => string
}

/**
 * The parts overlap so that no gap shows: the lid covers y -26 to -6 while the box begins at -12.
 * The ribbon is 66 high to run over both, down to the box's foot at 40.
 */
const gift = (canvas: Canvas, colour: string, ribbon: string) =>
  rect(-36, -12, 72, 52, 8, canvas.vinyl(colour)) +
  rect(-42, -26, 84, 20, 7, canvas.vinyl(tint(colour, 0.15))) +
  rect(-8, -26, 16, 66, 0, ribbon) +
  line('M0-27C-36-58-40-22 0-27C40-22 36-58 0-27', ribbon, 8)

/**
 * An emblem is a function and not a finished string because its paints have to come from the
 * canvas of the picture it goes into.
 */
const PLATES = new Map<string, Plate>([
  [
    'false-share',
    {
      label: '闪购专区',
      hint: '手慢无',
      colour: '#ff6a4d',
      emblem: (canvas) =>
        circle(0, 0, 42, canvas.vinyl('#ff8a5c')) +
        path(
          'M8-36L-24 8H-2L-10 38L26-8H4L14-36Z',
          canvas.fade(['#fff6b8', '#ffc92e']),
          'stroke="#fff" stroke-width="4" stroke-linejoin="round"',
        ),
    },
  ],
  [
    'calendar',
    {
      label: '发售日历',
      hint: '新品早知道',
      colour: '#4d9bf5',
      // The blue head retraces the card's upper corners with the same radius of 12, so the two
      // must change together. The second row leaves out its middle dot, where the heart sits.
      emblem: (canvas) =>
        rect(-38, -32, 76, 72, 12, canvas.vinyl('#ffffff')) +
        path('M-38-8V-20Q-38-32-26-32H26Q38-32 38-20V-8Z', canvas.vinyl('#4d9bf5')) +
        line('M-18-40V-26M18-40V-26', '#2f6fc9', 7) +
        canvas.repeated(circle(0, 0, 5, '#bcd8fa'), [
          [-20, 6],
          [0, 6],
          [20, 6],
          [-20, 24],
          [20, 24],
        ]) +
        heart(0, 25, 9, '#ff5d7d'),
    },
  ],
  [
    'huanle-modal',
    {
      label: '欢乐模式',
      hint: '一起玩更欢乐',
      colour: '#a066f0',
      emblem: (canvas) =>
        path('M-40 40L-16-16L18 18Z', canvas.vinyl('#ffb52e')) +
        line('M-30 14L-12 32M-22-2L6 22', '#fff', 5) +
        line('M-2-12Q4-30-6-42M12 0Q26-14 42-8', '#c99bff', 7) +
        star(22, -32, 10, '#ffd94a') +
        circle(40, 14, 6, '#ff7eb3') +
        circle(4, -24, 5, '#5fd3e0') +
        heart(-22, -34, 8, '#ff5d7d'),
    },
  ],
  [
    'guzi-modal',
    {
      label: '谷子专区',
      hint: '徽章立牌吧唧',
      colour: '#ff7eae',
      emblem: (canvas) =>
        circle(20, -12, 28, canvas.vinyl('#8fd0f7')) +
        star(20, -12, 14, '#fff') +
        circle(-12, 10, 33, '#fff') +
        circle(-12, 10, 29, canvas.vinyl('#ffc1d6')) +
        group('translate(-12 12) scale(.25)', companion(canvas, chooseLook(new Dice('badge'), 'badge'))),
    },
  ],
  [
    'new-welfare',
    { label: '新人福利', hint: '注册就送好礼', colour: '#ff9a2e', emblem: (canvas) => gift(canvas, '#ff5a4d', '#ffe07a') },
  ],
  [
    'more-welfare',
    {
      label: '更多福利',
      hint: '天天领券',
      colour: '#1fb58f',
      // The stroke has the fill's colour and round joins, which rounds the corners of the sheet
      // behind and widens it by 4 on each side, from 68 to 76.
      emblem: (canvas) =>
        group(
          'rotate(14)',
          path('M-34-40H34V40H-34Z', canvas.vinyl('#ffd45c'), 'stroke="#ffd45c" stroke-width="8" stroke-linejoin="round"'),
        ) +
        group(
          'rotate(-8)',
          rect(-36, -42, 72, 84, 9, canvas.vinyl('#f2483f')) +
            path('M-36-20V-33Q-36-42-27-42H27Q36-42 36-33V-20Q0 8-36-20Z', '#ff7a62') +
            circle(0, -5, 14, canvas.vinyl('#ffd95c')) +
            text(0, 2, 19, '#c2410c', '¥', HEAVY),
        ),
    },
  ],
])

/**
 * An emblem reaches 50 from its centre at 164,106, so it takes up x 114 to 214 and y 56 to 156.
 * The hint starts at 17 in size 16: six full-width characters end near 113, and a longer hint
 * would run under the emblem.
 */
function drawPlate({ label, hint, colour, emblem }: Plate): string {
  const canvas = new Canvas()
  return canvas.finish(
    220,
    160,
    rect(0, 0, 220, 160, 16, canvas.fade([tint(colour, 0.7), tint(colour, 0.9)], 'slant')) +
      circle(168, 106, 62, '#fff', 'opacity=".55"') +
      text(16, 38, 28, shade(colour, 0.42), label, 'font-weight="800"') +
      text(17, 62, 16, shade(colour, 0.25), hint, 'opacity=".85"') +
      ellipse(164, 148, 40, 6, shade(colour), 'opacity=".22"') +
      group('translate(164 106)', emblem(canvas)) +
      sparkle(104, 96, 8, '#fff') +
      sparkle(30, 128, 11, '#fff'),
  )
}

/**
 * The textLength attribute fits the word to 118 units whatever font the viewer has, which keeps it
 * clear of the tile that begins at 140.
 */
function drawLogo(): string {
  const canvas = new Canvas()
  const fire = canvas.fade(['#ff3d44', '#ff8a1c'], 'right')
  return canvas.finish(
    240,
    64,
    text(4, 49, 54, fire, 'vexo', 'font-weight="900" font-style="italic" textLength="118" lengthAdjust="spacingAndGlyphs"') +
      rect(140, 8, 50, 48, 14, fire) +
      text(165, 45, 36, '#fff', '购', HEAVY) +
      sparkle(204, 15, 11, '#ffb52e'),
  )
}

function drawRecommendTitle(): string {
  const canvas = new Canvas()
  const fire = canvas.fade(['#ff4544', '#f39800'], 'right')
  // One ornament serves both sides. The second use is mirrored and starts from 350, so the
  // sparkles land at 84 and 276, each 96 from the title's centre at 180, and both blades fade out
  // towards the edges.
  const ornament =
    path('M0 28L58 25Q62 30 58 35L0 32Z', canvas.fade(['#ff454400', '#ff4544'], 'right')) + sparkle(74, 30, 11, '#f39800')
  return canvas.finish(
    360,
    60,
    group('translate(10 0)', ornament) +
      group('translate(350 0) scale(-1 1)', ornament) +
      text(180, 42, 34, fire, '为你推荐', 'text-anchor="middle" font-weight="800" letter-spacing="2"'),
  )
}

function drawStrip(): string {
  const canvas = new Canvas()
  const dice = new Dice('confetti')
  // Each piece is drawn at 0,0 and placed by its transform, which SVG applies from right to left:
  // first the turn about the piece's own corner, then the shift.
  const confetti = Array.from({ length: 34 }, () => {
    const colour = dice.pick(['#ffe07a', '#ffffff', '#ffb3c7', '#8fe3ff'])
    return rect(
      0,
      0,
      12,
      6,
      2,
      colour,
      `opacity=".8" transform="translate(${dice.between(8, 690)} ${dice.between(6, 206)}) rotate(${dice.between(0, 180)})"`,
    )
  })
  // The waves end in the same corner curve of 20 as the background; with square ends they would
  // stick out of its rounded foot.
  return canvas.finish(
    702,
    220,
    rect(0, 0, 702, 220, 20, canvas.fade(['#ff4f5e', '#ff8a3d', '#ffb347'], 'slant')) +
      path('M0 150Q176 90 351 150T702 150V200Q702 220 682 220H20Q0 220 0 200Z', '#fff', 'opacity=".14"') +
      path('M0 184Q176 130 351 184T702 184V200Q702 220 682 220H20Q0 220 0 200Z', '#fff', 'opacity=".16"') +
      confetti.join(''),
  )
}

/** Spotlights over a stage, for whoever stands in front of it. */
function drawStage(): string {
  const canvas = new Canvas()
  const dice = new Dice('stage')
  const beam = canvas.fade(['#ffffff40', '#ffffff00'])
  // A beam opens from a point on the top edge to a base at y = 560 that is 300 wide, less 10 for
  // each place. The third one (x 330, place 2) goes from 460 to a base between 290 and 570.
  const beams = [-150, 60, 330, 560].map((x, place) => path(`M${x + 130} 0L${x - 40} 560H${x + 260 - place * 10}Z`, beam))
  const confetti = Array.from({ length: 46 }, () => {
    const colour = dice.pick(['#ffe07a', '#ffffff', '#ffb3c7', '#8fe3ff', '#c9a0ff'])
    const turn = `translate(${dice.between(10, 740)} ${dice.between(10, 380)}) rotate(${dice.between(0, 180)})`
    return rect(0, 0, 14, 7, 2, colour, `opacity=".75" transform="${turn}"`)
  })
  return canvas.finish(
    750,
    600,
    rect(0, 0, 750, 600, 0, canvas.fade(['#6a2fe0', '#a325b8', '#cf2f66'])) + beams.join('') + confetti.join(''),
  )
}

/**
 * The values are functions, so nothing is drawn until a key asks for it. The last entry depends on
 * this: drawEmpty reads NOTHING, a const that is set up further down and can't be read while this
 * map is being built.
 */
const ORNAMENTS = new Map([
  ['stage', drawStage],
  ['logo', drawLogo],
  ['recommend-title', drawRecommendTitle],
  ['roll-bg', drawStrip],
  ['zanwushuju1', () => drawEmpty('box')],
])

/** The furniture of the home page: its entry plates, word mark, headings and backgrounds. */
export function drawHome(key: string): string {
  const plate = PLATES.get(key)
  // An unknown key makes ?.() yield undefined, and ?? then hands the key itself to drawFigure. So
  // 'logo' ends in drawLogo but 'box' in drawFigure, because the kinds of empty pictures aren't
  // keys here.
  return plate ? drawPlate(plate) : (ORNAMENTS.get(key)?.() ?? drawFigure(key, false))
}

/** Things that have nothing in them, drawn around 0,0 on a floor at y = 70. */
const NOTHING = new Map<string, (canvas: Canvas) => string>([
  [
    'box',
    (canvas) =>
      path('M-62-6L-92-32L-30-46L0-22L30-46L92-32L62-6Z', canvas.vinyl('#ffd9b0')) +
      path('M-62-6L0-22L62-6L0 12Z', '#b9794c') +
      path('M-66-8H66V60Q66 70 56 70H-56Q-66 70-66 60Z', canvas.vinyl('#f5b983')) +
      path('M-66-8H66L80 14H-80Z', canvas.vinyl('#ffd0a0')) +
      group('translate(0 32) scale(.46)', plainFace(canvas)),
  ],
  [
    'order',
    (canvas) =>
      path('M-46-66Q-46-76-36-76H36Q46-76 46-66V70L31 60L15 70L0 60L-15 70L-31 60L-46 70Z', canvas.vinyl('#ffffff')) +
      line('M-28-52H28M-28-34H8', '#ffc2b8', 8) +
      group('translate(0 8) scale(.46)', plainFace(canvas)),
  ],
  [
    'cart',
    (canvas) =>
      line('M-98-62H-76L-62-40', '#d98d6a', 9) +
      path('M-66-42H84L66 34Q64 40 57 40H-40Q-47 40-49 33Z', canvas.vinyl('#ffb38a')) +
      circle(-30, 57, 13, '#b9794c') +
      circle(46, 57, 13, '#b9794c') +
      group('translate(10 2) scale(.46)', plainFace(canvas)),
  ],
  [
    'coupon',
    (canvas) =>
      group(
        'rotate(-7)',
        path(
          'M-88-44H88Q96-44 96-36V-14A15 15 0 0 0 96 16V38Q96 46 88 46H-88Q-96 46-96 38V16A15 15 0 0 0-96-14V-36Q-96-44-88-44Z',
          canvas.vinyl('#ff9c86'),
        ) +
          line('M44-32V34', '#fff', 4, 'stroke-dasharray="3 11"') +
          star(69, 0, 13, '#fff2c2') +
          group('translate(-24 0) scale(.56)', plainFace(canvas)),
      ),
  ],
])

/** What a page shows in place of an empty list. */
export function drawEmpty(kind: string): string {
  const canvas = new Canvas()
  // An unlisted kind gets the box; the ! holds as long as the map keeps that entry.
  const thing = NOTHING.get(kind) ?? NOTHING.get('box')!
  // Moving a thing down by 134 brings its floor from y = 70 to 204, close to the middle of the
  // shadow at 206. The cart's wheels (57 + 13) and the foot of the box both reach that 70.
  return canvas.finish(
    320,
    240,
    path(
      'M46 132C30 70 96 22 160 30C236 18 300 74 282 138C274 196 216 212 160 208C96 214 56 190 46 132Z',
      canvas.fade(['#fff0ec', '#ffe3dc']),
    ) +
      ellipse(160, 206, 92, 9, '#e9b7ab', 'opacity=".5"') +
      group('translate(160 134)', thing(canvas)) +
      sparkle(62, 62, 12, '#ffc2b3') +
      sparkle(268, 52, 9, '#ffd58a') +
      circle(284, 96, 5, '#ffc2b3') +
      circle(40, 104, 4, '#ffd58a'),
  )
}
