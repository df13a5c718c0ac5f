/*
 * Draws the pictures of the app's prompts, from the login notice to signs for success and failure.
 * The functions open a canvas each, and a table leads from a key to one of them. Keys that begin
 * with "guide-" are taken out before the table, because there the key itself is the seed of the
 * portrait. A key that is in neither group gets the sign with an exclamation mark. Some texts and
 * buttons are part of the picture, so a change of wording or layout happens here.
 */
import { tint } from './colour'
import { character, portrait } from './figure/figure'
import { Canvas, circle, ellipse, group, heart, line, path, rect, sparkle, star, text } from './svg'

const INK = '#3c3340'
const SOFT = '#8b8391'
const FIRE = ['#ff4544', '#ff8a2a']
const CENTRED = 'text-anchor="middle"'
/**
 * Already holds the anchor of CENTRED, so a text takes one or the other: both together would
 * repeat an attribute, which XML forbids.
 */
const BOLD = 'text-anchor="middle" font-weight="700"'

/** Friends who look over the upper edge of a notice. */
const stage = (canvas: Canvas, colour: string, height: number) =>
  path(`M0 0H650V${height}Q325 ${height + 70} 0 ${height}Z`, canvas.fade([tint(colour, 0.25), tint(colour, 0.65)])) +
  circle(325, height - 90, 150, '#fff', 'opacity=".35"') +
  sparkle(96, 70, 22, '#fff') +
  sparkle(560, 96, 17, '#fff') +
  star(520, 44, 12, '#ffe07a') +
  heart(150, 150, 13, '#fff')

/** Deep enough for white words. */
const EMBERS = ['#d71d1c', '#bf4501']

/**
 * Half the height as radius makes the ends round. The baseline lies 0.36 of the letter size below
 * the middle, so that the label looks centred: at y 500, height 90 and size 34 it is 500 + 45 +
 * 12.24, about 557.
 */
const button = (canvas: Canvas, x: number, y: number, width: number, height: number, label: string, size: number) =>
  rect(x, y, width, height, height / 2, canvas.fade(EMBERS, 'right')) +
  text(x + width / 2, y + height / 2 + size * 0.36, size, '#fff', label, BOLD)

function login(): string {
  const canvas = new Canvas()
  // The coloured stage ends at 290 on both sides and sags to 325 in the middle, halfway to its
  // control point at 360. The middle character is joined after the other two and so stands in
  // front of them.
  return canvas.finish(
    650,
    700,
    rect(0, 0, 650, 700, 0, '#fff') +
      stage(canvas, '#ff7a6b', 290) +
      group('translate(170 330) scale(.72)', character(canvas, 'login left').drawing) +
      group('translate(480 330) scale(.72)', character(canvas, 'login right').drawing) +
      group('translate(325 345) scale(.95)', character(canvas, 'login').drawing) +
      text(325, 424, 40, INK, '登录，开启你的第一抽', BOLD) +
      text(325, 468, 25, SOFT, '抽到的宝贝都收在赏袋里，随时发货', CENTRED) +
      button(canvas, 85, 500, 480, 90, '立即登录', 34) +
      text(325, 649, 28, SOFT, '取消', CENTRED),
  )
}

/** The head of the login page. */
function welcome(): string {
  // Uses the same three seeds as `login`, so the same friends greet on the page and in the notice,
  // only larger here.
  const canvas = new Canvas()
  return canvas.finish(
    750,
    700,
    path('M0 0H750V600Q375 720 0 600Z', canvas.fade(['#ff5a4d', '#ff9a5c', '#ffc98a'], 'slant')) +
      circle(375, 400, 250, '#fff', 'opacity=".16"') +
      circle(375, 400, 180, '#fff', 'opacity=".18"') +
      sparkle(130, 210, 26, '#fff') +
      sparkle(640, 170, 20, '#fff') +
      star(610, 290, 15, '#ffe07a') +
      heart(150, 330, 16, '#fff') +
      group('translate(180 600) scale(1.05)', character(canvas, 'login left').drawing) +
      group('translate(570 600) scale(1.05)', character(canvas, 'login right').drawing) +
      group('translate(375 640) scale(1.45)', character(canvas, 'login').drawing),
  )
}

function agreement(): string {
  const canvas = new Canvas()
  // The outline of the left button is 2 wide and half of it lies outside the shape, so 198 by 64
  // at 105, 577 looks 200 by 66 from 104, 576: the size and height of the button beside it.
  return canvas.finish(
    650,
    700,
    rect(0, 0, 650, 700, 0, '#fff') +
      stage(canvas, '#6fa8ff', 150) +
      group('translate(325 140) scale(.78)', portrait(canvas, 'agreement').drawing) +
      text(325, 288, 36, INK, '欢迎来到 vexo购', BOLD) +
      text(325, 340, 26, SOFT, '登录前请阅读并同意以下内容', CENTRED) +
      text(247, 425, 29, '#5496e3', '《用户协议》', CENTRED) +
      text(397, 425, 29, '#5496e3', '《隐私政策》', CENTRED) +
      text(325, 490, 24, SOFT, '我们只用你的信息来登录、发货和售后', CENTRED) +
      rect(105, 577, 198, 64, 32, '#fff', 'stroke="#d5d0da" stroke-width="2"') +
      text(204, 619, 28, SOFT, '不同意', CENTRED) +
      button(canvas, 342, 576, 200, 66, '同意', 30),
  )
}

