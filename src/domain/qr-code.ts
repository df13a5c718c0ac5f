import { encode } from 'uqr'
import type { Tile } from './mosaic'

/** Light places around the code, without which scanners don't find it. */
const MARGIN = 3

/** The dark places of a QR code that fills a square, a strip for each run; every place is a whole number of units wide. */
export function codeTiles(text: string, { x, y, width }: Tile): Tile[] {
  const { data, size } = encode(text, { ecc: 'M', border: MARGIN })
  const unit = Math.max(1, Math.floor(width / size))
  const start = Math.floor((width - unit * size) / 2)
  return data.flatMap((line, row) =>
    line.flatMap((dark, column) => {
      if (!dark || line[column - 1]) return []
      const end = line.indexOf(false, column)
      const length = (end < 0 ? size : end) - column
      return [{ x: x + start + column * unit, y: y + start + row * unit, width: length * unit, height: unit }]
    }),
  )
}
