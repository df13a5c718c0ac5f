/*
 * Draws one reward as a 120 by 120 SVG icon without a background. drawReward picks an entry from
 * the table, lays a soft shadow near the bottom and puts the object over it. The entries return
 * loose markup and leave finishing to drawReward, so an entry must not finish the canvas itself.
 * They share one coordinate space with its middle at 60,60, which is also the point that tilted
 * objects turn about.
 */
import { shade, tint } from './colour'
import { Canvas, circle, ellipse, group, heart, line, path, rect, sparkle, star, text } from './svg'

const BOLD = 'text-anchor="middle" font-weight="900" font-style="italic"'

/**
 * The darker disc sits 4 units lower than the face, and the strip that shows below it reads as the
 * coin's thickness. The sign is ready-made markup in icon coordinates and goes over the rings.
 */
const coin = (canvas: Canvas, colour: string, sign: string) =>
  circle(60, 62, 44, shade(colour, 0.25)) +
  circle(60, 58, 44, canvas.vinyl(colour)) +
  circle(60, 58, 33, 'none', `stroke="${shade(colour, 0.2)}" stroke-width="3.5" opacity=".7"`) +
  sign +
  sparkle(92, 26, 11, '#fff')

/**
 * The sparkle is outside the group, so it keeps its place at the corner and does not tilt with the
 * card.
 */
const memberCard = (canvas: Canvas, colours: string[], words: string) =>
  group(
    'rotate(-8 60 60)',
    rect(12, 28, 96, 64, 11, canvas.fade(colours, 'slant')) +
      path('M12 62Q50 46 108 74V81Q108 92 97 92H23Q12 92 12 81Z', '#fff', 'opacity=".16"') +
      text(60, 72, 28, '#fff', words, BOLD),
  ) + sparkle(98, 26, 11, '#fff3b8')

