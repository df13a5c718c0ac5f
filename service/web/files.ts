import { drawPicture } from '../pictures/index'
import type { World } from '../world/index'
import { posterPicture } from './posters'
import { playTune } from './sounds'

const DAY = 'max-age=86400'
/** Opened as a page of its own, a file runs nothing; one that somebody has sent is not even a page of ours. */
const NO_SCRIPTS = "script-src 'none'"
const SENT = "default-src 'none'; sandbox"

/** A file whose type is settled: browsers don't look for another one in it. */
const file = (body: BodyInit, type: string, { keep = DAY, policy = NO_SCRIPTS } = {}) =>
  new Response(body, {
    headers: {
      'Content-Type': type,
      'Cache-Control': keep,
      'X-Content-Type-Options': 'nosniff',
      'Content-Security-Policy': policy,
    },
  })

const PIECE = 128 * 1024

/** A large file as far as somebody has read it: `Blob.stream` would copy all of it at once for everybody who asks. */
function piecesOf(large: Blob): ReadableStream<Uint8Array<ArrayBuffer>> {
  let read = 0
  return new ReadableStream({
    async pull(reader) {
      if (read >= large.size) return reader.close()
      reader.enqueue(new Uint8Array(await large.slice(read, (read += PIECE)).arrayBuffer()))
    },
  })
}

/** Pictures that people have sent, posters that were made for them, and everything that the shop draws itself. */
export async function picture(world: World, { pathname, search }: URL): Promise<Response> {
  const upload = world.uploads.get(pathname)?.file
  if (upload) return file(piecesOf(upload), upload.type, { policy: SENT })
  const svg = 'image/svg+xml; charset=utf-8'
  const poster = posterPicture(world, pathname)
  return poster ? file(await poster, svg, { keep: 'no-store' }) : file(drawPicture(pathname.slice(5) + search), svg)
}

const tunes = new Map<string, Uint8Array<ArrayBuffer>>()

/** The music of a series. Composing it takes a while: each is composed once. */
export function sound(world: World, address: string): Response {
  const series = world.series.find(({ id, music }) => music && address === `/sound/${id}.wav`)
  if (!series) return new Response(null, { status: 404 })
  const tune = tunes.get(address) ?? playTune(address)
  tunes.set(address, tune)
  return file(tune, 'audio/wav')
}
