/*
 * Draws three invitation pictures, each on a canvas of its own: a head without a ground, a ticket,
 * and a card that also stands in for any name not in the table. Head and card place the same group
 * of two friends, a gift and a heart by moving and scaling it as a whole. The ticket asks for the
 * host with the same seed as that group.
 */
import { character } from './figure/figure'
import { Canvas, OUTLINED, circle, group, heart, line, path, rect, sparkle, star, text } from './svg'

/**
 * Drawn around its own origin, with the box ending 36 below it. At y 336 and size 1 it therefore
 * ends at 372, the height to which both friends are moved, and all three share one floor.
 */
const gift = (canvas: Canvas, x: number, y: number, size: number) =>
  group(
    `translate(${x} ${y}) scale(${size})`,
    rect(-44, -30, 88, 66, 8, canvas.fade(['#ffd76b', '#f5a52e'])) +
      rect(-50, -48, 100, 24, 7, canvas.fade(['#ffe79a', '#ffc34d'])) +
      rect(-8, -48, 16, 84, 0, '#f0503c') +
      line('M0-48Q-30-50-26-66T0-48Q30-50 26-66T0-48', '#f0503c', 8),
  )

const friends = (canvas: Canvas) =>
  group('translate(212 372) scale(.86)', character(canvas, '云朵兔 host').drawing) +
  group('translate(540 372) scale(.86)', character(canvas, '泡芙狐 guest').drawing) +
  gift(canvas, 376, 336, 1) +
  heart(376, 226, 20, '#ff6a7f')

/** Over a campaign's own colours. */
function head(canvas: Canvas): string {
  // The friends stand at 62 + 372 * .84, about 374, just above the lower edge at 380; a larger
  // scale needs a smaller shift.
  return canvas.finish(
    750,
    380,
    circle(375, 330, 250, '#fff', 'opacity=".16"') +
      group('translate(54 62) scale(.84)', friends(canvas)) +
      text(330, 96, 72, canvas.fade(['#fffdf0', '#ffe28a']), '邀好友 领好礼', `${OUTLINED} stroke="#c2331a" stroke-width="13"`) +
      text(330, 144, 28, '#fff', '你有礼，朋友也有礼', `${OUTLINED} stroke="#c2331a" stroke-width="6"`) +
      sparkle(84, 150, 20, '#fff') +
      star(668, 186, 14, '#fff3b8'),
  )
}

function card(canvas: Canvas): string {
  return canvas.finish(
    750,
    600,
    rect(0, 0, 750, 600, 0, canvas.fade(['#ff7a59', '#ffc38a'])) +
      circle(375, 400, 300, '#fff', 'opacity=".16"') +
      path('M0 520Q375 440 750 520V600H0Z', '#fff', 'opacity=".3"') +
      group('translate(0 150)', friends(canvas)) +
      text(375, 126, 78, '#fff', '邀好友 领好礼', `${OUTLINED} stroke="#c2331a" stroke-width="13"`),
  )
}

/** One for whoever types a friend's code; two in a row look like two tickets. */
function ticket(canvas: Canvas): string {
  // The notches are half circles of radius 28 from y 92 to 148, centred on half the height, 120.
  // Their sweep flag of 0 bends them inwards; with 1 they would bulge out of the picture.
  return canvas.finish(
    702,
    240,
    path(
      'M24 0H678Q702 0 702 24V92A28 28 0 0 0 702 148V216Q702 240 678 240H24Q0 240 0 216V148A28 28 0 0 0 0 92V24Q0 0 24 0Z',
      canvas.fade(['#ff6a4d', '#ffab5c'], 'slant'),
    ) +
      line('M470 24V216', '#fff', 4, 'stroke-dasharray="2 16" opacity=".8"') +
      text(48, 108, 56, '#fff', '好友见面礼', 'font-weight="900"') +
      text(50, 162, 27, '#fff3dd', '填写好友邀请码，礼券立刻到账', 'font-weight="500"') +
      group('translate(588 232) scale(.62)', character(canvas, '云朵兔 host').drawing) +
      sparkle(500, 56, 15, '#fff'),
  )
}

const pictures: Record<string, (canvas: Canvas) => string> = { head, ticket }

/**
 * Object.hasOwn keeps a name such as "constructor" from fetching an inherited function; it gets
 * the card instead.
 */
export const drawInvitation = (name: string): string => (Object.hasOwn(pictures, name) ? pictures[name] : card)(new Canvas())