const pictures: Record<string, (canvas: Canvas) => string> = {
  points: (canvas) => coin(canvas, '#ffc53d', line('M44 42L60 58L76 42M60 58V78M48 62H72M48 71H72', '#a8600a', 6)),
  // The highlight turns with the bean and by its own 18 degrees as well, so it ends up at 28 + 18
  // = 46.
  beans: (canvas) =>
    group(
      'rotate(28 60 60)',
      path('M60 14C92 14 98 50 84 66C76 76 92 92 74 104C50 116 22 94 24 58C26 32 40 14 60 14Z', canvas.vinyl('#ff6a4d')) +
        ellipse(48, 40, 8, 16, '#fff', 'opacity=".5" transform="rotate(18 48 40)"'),
    ) + sparkle(94, 28, 11, '#fff3b8'),
  // The flap's lower edge is a curve whose deepest point is y 54, halfway between 40 and 68, and
  // the seal is centred exactly there.
  cash: (canvas) =>
    rect(24, 10, 72, 100, 10, canvas.fade(['#ff6450', '#e02f35'])) +
    path('M24 20Q24 10 34 10H86Q96 10 96 20V40Q60 68 24 40Z', '#ff8a6b') +
    circle(60, 54, 15, canvas.vinyl('#ffd25a')) +
    text(60, 62, 21, '#b0530a', '￥', 'text-anchor="middle" font-weight="800"'),
  coins: (canvas) => coin(canvas, '#8f6bff', text(60, 73, 42, '#fff', 'V', BOLD)),
  experience: (canvas) =>
    path('M60 8L104 32V78L60 112L16 78V32Z', canvas.vinyl('#3fa2ff')) + star(60, 58, 29, '#fff3b8') + sparkle(94, 24, 10, '#fff'),
  // Each side has a round notch: the arc of radius 10 spans 20 units, a half circle, and the sweep
  // flag of 0 bends it inwards. A flag of 1 would make it a bulge.
  coupon: (canvas) =>
    group(
      'rotate(-10 60 60)',
      path('M14 30H106V50A10 10 0 0 0 106 70V90H14V70A10 10 0 0 0 14 50Z', canvas.fade(['#ff5a4d', '#ff9a3c'], 'slant')) +
        line('M76 38V44M76 54V60M76 70V76', '#fff', 4) +
        text(45, 70, 30, '#fff', '券', 'text-anchor="middle" font-weight="800"'),
    ),
  prop: (canvas) =>
    rect(26, 14, 68, 92, 12, canvas.fade(['#6f7dff', '#b35cff'], 'slant')) +
    rect(34, 22, 52, 76, 7, 'none', 'stroke="#fff" stroke-width="3" opacity=".6"') +
    path('M66 32L44 64H58L52 90L78 54H62Z', '#ffe27a') +
    sparkle(92, 20, 11, '#fff'),
  draw(canvas) {
    const colours = ['#ffd25a', '#ff8a5c', '#ffd25a', '#ff8a5c', '#ffffff', '#ff8a5c', '#ffd25a', '#ff8a5c', '#ffd25a']
    // Lays nine cells out in rows of three, 24 apart: 21 for the cell and 3 for the gap. Index 5
    // is column 2, row 1, so it starts at 73,49. Index 4, the white one, is centred on 59.5, which
    // is where the star goes.
    const cells = colours.map((colour, at) => rect(25 + (at % 3) * 24, 25 + Math.floor(at / 3) * 24, 21, 21, 5, colour))
    return rect(12, 12, 96, 96, 18, canvas.fade(['#ff5a5f', '#d9304f'])) + cells.join('') + star(59.5, 60, 8, '#ff4544')
  },
  goods: (canvas) =>
    rect(20, 50, 80, 56, 8, canvas.fade(['#ff8a9b', '#f0547a'])) +
    rect(13, 34, 94, 22, 7, canvas.fade(['#ffb0bd', '#ff7f96'])) +
    rect(52, 34, 16, 72, 0, '#fff0c2') +
    line('M60 34Q34 32 37 18T60 34Q86 32 83 18T60 34', '#ffd25a', 8),
  playCard: (canvas) => memberCard(canvas, ['#ff8a3c', '#ff4d6a'], 'vexo'),
  vipCard: (canvas) => memberCard(canvas, ['#5b4a6e', '#2f2740'], 'VIP'),
  conversion: (canvas) => coin(canvas, '#3ccf9a', line('M38 50H78L68 40M82 68H42L52 78', '#fff', 7)),
  happyBeans: (canvas) =>
    circle(60, 60, 46, canvas.vinyl('#ffcf4a')) +
    circle(44, 52, 6, '#6b3a0a') +
    circle(76, 52, 6, '#6b3a0a') +
    line('M38 70Q60 92 82 70', '#6b3a0a', 7) +
    heart(92, 26, 9, '#ff6a7f'),
  /** Nothing, this time. */
  blank: (canvas) =>
    path('M34 92Q12 92 12 72T32 52Q34 28 58 28T84 46Q108 46 108 69T86 92Z', canvas.vinyl('#c9d3f2')) +
    line('M40 64Q46 70 52 64M70 64Q76 70 82 64', '#5f6a94', 5) +
    ellipse(61, 78, 6, 4, '#5f6a94') +
    text(96, 34, 26, '#8f9ac4', 'z', 'font-weight="800"') +
    text(80, 20, 18, '#8f9ac4', 'z', 'font-weight="800"'),
  // The shackle comes first because its ends reach y 56, and the body, which starts at 52, has to
  // cover them.
  lock: (canvas) =>
    line('M40 56V40Q40 20 60 20T80 40V56', '#a7abb8', 11) +
    rect(26, 52, 68, 52, 12, canvas.fade(['#d3d6df', '#a7abb8'])) +
    circle(60, 74, 8, '#fff') +
    line('M60 76V88', '#fff', 7),
  /** On a day with a check-in. */
  signed: (canvas) => circle(60, 60, 46, canvas.vinyl('#ff6a4d')) + line('M40 60L55 75L82 46', '#fff', 11),
  /** Makes up for a day without a check-in. */
  day: (canvas) =>
    rect(18, 22, 84, 84, 14, canvas.fade(['#ffffff', '#ffe9e2'])) +
    path('M18 36Q18 22 32 22H88Q102 22 102 36V48H18Z', canvas.fade(['#ff6a5c', '#ff8a3c'], 'right')) +
    line('M40 14V30M80 14V30', shade('#ff6a5c', 0.2), 7) +
    line('M42 76L55 89L80 62', '#2fc58a', 9),
}

/** What campaigns give, each as a small object on no ground. */
export function drawReward(name: string): string {
  const canvas = new Canvas()
  // An unknown name gives the parcel, not the blank cloud; "blank" has to be asked for by name.
  const draw = Object.hasOwn(pictures, name) ? pictures[name] : pictures.goods
  return canvas.finish(120, 120, ellipse(60, 112, 34, 5, tint('#b9a9b5', 0.3), 'opacity=".5"') + draw(canvas))
}
