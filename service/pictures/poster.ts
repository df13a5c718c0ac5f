/*
 * Paints the parts of a poster in the order of the list, so a later part covers an earlier one,
 * and joins them into one SVG of the poster's size. Texts, colours and picture sources are escaped
 * on their way into the markup. The caller has to collect the pictures beforehand, as nothing is
 * fetched here.
 */
import { posterSize, type PosterPart } from '../../src/domain/poster'
import { Canvas, escapeText, path, rect, text } from './svg'

const anchors = { left: 'start', center: 'middle', right: 'end' }
/**
 * Goes clockwise from the end of the first corner. `2 * radius - width` is the top edge backwards:
 * a width of 100 and a radius of 10 give h80 and later h-80. A radius of 0 leaves a plain
 * rectangle.
 */
const outline = (x: number, y: number, width: number, height: number, radius: number) =>
  `M${x + radius} ${y}h${width - 2 * radius}a${radius} ${radius} 0 0 1 ${radius} ${radius}v${height - 2 * radius}a${radius} ${radius} 0 0 1-${radius} ${radius}h${2 * radius - width}a${radius} ${radius} 0 0 1-${radius}-${radius}v${2 * radius - height}a${radius} ${radius} 0 0 1 ${radius}-${radius}z`

/** Paints a poster. `pictures` holds every picture on it as a data address: an SVG that is shown as a picture loads nothing. */
export function drawPoster(parts: PosterPart[], pictures: Map<string, string>): string {
  const canvas = new Canvas()
  const painted = parts.map((part) => {
    if (part.kind === 'text') {
      const { x, y, size, color, bold, struck, align = 'left' } = part
      const looks = `text-anchor="${anchors[align]}"${bold ? ' font-weight="600"' : ''}${struck ? ' text-decoration="line-through"' : ''}`
      return text(x, y, size, escapeText(color), escapeText(part.text), looks)
    }
    const { x, y, width, height } = part
    // All dark tiles become one path of many closed pieces, which needs one element instead of one
    // for each tile.
    if (part.kind === 'code')
      return path(part.dark.map((tile) => `M${tile.x} ${tile.y}h${tile.width}v${tile.height}h-${tile.width}z`).join(''), '#000')
    const radius = part.radius ?? 0
    if (part.kind === 'picture') {
      const source = pictures.get(part.source)
      // A picture that is missing from the map leaves a pale box of the same place and shape, and
      // the rest of the poster is still painted.
      if (!source) return rect(x, y, width, height, radius, '#f2f2f4')
      // "slice" fills the whole box and cuts off what sticks out, without distorting the picture.
      const picture = `<image href="${escapeText(source)}" x="${x}" y="${y}" width="${width}" height="${height}" preserveAspectRatio="xMidYMid slice"/>`
      return canvas.within(outline(x, y, width, height, radius), picture)
    }
    const box = rect(x, y, width, height, radius, escapeText(part.fill))
    // The second box lays white over the fill, from fully clear to 60 percent (99 in hex is 153 of
    // 255).
    return part.fades ? box + rect(x, y, width, height, radius, canvas.fade(['#ffffff00', '#ffffff99'], 'slant')) : box
  })
  return canvas.finish(posterSize.width, posterSize.height, painted.join(''))
}
