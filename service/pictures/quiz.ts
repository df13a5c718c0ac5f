/*
 * Builds the quiz pictures as SVG strings, from the full stage down to small marks and the frames
 * for winners. drawQuiz makes one canvas per call and tries the frame pattern first, then the
 * table of pictures, with the stage as the last resort. That canvas is handed down to the helpers,
 * so paints and finished picture come from the same one. The two exported helpers differ in what
 * they return: confetti gives loose markup for the caller to place, while winnersFrame finishes
 * the canvas itself and gives a whole picture.
 */
import { Dice } from '../world/dice'
import { shade, tint } from './colour'
import { character } from './figure/figure'
import { Canvas, HEAVY, OUTLINED, circle, ellipse, group, line, path, rect, sparkle, star, text } from './svg'

/** Bits of paper in the air. */
export function confetti(canvas: Canvas, seed: string, count: number, width: number, height: number): string {
  const dice = new Dice(seed)
  const colours = ['#ffe07a', '#ffffff', '#ff9fc0', '#8fe3ff', '#b9a0ff']
  const bit = (colour: string) => canvas.fade([colour, tint(colour, 0.3)])
  return Array.from({ length: count }, () => {
    // The margin of 8 keeps a bit whole at the edge: half the diagonal of 14 by 7 is about 7.8, so
    // no turn carries a corner outside. With a width of 750 the middles lie between 8 and 742.
    const turn = `translate(${dice.between(8, width - 8)} ${dice.between(8, height - 8)}) rotate(${dice.between(0, 180)})`
    return rect(-7, -3.5, 14, 7, 2, bit(dice.pick(colours)), `opacity=".85" transform="${turn}"`)
  }).join('')
}

const bubble = (canvas: Canvas, x: number, y: number, letter: string, colour: string, turn: number) =>
  group(
    `translate(${x} ${y}) rotate(${turn})`,
    path('M-34-40H34Q46-40 46-28V20Q46 32 34 32H12L0 50L-8 32H-34Q-46 32-46 20V-28Q-46-40-34-40Z', canvas.vinyl(colour)) +
      text(0, 14, 50, '#fff', letter, HEAVY),
  )

/** Two who know it all, at their desks. */
function head(canvas: Canvas): string {
  // A desk ends at 430 + 90 = 520, the lower edge of the stage. Desks have to follow the
  // characters in the markup, because SVG paints later shapes over earlier ones.
  const desk = (x: number, colour: string, sign: string) =>
    group(
      `translate(${x} 430)`,
      path('M-96-54H96L82 90H-82Z', canvas.fade([tint(colour, 0.2), colour])) +
        rect(-106, -68, 212, 24, 12, canvas.fade(['#fff6d8', '#ffd76a'])) +
        circle(0, 8, 32, '#fff', 'opacity=".95"') +
        text(0, 24, 44, colour, sign, HEAVY),
    )
  const beam = canvas.fade(['#ffffff55', '#ffffff00'])
  // Letter spacing also adds its 8 units behind the last character, so the title stands at x 379,
  // half of that past the middle of 375. Change both together.
  const title = `${OUTLINED} letter-spacing="8" stroke="#4a1fb8" stroke-width="14"`
  return canvas.finish(
    750,
    520,
    rect(0, 0, 750, 520, 0, canvas.fade(['#5a35f0', '#8a55ff', '#a974ff'])) +
      path('M90 0L-60 520H240ZM660 0L510 520H810Z', beam) +
      circle(375, 330, 220, '#fff', 'opacity=".12"') +
      circle(375, 330, 150, '#fff', 'opacity=".12"') +
      confetti(canvas, 'quiz', 44, 750, 300) +
      text(379, 112, 84, '#ffe27a', '答题挑战', title) +
      text(375, 164, 29, '#fff', '脑袋转得快，奖品抱回家', `${OUTLINED} stroke="#4a1fa8" stroke-width="6"`) +
      group('translate(170 424) scale(.8)', character(canvas, 'quiz left').drawing) +
      group('translate(580 424) scale(.8)', character(canvas, 'quiz right').drawing) +
      desk(170, '#ff6a8a', '?') +
      desk(580, '#2fa8f5', '!') +
      bubble(canvas, 330, 262, 'A', '#ff9a3c', -10) +
      bubble(canvas, 424, 232, 'B', '#34c48a', 8) +
      bubble(canvas, 338, 356, 'C', '#4aa3ff', 6) +
      bubble(canvas, 428, 340, 'D', '#ff6a9f', -6),
  )
}

