/*
 * Draws a 750 by 260 SVG band for one wallet; a name without a colour set of its own, such as
 * "gold", gets the one for beans.
 */
import { Canvas, circle, group, path, rect, sparkle } from './svg'

const looks: Record<string, string[]> = {
  beans: ['#d42322', '#d4450f', '#c26600'],
  points: ['#b45400', '#bf6400', '#c97a08'],
  coins: ['#6a5cff', '#8f6bff', '#c256ff'],
}

/** The band behind what a wallet holds, with its coins falling in. */
export function drawPurse(name: string): string {
  const canvas = new Canvas()
  const coin =
    circle(0, 0, 40, canvas.vinyl('#ffcf4a')) +
    circle(0, 0, 29, 'none', 'stroke="#e09a1a" stroke-width="4"') +
    path('M-13-12L0 14L13-12', 'none', 'stroke="#e09a1a" stroke-width="7" stroke-linecap="round" stroke-linejoin="round"')
  // The tilt is x modulo 40, so the coin at 686 leans by 6 degrees while those at 640, 560 and 480
  // stay upright.
  const coins = [
    [640, 70, 1.1],
    [560, 150, 0.8],
    [686, 188, 1.3],
    [480, 58, 0.5],
  ].map(([x, y, size]) => group(`translate(${x} ${y}) rotate(${x % 40}) scale(${size})`, coin))
  return canvas.finish(
    750,
    260,
    rect(0, 0, 750, 260, 0, canvas.fade(looks[name] ?? looks.beans, 'slant')) +
      path('M0 200Q150 120 340 180T750 140V260H0Z', '#fff', 'opacity=".12"') +
      coins.join('') +
      sparkle(600, 30, 10, '#fff3b8') +
      sparkle(420, 120, 7, '#fff3b8'),
  )
}
