import { character } from './figure/figure'
import { Canvas, circle, group, heart, line, path, rect, sparkle, star, text } from './svg'

const LETTERS = 'text-anchor="middle" font-weight="900" stroke-linejoin="round" paint-order="stroke"'

const gift = (canvas: Canvas, x: number, y: number, size: number) =>
  group(
    `translate(${x} ${y}) scale(${size})`,
    rect(-44, -30, 88, 66, 8, canvas.fade(['#ffd76b', '#f5a52e'])) +
      rect(-50, -48, 100, 24, 7, canvas.fade(['#ffe79a', '#ffc34d'])) +
      rect(-8, -48, 16, 84, 0, '#f0503c') +
      line('M0-48Q-30-50-26-66T0-48Q30-50 26-66T0-48', '#f0503c', 8),
  )

const friends = (canvas: Canvas) =>
  group('translate(212 372) scale(.86)', character(canvas, 'invitation host').drawing) +
  group('translate(540 372) scale(.86)', character(canvas, 'invitation guest').drawing) +
  gift(canvas, 376, 336, 1) +
  heart(376, 226, 20, '#ff6a7f')

/** Over a campaign's own colours. */
function head(canvas: Canvas): string {
  return canvas.finish(
    750,
    380,
    circle(375, 330, 250, '#fff', 'opacity=".16"') +
      friends(canvas) +
      text(330, 96, 72, canvas.fade(['#fffdf0', '#ffe28a']), '邀好友 领好礼', `${LETTERS} stroke="#c2331a" stroke-width="13"`) +
      text(330, 144, 28, '#fff', '你有礼，朋友也有礼', `${LETTERS} stroke="#c2331a" stroke-width="6"`) +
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
      text(375, 126, 78, '#fff', '邀好友 领好礼', `${LETTERS} stroke="#c2331a" stroke-width="13"`),
  )
}

export const drawInvitation = (name: string): string => (name === 'head' ? head : card)(new Canvas())