/** Somebody lifts the cup. */
const ending = (canvas: Canvas) =>
  canvas.finish(
    750,
    420,
    path('M375 210L60 0H190ZM375 210L300 0H450ZM375 210L560 0H690Z', '#fff', 'opacity=".14"') +
      confetti(canvas, 'quiz ending', 60, 750, 380) +
      ellipse(375, 398, 190, 18, '#2b0d7a', 'opacity=".25"') +
      group('translate(375 396) scale(1.12)', character(canvas, 'quiz winner').drawing) +
      group(
        'translate(590 262) rotate(10)',
        path('M-46-60H46V-20Q46 30 0 34Q-46 30-46-20Z', canvas.fade(['#fff1b0', '#ffc53d', '#f09a1a'], 'slant')) +
          line('M-46-46H-70Q-70-6-40 0M46-46H70Q70-6 40 0', '#ffc53d', 11) +
          rect(-9, 32, 18, 30, 0, '#f0a62c') +
          rect(-36, 58, 72, 20, 8, canvas.fade(['#ff8a6b', '#d8324a'])) +
          star(0, -16, 19, '#fff'),
      ) +
      sparkle(200, 120, 26, '#fff3b8') +
      sparkle(610, 110, 20, '#fff3b8'),
  )

const clock = (canvas: Canvas) =>
  canvas.finish(
    96,
    96,
    line('M26 20L16 27M70 20L80 27M28 84L24 90M68 84L72 90', '#ff8a3c', 9) +
      circle(48, 52, 36, canvas.vinyl('#ff8a3c')) +
      circle(48, 52, 27, '#fff') +
      line('M48 34V52L60 60', '#5a35f0', 6),
  )

const mark = (canvas: Canvas, colour: string, sign: string) =>
  canvas.finish(48, 48, circle(24, 24, 22, canvas.vinyl(colour), 'stroke="#fff" stroke-width="3"') + line(sign, '#fff', 5.5))

const metals: Record<string, string[]> = {
  1: ['#fff3b0', '#ffc53d', '#e8901a'],
  2: ['#ffffff', '#c9d2e6', '#94a1bd'],
  3: ['#ffe0c0', '#eba06a', '#b8683a'],
}

/** A ring with a crown, for the face of one of the first three; its middle is left free. */
export function winnersFrame(canvas: Canvas, place: string): string {
  // Any other digit borrows the third metal but keeps its own number on the ribbon: "frame-7" is a
  // bronze-coloured ring marked 7.
  const metal = metals[place] ?? metals[3]
  const ring = canvas.fade(metal, 'slant')
  // Each leaf points straight up from the centre and is then turned clockwise by 76, 98, 120 or
  // 142 degrees, which fills the right side. The left side is the same markup mirrored by x to 200
  // - x, about the centre line at 100.
  const leaves = Array.from({ length: 4 }, (_, index) =>
    group(`translate(100 118) rotate(${76 + index * 22})`, path('M0-84Q14-96 4-112Q-12-100 0-84Z', ring)),
  ).join('')
  // Both circles are stroked and not filled, which leaves a radius of 65 round 100,118 open for
  // the face. The ribbon cuts into it slightly at the bottom, from y 180.
  return canvas.finish(
    200,
    220,
    leaves +
      group('translate(200 0) scale(-1 1)', leaves) +
      circle(100, 118, 74, 'none', `stroke="${ring}" stroke-width="12"`) +
      circle(100, 118, 66, 'none', `stroke="${shade(metal[1], 0.25)}" stroke-width="2" opacity=".6"`) +
      path(
        'M62 50L54 12L80 28L100 2L120 28L146 12L138 50Q100 38 62 50Z',
        ring,
        'stroke="#fff" stroke-width="4" stroke-linejoin="round"',
      ) +
      circle(100, 30, 7, '#ff5a7a') +
      group(
        'translate(100 194)',
        path('M-34-14H34L26 0L34 14H-34L-26 0Z', canvas.fade(['#ff7a6b', '#e0324f'])) + text(0, 8, 22, '#fff', place, HEAVY),
      ),
  )
}

const pictures: Record<string, (canvas: Canvas) => string> = {
  head,
  ending,
  clock,
  right: (canvas) => mark(canvas, '#34c48a', 'M14 25L21 32L35 17'),
  wrong: (canvas) => mark(canvas, '#ff5958', 'M16 16L32 32M32 16L16 32'),
}

/** The quiz show: its stage, its marks, and the frames of its winners, "frame-1". */
export function drawQuiz(name: string): string {
  const canvas = new Canvas()
  // Exactly one digit matches, so "frame-12" is no frame and ends up as the stage.
  const place = /^frame-(\d)$/.exec(name)?.[1]
  if (place) return winnersFrame(canvas, place)
  // The own-property test keeps inherited names such as "toString" from being called as if they
  // were pictures; they get the stage like any unknown name.
  return (Object.hasOwn(pictures, name) ? pictures[name] : head)(canvas)
}
