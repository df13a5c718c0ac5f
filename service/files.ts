import { drawPicture } from './pictures/index'
import { posterPicture } from './posters'
import { playTune } from './sounds'
import type { World } from './world/index'

const DAY = 'max-age=86400'

/** A file whose type is settled, and which is no page of ours even when it is opened as one. */
const file = (body: BodyInit, type: string, keep = DAY) =>
  new Response(body, {
    headers: {
      'Content-Type': type,
      'Cache-Control': keep,
      'X-Content-Type-Options': 'nosniff',
      'Content-Security-Policy': "default-src 'none'; img-src data:; style-src 'unsafe-inline'; sandbox",
    },
  })

/** Pictures that people have sent, posters that were made for them, and everything that the shop draws itself. */
export async function picture(world: World, { pathname, search }: URL): Promise<Response> {
  const upload = world.uploads.get(pathname)
  if (upload) return file(upload, upload.type)
  const svg = 'image/svg+xml; charset=utf-8'
  const poster = posterPicture(world, pathname)
  return poster ? file(await poster, svg, 'no-store') : file(drawPicture(pathname.slice(5) + search), svg)
}

export const sound = (address: string): Response => file(playTune(address), 'audio/wav')
