/*
 * Draws a title and a slogan over four friends, whose looks are seeded with the title and a number
 * from 1 to 4, so another title brings other friends.
 */
import { character, companion, portrait } from './figure/figure'
import { Canvas, OUTLINED, escapeText, group, heart, path, sparkle, star, text } from './svg'

/** The head of a nine-grid lottery, on no ground: its name between friends who wait for their turn. "name|slogan". */
export function drawNineGrid(key: string): string {
  const canvas = new Canvas()
  // Both parts are escaped before they enter the markup. Without a "|" the slogan is empty, and
  // whatever follows a second "|" is dropped.
  const [name, slogan = ''] = key.split('|').map(escapeText)
  // Only the look of the portrait is used and its drawing is left out; `companion` makes the
  // smaller friend from that look.
  const friend = (place: number) => companion(canvas, portrait(canvas, `${name} ${place}`).look)
  return canvas.finish(
    750,
    400,
    path('M60 330Q375 230 690 330L640 400H110Z', '#fff', 'opacity=".14"') +
      group('translate(118 396) scale(.92)', character(canvas, `${name} 1`).drawing) +
      group('translate(632 396) scale(.92)', character(canvas, `${name} 2`).drawing) +
      group('translate(250 352) scale(.5)', friend(3)) +
      group('translate(500 352) scale(.5)', friend(4)) +
      text(375, 128, 84, canvas.fade(['#fffbe0', '#ffd75e']), name, `${OUTLINED} stroke="#a3121e" stroke-width="14"`) +
      text(375, 186, 32, '#fff', slogan, `${OUTLINED} stroke="#a3121e" stroke-width="6"`) +
      sparkle(90, 80, 22, '#fff3b8') +
      sparkle(560, 46, 16, '#fff') +
      star(196, 206, 13, '#ffe07a') +
      heart(566, 214, 13, '#ffd6dc'),
  )
}