/** The head of the question for an identity check: a shield in good company. */
function safety(): string {
  // Both portraits stand 155 from the middle at x 295. The shield is joined after them, so it
  // covers them where they meet, and the tick comes after the shield.
  const canvas = new Canvas()
  return canvas.finish(
    590,
    190,
    rect(0, 0, 590, 190, 0, canvas.fade(['#ff6b5c', '#ffb36b'], 'slant')) +
      circle(295, 100, 130, '#fff', 'opacity=".16"') +
      group('translate(140 128) scale(.66)', portrait(canvas, 'safety left').drawing) +
      group('translate(450 128) scale(.66)', portrait(canvas, 'safety right').drawing) +
      path('M295 22L357 44V92Q357 142 295 170Q233 142 233 92V44Z', canvas.vinyl('#ffffff')) +
      line('M267 92L288 114L326 72', '#ff5a4d', 13) +
      sparkle(380, 40, 14, '#fff') +
      sparkle(206, 50, 11, '#fff'),
  )
}

/** What friends announce who look over the edge of somebody's new coupons. */
function gains(): string {
  // paint-order="stroke" lays the broad outline down before the white fill; the other way round it
  // would eat into the thin strokes of the letters. The portraits are turned by 8 degrees to lean
  // outwards, away from the words.
  const canvas = new Canvas()
  return canvas.finish(
    600,
    200,
    rect(0, 0, 600, 200, 0, canvas.fade(['#ff6a52', '#ffb26b', '#ffe3d6'])) +
      circle(300, 190, 170, '#fff', 'opacity=".2"') +
      group('translate(84 142) rotate(-8) scale(.62)', portrait(canvas, 'gains left').drawing) +
      group('translate(516 142) rotate(8) scale(.62)', portrait(canvas, 'gains right').drawing) +
      text(
        300,
        112,
        54,
        '#fff',
        '恭喜您获得',
        `${BOLD} stroke="#d43a22" stroke-width="9" paint-order="stroke" stroke-linejoin="round"`,
      ) +
      sparkle(176, 44, 15, '#fff') +
      sparkle(428, 36, 12, '#fff') +
      star(300, 158, 12, '#ffe07a') +
      heart(250, 156, 9, '#fff') +
      heart(350, 156, 9, '#fff'),
  )
}

/**
 * Returns a function, so that the table can hold it like the others and each call starts with a
 * new canvas. `sign` is a path in the square of 180 and may have several strokes, such as the two
 * of the cross for "fail".
 */
const outcome = (colour: string, sign: string) => () => {
  const canvas = new Canvas()
  return canvas.finish(
    180,
    180,
    circle(90, 90, 84, tint(colour, 0.82)) +
      circle(90, 90, 62, canvas.vinyl(colour)) +
      line(sign, '#fff', 13) +
      sparkle(150, 32, 13, tint(colour, 0.3)) +
      sparkle(26, 142, 10, tint(colour, 0.3)),
  )
}

/** The way to the groups in which customers talk. */
function groups(): string {
  // Bubble and tail are one path, so the white edge runs round both without a line between them.
  const canvas = new Canvas()
  return canvas.finish(
    250,
    150,
    path(
      'M44 22H210Q232 22 232 44V92Q232 114 210 114H96L60 142L66 114H44Q22 114 22 92V44Q22 22 44 22Z',
      canvas.fade(FIRE, 'slant'),
      'stroke="#fff" stroke-width="7" stroke-linejoin="round"',
    ) +
      group('translate(68 74) scale(.34)', portrait(canvas, 'groups').drawing) +
      text(163, 64, 32, '#fff', '进群', BOLD) +
      text(163, 97, 23, '#fff2cf', '领福利', BOLD),
  )
}

function phoneBound(): string {
  // The screen lies inside the body with a rim of 10 at the sides. The green badge is centred on x
  // 222, the right edge of the phone (98 + 124), and its white edge sets it off from the body.
  const canvas = new Canvas()
  return canvas.finish(
    320,
    320,
    circle(160, 160, 140, canvas.fade(['#fff0ec', '#ffdcd2'])) +
      ellipse(160, 280, 74, 9, '#e9b7ab', 'opacity=".6"') +
      rect(98, 44, 124, 232, 22, canvas.vinyl('#4b4458')) +
      rect(108, 62, 104, 194, 10, canvas.fade(['#ffffff', '#ffe9e2'])) +
      group('translate(160 158) scale(.46)', portrait(canvas, 'phone').drawing) +
      circle(222, 232, 34, canvas.vinyl('#2fc58a'), 'stroke="#fff" stroke-width="6"') +
      line('M207 232L218 243L238 221', '#fff', 8),
  )
}

