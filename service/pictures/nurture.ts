/*
 * Draws a garden scene, a layer of light of the same size, and a tree that grows through six
 * stages. drawNurture chooses by name, and a name it doesn't know gives the garden. The parts of
 * the tree share one coordinate system, with the trunk around x 300 and its foot at y 572, so a
 * stage is simply its parts joined from back to front. Light and tree have no ground of their own,
 * so what lies behind them shows through.
 */
import { Dice } from '../world/dice'
import { tint } from './colour'
import { plainFace } from './figure/face'
import { character } from './figure/figure'
import { Canvas, circle, ellipse, group, heart, line, path, rays, rect, sparkle } from './svg'

/** A sunny garden, with room for a tree. */
function garden(canvas: Canvas): string {
  const cloud = (x: number, y: number, size: number) =>
    group(
      `translate(${x} ${y}) scale(${size})`,
      path(
        'M-80 30Q-112 30-108 2Q-102-22-74-18Q-62-58-18-52Q18-76 48-42Q88-46 88-8Q112 0 104 20Q98 30 80 30Z',
        '#fff',
        'opacity=".9"',
      ),
    )
  // The fixed seed keeps the garden the same for each request. The flowers take their throws from
  // it one after another, so an added or moved throw changes the flowers that follow.
  const dice = new Dice('garden')
  const flowers = Array.from({ length: 26 }, (_, index) => {
    // Nine rows, 52 apart, with up to 30 of scatter: flower 0 lies from y 1010 to 1040, flower 8
    // from 1426 to 1456, and flower 9 is back in the first row. As 30 is less than 52, the rows
    // don't mix.
    const [x, y] = [dice.between(20, 730), 1010 + (index % 9) * 52 + dice.between(0, 30)]
    const colour = dice.pick(['#ffffff', '#ffd1e6', '#fff0a0', '#c9e2ff'])
    // Each petal sits 9 above the origin and is turned about it in steps of 72 degrees, which
    // closes the circle after five.
    const petals = [0, 72, 144, 216, 288].map((turn) => ellipse(0, -9, 6, 9, colour, `transform="rotate(${turn})"`)).join('')
    // Flowers further down look nearer: the scale is 0.71 at y 1010 and 1.21 at y 1456.
    return group(`translate(${x} ${y}) scale(${(0.7 + (y - 1000) / 900).toFixed(2)})`, petals + circle(0, 0, 5, '#ffb52e'))
  })
  // The foot at 990 ends behind the nearer hill, which has to be painted after the posts to hide
  // it.
  const post = (x: number) => path(`M${x} 872L${x + 16} 852L${x + 32} 872V990H${x}Z`, '#fff8ec')
  // The order of the sum is the order of depth: sky, sun, clouds, far hill, fence, near hill,
  // flowers, then the two characters.
  return canvas.finish(
    750,
    1500,
    rect(0, 0, 750, 1500, 0, canvas.fade(['#6fc8ff', '#bfe9ff', '#fff3d6'])) +
      circle(618, 190, 150, canvas.glow(['#fff6c9', '#fff6c900'])) +
      circle(618, 190, 62, '#fff0a0') +
      cloud(150, 190, 1) +
      cloud(470, 330, 0.7) +
      cloud(90, 440, 0.55) +
      path('M0 860Q180 760 400 850T750 800V1500H0Z', canvas.fade(['#a5e07a', '#7ccb5c'])) +
      [20, 92, 164, 544, 616, 688].map(post).join('') +
      rect(0, 896, 210, 16, 8, '#fff8ec') +
      rect(0, 944, 210, 16, 8, '#fff8ec') +
      rect(532, 896, 218, 16, 8, '#fff8ec') +
      rect(532, 944, 218, 16, 8, '#fff8ec') +
      path('M0 980Q240 900 480 960T750 940V1500H0Z', canvas.fade(['#8fd968', '#5bb548'])) +
      flowers.join('') +
      group('translate(100 1076) scale(.6)', character(canvas, 'gardener').drawing) +
      group('translate(664 1070) scale(.5)', character(canvas, 'garden guest').drawing),
  )
}

const soil = (canvas: Canvas) =>
  ellipse(300, 604, 190, 30, '#3f8a34', 'opacity=".45"') +
  path('M140 604Q150 548 230 544Q300 520 372 544Q452 548 460 604Q300 640 140 604Z', canvas.vinyl('#a86b42')) +
  circle(212, 578, 7, '#8a5230') +
  circle(392, 586, 9, '#8a5230') +
  circle(330, 606, 6, '#8a5230')

const face = (canvas: Canvas, x: number, y: number, size: number) =>
  group(`translate(${x} ${y}) scale(${size})`, plainFace(canvas))

/**
 * The stalk is at the origin and the tip 130 above it, so `turn` swings the leaf about its stalk:
 * 0 points up, -74 leans far to the left and 74 far to the right. The transforms work from right
 * to left: scale, turn, move.
 */
const leaf = (canvas: Canvas, x: number, y: number, turn: number, size: number, colour = '#5cc24e') =>
  group(
    `translate(${x} ${y}) rotate(${turn}) scale(${size})`,
    path('M0 0Q-46-34-24-96Q-2-122 0-130Q38-84 26-40Q18-12 0 0Z', canvas.vinyl(colour)) +
      line('M0-4Q-4-60 0-112', tint(colour, 0.45), 4),
  )

/**
 * `width` is half the width of the foot. With 42 the foot runs from x 258 to 342, and the upper
 * end, at 0.6 of that, from about 275 to 325.
 */
