/*
 * Draws the red packet pictures as SVG strings, each on a new canvas that the chosen function
 * paints and finishes. The packet and coin helpers return loose markup, so the larger pictures
 * place them freely among characters and words. Order in the markup is depth: what is joined later
 * lies on top. The wall and the poster ask for their two friends by the same two seeds.
 */
import { character } from './figure/figure'
import { Canvas, OUTLINED, circle, ellipse, group, path, rect, sparkle, star, text } from './svg'

/**
 * Drawn round its own middle at 84 by 108, then scaled, turned and moved, in that order, so x and
 * y stay the middle whatever the size. The poster's size of 3 makes it 252 by 324.
 */
const packet = (canvas: Canvas, x: number, y: number, size: number, turn: number) =>
  group(
    `translate(${x} ${y}) rotate(${turn}) scale(${size})`,
    rect(-42, -54, 84, 108, 12, canvas.fade(['#ff6650', '#c9161f']), 'stroke="#ffd98a" stroke-width="3"') +
      path('M-42-42Q-42-54-30-54H30Q42-54 42-42V-14Q0 22-42-14Z', '#ff8a6b') +
      circle(0, 2, 17, canvas.vinyl('#ffd25a')) +
      text(0, 10, 22, '#b0530a', '福', 'text-anchor="middle" font-weight="800"'),
  )

/**
 * The radius is applied to the circles and not as a scale, so the inner ring stays 3 units wide on
 * a coin of 13 as on one of 30.
 */
const coin = (canvas: Canvas, x: number, y: number, r: number) =>
  circle(x, y, r, canvas.vinyl('#ffc53d')) + circle(x, y, r * 0.68, 'none', 'stroke="#d98a1a" stroke-width="3" opacity=".7"')

/** What lies over the upper part of a wall: packets that rain on two friends. */
function wall(canvas: Canvas): string {
  return canvas.finish(
    750,
    520,
    circle(375, 300, 290, '#fff', 'opacity=".09"') +
      circle(375, 300, 200, '#fff', 'opacity=".1"') +
      packet(canvas, 84, 290, 0.8, -18) +
      packet(canvas, 664, 300, 0.9, 16) +
      packet(canvas, 196, 330, 0.6, 12) +
      packet(canvas, 560, 340, 0.6, -14) +
      coin(canvas, 148, 236, 18) +
      coin(canvas, 606, 232, 16) +
      coin(canvas, 42, 200, 15) +
      group('translate(300 448) scale(.72)', character(canvas, 'packet giver').drawing) +
      group('translate(452 448) scale(.72)', character(canvas, 'packet friend').drawing) +
      text(375, 188, 78, canvas.fade(['#fffbe0', '#ffd75e']), '好友红包墙', `${OUTLINED} stroke="#a3121e" stroke-width="14"`) +
      text(375, 238, 29, '#fff', '邀好友 拆红包 拿公仔', `${OUTLINED} stroke="#a3121e" stroke-width="6"`) +
      sparkle(690, 214, 16, '#fff3b8') +
      star(120, 168, 12, '#ffe07a'),
  )
}

function poster(canvas: Canvas): string {
  return canvas.finish(
    600,
    600,
    rect(0, 0, 600, 600, 0, canvas.fade(['#f4503c', '#c9161f'])) +
      circle(300, 330, 250, '#fff', 'opacity=".1"') +
      ellipse(300, 556, 230, 22, '#8a0d16', 'opacity=".5"') +
      packet(canvas, 300, 300, 3, -5) +
      group('translate(120 560) scale(.9)', character(canvas, 'packet giver').drawing) +
      group('translate(482 560) scale(.9)', character(canvas, 'packet friend').drawing) +
      coin(canvas, 90, 120, 30) +
      coin(canvas, 520, 90, 24) +
      sparkle(470, 190, 24, '#fff3b8'),
  )
}

/** An open packet whose coins jump out. */
function unlocked(canvas: Canvas): string {
  const jumping: [number, number, number][] = [
    [150, 96, 20],
    [210, 52, 26],
    [270, 82, 18],
    [316, 40, 22],
    [104, 50, 14],
    [352, 108, 15],
  ]
  // The packet comes in two parts with the slip between them: first the dark back with its raised
  // flap, then the slip, then the front. The front's upper edge dips from y 128 at the sides to
  // 190 in the middle, so it hides the slip's lower corners, from about y 143 at its sides, and
  // leaves the character on it readable.
  return canvas.finish(
    440,
    260,
    circle(220, 130, 124, '#ffd25a', 'opacity=".22"') +
      circle(220, 130, 88, '#ffd25a', 'opacity=".26"') +
      path('M140 128L220 66L300 128V236Q300 248 288 248H152Q140 248 140 236Z', '#b3121d') +
      rect(160, 92, 120, 90, 10, canvas.fade(['#fffbe0', '#ffe08a'])) +
      text(220, 146, 44, '#c9161f', '福', 'text-anchor="middle" font-weight="800"') +
      path('M140 128L220 190L300 128V236Q300 248 288 248H152Q140 248 140 236Z', canvas.fade(['#ff6650', '#c9161f'])) +
      jumping.map(([x, y, r]) => coin(canvas, x, y, r)).join('') +
      sparkle(76, 120, 14, '#ffb03a') +
      sparkle(380, 60, 16, '#ffb03a'),
  )
}

/** Lies behind words: only its edges are drawn on. */
function contact(canvas: Canvas): string {
  // The middle stays free for the words. The upper curve comes down to y 83 at its deepest and the
  // lower one rises to 719, while the coins keep within about 50 units of the sides.
  return canvas.finish(
    600,
    800,
    rect(0, 0, 600, 800, 0, canvas.fade(['#fffaf0', '#ffeed2'])) +
      path('M0 0H600V46Q300 120 0 46Z', '#ffdfae', 'opacity=".6"') +
      path('M0 800H600V748Q300 690 0 748Z', '#ffdfae', 'opacity=".6"') +
      coin(canvas, 34, 96, 16) +
      coin(canvas, 566, 120, 20) +
      coin(canvas, 30, 560, 13) +
      coin(canvas, 572, 600, 15),
  )
}

const drawings: Record<string, (canvas: Canvas) => string> = { poster, unlocked, contact }

/**
 * The wall is missing from the table on purpose of the lookup: "wall" and unknown or inherited
 * names all take the same fallback.
 */
export const drawRedPackets = (name: string): string => (Object.hasOwn(drawings, name) ? drawings[name] : wall)(new Canvas())
