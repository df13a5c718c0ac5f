/*
 * Draws a banner of 750 by 440 and three icons of 64 by 64 as SVG text. A name picks the drawing
 * function, which gets a fresh Canvas; shapes are joined as strings while the Canvas collects
 * their gradients, and finish puts both together. A name that isn't in the table gets the banner.
 */
import { tint } from './colour'
import { character } from './figure/figure'
import { confetti } from './quiz'
import { Canvas, OUTLINED, circle, ellipse, group, line, path, rect, star, text } from './svg'

/**
 * Stacked from the bottom up, 13 apart, so that a later coin covers part of the one before: six at
 * y = 420 end at 355.
 */
const coins = (canvas: Canvas, x: number, y: number, count: number) =>
  Array.from({ length: count }, (_, index) =>
    group(
      `translate(${x} ${y - index * 13})`,
      ellipse(0, 6, 44, 13, '#c47a12') +
        ellipse(0, 0, 44, 13, canvas.fade(['#fff1b0', '#ffc53d'], 'slant'), 'stroke="#e89a1c" stroke-width="2"'),
    ),
  ).join('')

/** Somebody on top of what was spent. */
function head(canvas: Canvas): string {
  // The outline is painted beneath the fill, so 7 of its 14 units show. The spacing after the last
  // letter counts as width too: hence the title's x of 379, half of 8 to the right of the middle.
  const title = `${OUTLINED} letter-spacing="8" stroke="#1d2f8f" stroke-width="14"`
  return canvas.finish(
    750,
    440,
    rect(0, 0, 750, 440, 0, canvas.fade(['#2440c8', '#4a6cf5', '#7fa2ff'])) +
      path('M120 0L-20 440H250ZM630 0L500 440H770Z', canvas.fade(['#ffffff4d', '#ffffff00'])) +
      circle(375, 330, 190, '#fff', 'opacity=".13"') +
      confetti(canvas, 'turnover', 46, 750, 280) +
      text(379, 104, 78, '#ffe27a', '流水抽奖', title) +
      text(375, 152, 27, '#fff', '逛得开心，第二天还有惊喜', 'text-anchor="middle" font-weight="600"') +
      ellipse(375, 430, 330, 26, '#1d2f8f', 'opacity=".35"') +
      coins(canvas, 150, 420, 6) +
      coins(canvas, 236, 428, 3) +
      coins(canvas, 600, 420, 8) +
      coins(canvas, 514, 428, 4) +
      group('translate(375 426) scale(.76)', character(canvas, 'turnover star').drawing),
  )
}

const trophy = (canvas: Canvas) =>
  canvas.finish(
    64,
    64,
    line('M16 14H6Q6 30 20 32M48 14H58Q58 30 44 32', '#ffc53d', 5) +
      path('M14 8H50V26Q50 44 32 46Q14 44 14 26Z', canvas.fade(['#ffe27a', '#ff9f2e'], 'slant')) +
      rect(28, 44, 8, 10, 0, '#f0922a') +
      rect(18, 52, 28, 8, 3, '#e3413a') +
      star(32, 26, 8, '#fff'),
  )

/**
 * The upper point reaches 24 up to y = 10, the lower ones about 19 down to 53, so a centre at 34
 * looks like the middle of 64.
 */
const starIcon = (canvas: Canvas) => canvas.finish(64, 64, star(32, 34, 24, canvas.fade(['#ffe27a', '#ff9f2e'])))

const rules = (canvas: Canvas) =>
  canvas.finish(
    64,
    64,
    rect(12, 8, 40, 50, 7, canvas.fade([tint('#4a6cf5', 0.4), '#4a6cf5'])) + line('M22 22H42M22 33H42M22 44H34', '#fff', 4.5),
  )

const pictures: Record<string, (canvas: Canvas) => string> = { head, trophy, star: starIcon, rules }

/** What stands around the ranking of those who spend most. */
export const drawTurnover = (name: string): string => (Object.hasOwn(pictures, name) ? pictures[name] : head)(new Canvas())
