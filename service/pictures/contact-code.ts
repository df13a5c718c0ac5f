/*
 * Turns a name, cut to sixty characters, into a chat address and draws that as a QR code of dark
 * tiles on white.
 */
import { codeTiles } from '../../src/domain/qr-code'
import { Canvas, rect } from './svg'

const SIDE = 480
const BORDER = 24
const LONGEST = 60

/** The code by which WeChat finds somebody. */
export function drawContactCode(name: string): string {
  // Leaves 480 - 48 = 432 for the tiles.
  const place = { x: BORDER, y: BORDER, width: SIDE - 2 * BORDER, height: SIDE - 2 * BORDER }
  const tiles = codeTiles(`weixin://dl/chat?${name.slice(0, LONGEST)}`, place).map(({ x, y, width, height }) =>
    rect(x, y, width, height, 0, '#1d1d1f'),
  )
  return new Canvas().finish(SIDE, SIDE, rect(0, 0, SIDE, SIDE, 24, '#ffffff') + tiles.join(''))
}