/** An identity card that is checked and kept safe. */
function identity(): string {
  // The card is drawn around its own origin and then turned as one group. The clip from 28, -70 to
  // 144, 66 is the same field as the pale box of 116 by 136 behind the portrait, so both must
  // change together.
  const canvas = new Canvas()
  return canvas.finish(
    750,
    300,
    rect(0, 0, 750, 300, 0, canvas.fade(['#ff5a4d', '#ff9a5c'], 'slant')) +
      path('M0 250Q190 200 375 236T750 222V300H0Z', '#fff', 'opacity=".16"') +
      sparkle(120, 80, 20, '#fff') +
      sparkle(650, 70, 16, '#fff') +
      group(
        'translate(375 152) rotate(-4)',
        rect(-170, -100, 340, 200, 20, canvas.vinyl('#ffffff')) +
          rect(-146, -74, 112, 30, 8, canvas.fade(['#5aa9ff', '#7fd0ff'], 'right')) +
          line('M-146-16H-8M-146 14H-30M-146 44H-60', '#d9dfea', 13) +
          rect(28, -70, 116, 136, 14, '#eaf3ff') +
          canvas.within('M28-70H144V66H28Z', group('translate(86 22) scale(.46)', portrait(canvas, 'identity').drawing)),
      ) +
      group(
        'translate(548 206)',
        path('M0-56L48-38V4Q46 42 0 62Q-46 42-48 4V-38Z', canvas.vinyl('#2fc58a'), 'stroke="#fff" stroke-width="8"') +
          line('M-20 2L-5 17L22-14', '#fff', 10),
      ),
  )
}

/** Somebody who shows the way: another one at each step. */
function guide(key: string): string {
  // The whole key is the seed, so "guide-1" and "guide-2" ask for different portraits. The
  // portrait has to be made first, because the circle behind it takes its colour from the look.
  const canvas = new Canvas()
  const { look, drawing } = portrait(canvas, key)
  return canvas.finish(160, 160, circle(80, 80, 78, tint(look.backdrop, 0.4)) + group('translate(80 92) scale(.6)', drawing))
}

/** Somebody who waits with you while a link or a poster is made. */
function waiting(): string {
  const canvas = new Canvas()
  // One round lasts 1.2 seconds: up by 16 in the first 0.3, down again by 0.6, then rest for the
  // other half. The three dots start at 0, 0.16 and 0.32 seconds, which makes a wave.
  const hop = (place: number) =>
    `<animate attributeName="cy" values="222;206;222;222" keyTimes="0;.25;.5;1" begin="${place * 0.16}s" dur="1.2s" repeatCount="indefinite"/>`
  // Takes colour and place in the order in which `map` passes element and index. The dots stand at
  // x 96, 120 and 144, centred under the portrait at 120.
  const dot = (colour: string, place: number) =>
    `<circle cx="${96 + 24 * place}" cy="222" r="8" fill="${colour}">${hop(place)}</circle>`
  return canvas.finish(
    240,
    240,
    circle(120, 96, 88, canvas.fade(['#fff0ec', '#ffdcd2'])) +
      sparkle(206, 36, 14, '#ffc46b') +
      sparkle(30, 60, 10, '#ffb3a6') +
      group('translate(120 112) scale(.5)', portrait(canvas, 'waiting').drawing) +
      ['#ff4544', '#ff8a2a', '#ffc46b'].map(dot).join(''),
  )
}

/**
 * Holds functions, so loading the module draws nothing and a request draws one picture.
 */
const PICTURES = new Map<string, () => string>([
  ['login', login],
  ['welcome', welcome],
  ['agreement', agreement],
  ['safety', safety],
  ['gains', gains],
  ['success', outcome('#2fc58a', 'M64 92L83 111L118 72')],
  ['fail', outcome('#ff6a5c', 'M68 68L112 112M112 68L68 112')],
  ['groups', groups],
  ['waiting', waiting],
  ['phone', phoneBound],
  ['identity', identity],
])

/**
 * A long stroke above and one of length 1 below, which at a width of 13 looks like the dot of an
 * exclamation mark. It is the fallback, so it stays outside the table.
 */
const surprise = outcome('#ffb52e', 'M90 60V96M90 118V119')

/** What the app's own prompts show. */
export const drawPrompt = (key: string): string => (key.startsWith('guide-') ? guide(key) : (PICTURES.get(key) ?? surprise)())
