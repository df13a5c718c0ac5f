/*
 * Paints a poster from a flat list of parts and turns it into a PNG. The pictures are loaded
 * first, all together, and looked up by their source while painting, which then runs in one go
 * without waiting. A picture that can't be had leaves a grey place instead of spoiling the whole
 * poster.
 */
import { posterSize, type PosterPart, type TextPart } from '@/domain/poster'

const MISSING = '#f2f2f4'
const FONT = "'PingFang SC', 'Noto Sans CJK SC', 'Microsoft YaHei', sans-serif"

/**
 * Never rejects for a picture that fails to load or decode, but gives undefined; otherwise one bad
 * source would make Promise.all in loadPictures fail for all of them.
 */
async function load(source: string): Promise<HTMLImageElement | undefined> {
  if (!source) return undefined
  const picture = new Image()
  // Without leave of its host a picture would lock the canvas: such a one counts as missing.
  picture.crossOrigin = 'anonymous'
  picture.src = source
  return picture.decode().then(
    () => picture,
    () => undefined,
  )
}

/** Fills its place, cut at the longer sides. */
function drawPicture(
  context: CanvasRenderingContext2D,
  { x, y, width, height, radius = 0 }: Extract<PosterPart, { kind: 'picture' }>,
  picture?: HTMLImageElement,
): void {
  // A clip can only be narrowed, never widened, so without save and restore the parts painted
  // later would be cut to this place too.
  context.save()
  context.beginPath()
  context.roundRect(x, y, width, height, radius)
  context.clip()
  if (picture) {
    // The larger scale covers the place in both directions. A picture of 400 by 200 in a place of
    // 100 by 100 gets the scale 0.5, so a piece of 200 by 200 is cut out, starting 100 from the
    // left and 0 from the top.
    const scale = Math.max(width / picture.naturalWidth, height / picture.naturalHeight)
    const [cutWidth, cutHeight] = [width / scale, height / scale]
    const [left, top] = [(picture.naturalWidth - cutWidth) / 2, (picture.naturalHeight - cutHeight) / 2]
    context.drawImage(picture, left, top, cutWidth, cutHeight, x, y, width, height)
  } else {
    context.fillStyle = MISSING
    context.fillRect(x, y, width, height)
  }
  context.restore()
}

function drawBox(
  context: CanvasRenderingContext2D,
  { x, y, width, height, fill, fades, radius = 0 }: Extract<PosterPart, { kind: 'box' }>,
): void {
  context.beginPath()
  context.roundRect(x, y, width, height, radius)
  context.fillStyle = fill
  context.fill()
  if (!fades) return
  // The path from above is still the current one, so the second fill lays the light over the same
  // rounded box: clear at the top left, 60% white at the bottom right.
  const light = context.createLinearGradient(x, y, x + width, y + height)
  light.addColorStop(0, '#ffffff00')
  light.addColorStop(1, '#ffffff99')
  context.fillStyle = light
  context.fill()
}

function drawText(context: CanvasRenderingContext2D, { text, x, y, size, color, bold, struck, align = 'left' }: TextPart): void {
  context.font = `${bold ? 600 : 400} ${size}px ${FONT}`
  context.fillStyle = color
  context.textAlign = align
  context.fillText(text, x, y)
  // y is the baseline, so the stroke lies above it: for size 28 it is 9.8 higher and 2 thick. The
  // width is measured with the font set above.
  if (struck) context.fillRect(x, y - size * 0.35, context.measureText(text).width, size / 14)
}

export type Pictures = Map<string, HTMLImageElement | undefined>

/**
 * The set loads a source once, even if several parts show it. Missing ones stay in the map as
 * undefined.
 */
export async function loadPictures(parts: PosterPart[]): Promise<Pictures> {
  const sources = new Set(parts.flatMap((part) => (part.kind === 'picture' ? [part.source] : [])))
  return new Map(await Promise.all([...sources].map(async (source) => [source, await load(source)] as const)))
}

export function paintPoster(canvas: HTMLCanvasElement, parts: PosterPart[], pictures: Pictures): void {
  // Setting the size also empties a canvas and resets its state, so painting again on the same one
  // starts afresh.
  Object.assign(canvas, posterSize)
  const context = canvas.getContext('2d')
  if (!context) return
  // Later parts cover earlier ones, so the order of the list is the order of the layers.
  for (const part of parts) {
    if (part.kind === 'text') drawText(context, part)
    else if (part.kind === 'picture') drawPicture(context, part, pictures.get(part.source))
    else if (part.kind === 'code') {
      context.fillStyle = '#000000'
      for (const { x, y, width, height } of part.dark) context.fillRect(x, y, width, height)
    } else drawBox(context, part)
  }
}

/** A poster as a picture to show and to save. */
export async function posterPicture(parts: PosterPart[]): Promise<Blob> {
  const canvas = document.createElement('canvas')
  paintPoster(canvas, parts, await loadPictures(parts))
  // toBlob answers through a callback and gives null when no picture can be made, which becomes an
  // error below.
  const picture = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/png'))
  if (!picture) throw new Error('The poster could not be drawn')
  return picture
}
