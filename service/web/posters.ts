import type { PosterPart } from '../../src/domain/poster'
import { drawPicture } from '../pictures/index'
import { drawPoster } from '../pictures/poster'
import type { World } from '../world/index'

const LARGEST_PORTRAIT = 1024 * 1024
/** Bytes that are written at once; three of them make four letters. */
const CHUNK = 3 * 8192

async function dataAddress(world: World, source: string): Promise<string> {
  const { by, file } = world.uploads.get(source) ?? {}
  // Portraits are small. The merchant's pictures are there to be seen, whatever they weigh.
  if (!file || (file.size > LARGEST_PORTRAIT && !by?.isAdmin)) {
    const drawing = drawPicture(source.replace(/^\/img\//, ''))
    // A drawing inside a drawing decides by itself how it fills its place.
    return `data:image/svg+xml,${encodeURIComponent(drawing.replace('<svg', '<svg preserveAspectRatio="xMidYMid slice"'))}`
  }
  const bytes = new Uint8Array(await file.arrayBuffer())
  let text = ''
  for (let start = 0; start < bytes.length; start += CHUNK)
    text += btoa(String.fromCharCode(...bytes.subarray(start, start + CHUNK)))
  return `data:${file.type};base64,${text}`
}

async function draw(world: World, parts: PosterPart[]): Promise<string> {
  const sources = new Set(parts.flatMap((part) => (part.kind === 'picture' && part.source ? [part.source] : [])))
  const pictures = await Promise.all([...sources].map(async (source) => [source, await dataAddress(world, source)] as const))
  return drawPoster(parts, new Map(pictures))
}

/** The picture of a poster that was made for the address. */
export function posterPicture(world: World, address: string): Promise<string> | undefined {
  return world.posters.picture(address, (parts) => draw(world, parts))
}