const trunk = (canvas: Canvas, top: number, width: number) =>
  path(
    `M${300 - width} 572Q${300 - width * 0.5} ${(572 + top) / 2} ${300 - width * 0.6} ${top}H${300 + width * 0.6}Q${300 + width * 0.5} ${(572 + top) / 2} ${300 + width} 572Z`,
    canvas.fade(['#b97a4a', '#96592f'], 'right'),
  )

const crown = (canvas: Canvas, colour: string) =>
  path(
    'M300 70Q382 50 424 112Q506 118 506 202Q560 262 504 328Q480 404 392 392Q300 436 208 392Q120 404 96 328Q40 262 94 202Q94 118 176 112Q218 50 300 70Z',
    canvas.vinyl(colour),
  ) +
  ellipse(190, 176, 46, 24, '#fff', 'opacity=".3" transform="rotate(-32 190 176)"') +
  face(canvas, 300, 262, 0.95)

/**
 * Places in the coordinates of the crown, chosen around the face at 300, 262. The blossoms and the
 * fruits use the same list, so a fruit hangs where a blossom was.
 */
const around: [x: number, y: number][] = [
  [128, 262],
  [178, 344],
  [176, 206],
  [252, 126],
  [352, 118],
  [430, 196],
  [474, 270],
  [420, 344],
  [300, 384],
]

/**
 * Drawn around the origin, because canvas.repeated sets copies of it at the places in `around`;
 * `fruit` is built the same way.
 */
const blossom = (canvas: Canvas) =>
  [0, 72, 144, 216, 288].map((turn) => ellipse(0, -16, 12, 17, canvas.vinyl('#ffb3d1'), `transform="rotate(${turn})"`)).join('') +
  circle(0, 0, 8, '#ffe27a')

const fruit = (canvas: Canvas) =>
  line('M0-20Q2-32 10-36', '#7a4a26', 5) +
  path('M0-18Q26-32 30-4Q28 28 0 28T-30-4Q-26-32 0-18Z', canvas.vinyl('#ff4d4a')) +
  ellipse(-11, -5, 5, 8, '#fff', 'opacity=".7"')

/** The tree from its seed to its fruits. */
const stages: ((canvas: Canvas) => string)[] = [
  (canvas) =>
    path('M300 430Q366 470 352 540Q340 580 300 580T248 540Q234 470 300 430Z', canvas.vinyl('#f0b25c')) +
    face(canvas, 300, 522, 0.46) +
    sparkle(384, 428, 16, '#fff3b8'),
  (canvas) =>
    line('M300 574Q292 500 300 440', '#5aa845', 16) +
    leaf(canvas, 300, 452, -52, 1.05) +
    leaf(canvas, 300, 452, 52, 1.05) +
    circle(300, 452, 44, canvas.vinyl('#7ddb62')) +
    face(canvas, 300, 454, 0.42),
  (canvas) =>
    trunk(canvas, 360, 17) +
    leaf(canvas, 296, 470, -62, 0.8) +
    leaf(canvas, 304, 440, 62, 0.8) +
    leaf(canvas, 300, 330, -74, 1.1) +
    leaf(canvas, 300, 330, 74, 1.1) +
    leaf(canvas, 300, 310, -34, 1.15) +
    leaf(canvas, 300, 310, 34, 1.15) +
    leaf(canvas, 300, 300, 0, 1.2) +
    circle(300, 318, 74, canvas.vinyl('#74d35c')) +
    face(canvas, 300, 322, 0.66),
  (canvas) => trunk(canvas, 340, 42) + crown(canvas, '#5cc24e'),
  (canvas) => trunk(canvas, 340, 42) + crown(canvas, '#74cf62') + canvas.repeated(blossom(canvas), around),
  (canvas) =>
    trunk(canvas, 340, 42) +
    crown(canvas, '#4fb846') +
    canvas.repeated(fruit(canvas), around) +
    heart(84, 120, 18, '#ff7e9c') +
    sparkle(520, 110, 24, '#fff3b8'),
]

/** The light over the garden in which the tree grows. */
function growth(canvas: Canvas): string {
  // Rays and glow share this centre. The glow ends in a colour with no opacity, so it has no
  // visible rim.
  const [x, y] = [375, 1030]
  return canvas.finish(
    750,
    1500,
    path(rays(x, y, 1300, 18), '#fff6b0', 'opacity=".4"') +
      circle(x, y, 420, canvas.glow(['#ffffffee', '#fff6c900'])) +
      canvas.repeated(sparkle(0, 0, 30, '#ffe27a'), [
        [120, 720],
        [620, 690],
        [70, 1010],
        [680, 1060],
        [270, 520],
        [520, 430],
        [400, 220],
      ]),
  )
}

/** The garden of the nurture activity; "tree-3" is the tree at a stage. */
export function drawNurture(name: string): string {
  const canvas = new Canvas()
  // One digit only: "tree-12" doesn't match and becomes the garden. The match is a string, so "0"
  // counts as true below and "tree-0" is a tree.
  const stage = /^tree-(\d)$/.exec(name)?.[1]
  // Stages count from 0, the seed, to 5, the fruits; "tree-6" to "tree-9" find no entry and show
  // the seed. The soil goes first, so that the tree stands in front of it.
  if (stage) return canvas.finish(600, 660, soil(canvas) + (stages[Number(stage)] ?? stages[0])(canvas))
  return name === 'growth' ? growth(canvas) : garden(canvas)
}
