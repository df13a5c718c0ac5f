/*
 * Draws a decorated ring for an avatar as a picture of 160 × 160. The name picks a function from a
 * table, which joins a ring with ornaments, and the canvas that supplied its paints also finishes
 * the picture. Ornaments are drawn upright around 0,0 and moved into place by groups.
 */
import type { FrameLook } from '../world/people/frames'
import { Canvas, circle, group, path, sparkle, star } from './svg'

const MIDDLE = 80
/** The avatar lies within it. */
const RADIUS = 66

/** Puts a part, drawn upright around 0,0, along the ring between two angles. */
function around(part: string, count: number, from: number, to: number): string {
  // Both ends get a part, so `count` must be at least 2: with 1 the division is 0 / 0. Seven from
  // 100 to 260 stand at 100, 126.7, 153.3 and so on.
  return Array.from({ length: count }, (_, index) => {
    const angle = from + ((to - from) * index) / (count - 1)
    // Transforms apply from right to left: up by 66, turned, then moved to the middle. So 0 is the
    // top and angles run clockwise.
    return group(`translate(${MIDDLE} ${MIDDLE}) rotate(${+angle.toFixed(1)}) translate(0 ${-RADIUS})`, part)
  }).join('')
}

const ring = (canvas: Canvas, colours: string[], width = 6) =>
  circle(MIDDLE, MIDDLE, RADIUS, 'none', `stroke="${canvas.fade(colours, 'slant')}" stroke-width="${width}"`)

const flower = (petal: string, heart: string) =>
  [0, 72, 144, 216, 288].map((angle) => group(`rotate(${angle})`, path('M0 0C-7-4-6-13 0-11C6-13 7-4 0 0Z', petal))).join('') +
  circle(0, 0, 3, heart)

const ear = (canvas: Canvas) =>
  path('M-17 10C-20-12-12-22-6-20C4-16 14-2 17 10Z', canvas.vinyl('#5a4a78')) +
  path('M-9 5C-10-7-7-12-4-11C2-8 7 0 9 5Z', '#ffb3cf')

const looks: Record<FrameLook, (canvas: Canvas) => string> = {
  blossom: (canvas) =>
    ring(canvas, ['#ffd3e2', '#ff8fb5']) +
    around(group('scale(1.15)', flower('#ff9fc0', '#ffe27a')), 7, 100, 260) +
    around(group('scale(.8)', flower('#ffd0df', '#ffc44d')), 2, 25, 50),
  clouds: (canvas) =>
    ring(canvas, ['#d6f0ff', '#8cc8ff']) +
    canvas.repeated(path('M-16 8A9 9 0 0 1-12-7A11 11 0 0 1 8-9A9 9 0 0 1 15 8Z', canvas.vinyl('#cbe6ff')), [
      [28, 118],
      [132, 118],
      [56, 142],
      [104, 142],
      [80, 147],
    ]) +
    sparkle(34, 30, 9, '#ffe27a') +
    sparkle(124, 26, 7, '#ffe27a'),
  // Angles may pass 360: the stars stand at 290, 325, 360, 395 and 430, an arc across the top.
  stars: (canvas) =>
    ring(canvas, ['#7b6bff', '#312a80'], 8) +
    around(star(0, 0, 8, '#ffe27a'), 5, 290, 430) +
    around(circle(0, 0, 2.5, '#ffffff'), 9, 90, 270),
  // The ears come before the ring, which covers their lower edge.
  ears: (canvas) =>
    group('translate(40 26) rotate(-24)', ear(canvas)) +
    group('translate(120 26) rotate(24) scale(-1 1)', ear(canvas)) +
    ring(canvas, ['#8d78b8', '#4c3d6b'], 7) +
    group('translate(80 146)', flower('#ffb3cf', '#ffffff')),
  crown: (canvas) =>
    ring(canvas, ['#fff0a8', '#f0a62c', '#ffe08a'], 8) +
    group(
      'translate(80 14)',
      path(
        'M-24 12L-28-8L-13 0L0-14L13 0L28-8L24 12Z',
        canvas.fade(['#ffe98f', '#f0a62c']),
        'stroke="#b86a12" stroke-width="2"',
      ) +
        circle(0, 4, 4, '#f0479a') +
        circle(-15, 6, 3, '#4fa9ff') +
        circle(15, 6, 3, '#4fa9ff'),
    ) +
    sparkle(140, 110, 8, '#fff3b8'),
  flame: (canvas) =>
    around(path('M-10 3C-14-6-3-8-3-14C6-11 12-4 9 3Z', canvas.fade(['#ffe27a', '#ff7a1c', '#e0263c'])), 11, 70, 290) +
    ring(canvas, ['#ffcf4a', '#ff5a2c'], 7),
}

/** What is worn around an avatar: the middle stays open. */
export function drawFrame(look: string): string {
  const canvas = new Canvas()
  // An own key is required, so an inherited name such as "toString" gets the blossoms too, like
  // any unknown one.
  const draw = Object.hasOwn(looks, look) ? looks[look as FrameLook] : looks.blossom
  return canvas.finish(160, 160, draw(canvas))
}
