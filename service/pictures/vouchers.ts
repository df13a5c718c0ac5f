/*
 * Draws square pictures of a voucher: a ground that fades, a tilted shape and two sparkles. The
 * name picks a ground and a drawing function, and both work on one Canvas, so that the ids of
 * their gradients can't clash.
 */
import { Canvas, circle, group, line, path, rect, sparkle, star } from './svg'

/**
 * The places of the shape and the sparkles are written for 400, so they have to move along if this
 * changes.
 */
const SIZE = 400

/** Rights and money that have no shape of their own: a red packet, a film card, a coupon. */
const shapes: Record<string, { ground: string[]; draw: (canvas: Canvas) => string }> = {
  packet: {
    ground: ['#ffe9d6', '#ffd0b5'],
    // Order matters: the flap covers the body, and the seal at y = -12 covers the flap's tip,
    // which its curve brings down to -11.
    draw: (canvas) =>
      rect(-92, -122, 184, 244, 26, canvas.vinyl('#ee3b3b')) +
      path('M-92-96Q-92-122-66-122H66Q92-122 92-96V-46Q0 24-92-46Z', canvas.fade(['#ff6a55', '#e33434'])) +
      circle(0, -12, 42, canvas.vinyl('#ffcf5c')) +
      line('M-14-32L0-14L14-32M0-14V16M-14-8H14M-14 4H14', '#b8620c', 7),
  },
  film: {
    ground: ['#dff0ff', '#bcd9ff'],
    draw: (canvas) =>
      rect(-128, -84, 256, 168, 26, canvas.fade(['#5b7cff', '#8a5bff'], 'slant')) +
      canvas.repeated(
        rect(-8, -6, 16, 12, 4, '#ffffff', 'opacity=".55"'),
        [-96, -58, -20, 18, 56, 94].flatMap((x) => [
          [x, -64],
          [x, 64],
        ]),
      ) +
      circle(0, 0, 40, '#ffffff', 'opacity=".95"') +
      path('M-11-19L21 0L-11 19Z', '#6a5bff', 'stroke="#6a5bff" stroke-width="6" stroke-linejoin="round"'),
  },
  coupon: {
    ground: ['#fff3d6', '#ffe1a8'],
    // The arcs run against the clock, which makes them bite 24 into the left and right edges.
    // Round ends lengthen the dashes of the tear line from 2 to 7.
    draw: (canvas) =>
      path(
        'M-132-60Q-132-78-114-78H114Q132-78 132-60V-24A24 24 0 0 0 132 24V60Q132 78 114 78H-114Q-132 78-132 60V24A24 24 0 0 0-132-24Z',
        canvas.fade(['#ff5a4a', '#f39800'], 'slant'),
      ) +
      line('M-52-62V62', '#ffffff', 5, 'stroke-dasharray="2 16" opacity=".8"') +
      star(40, 0, 40, '#fff3b8'),
  },
}

export function drawVoucher(name: string): string {
  const { ground, draw } = shapes[name] ?? shapes.coupon
  const canvas = new Canvas()
  return canvas.finish(
    SIZE,
    SIZE,
    rect(0, 0, SIZE, SIZE, 0, canvas.fade(ground)) +
      group('translate(200 204) rotate(-7)', draw(canvas)) +
      sparkle(70, 84, 20, '#ffffff') +
      sparkle(336, 316, 16, '#ffffff'),
  )
}
