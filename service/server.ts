import { lookup } from 'mrmime'
import { readdirSync, readFileSync } from 'node:fs'
import { createServer, type Server } from 'node:http'
import { join } from 'node:path'
import { answerWith, openLiveChannel } from './http'
import { createService } from './index'

/** What has its content in its name stays with the phone; everything else is asked for each time. */
const KEPT = 'max-age=31536000, immutable'

/**
 * The files of some folders by their addresses, as they are now: whoever builds the app anew meanwhile takes nothing away from those
 * who have it open.
 */
function filesOf(folders: string[]): Map<string, { content: Buffer<ArrayBuffer>; headers: Record<string, string> }> {
  const entries = folders.flatMap((folder) =>
    readdirSync(folder, { recursive: true, withFileTypes: true })
      .filter((entry) => entry.isFile())
      .map((entry) => {
        const path = join(entry.parentPath, entry.name)
        const address = path.slice(join(folder, '/').length - 1).replaceAll('\\', '/')
        const headers = {
          'Content-Type': lookup(path) ?? 'application/octet-stream',
          'Cache-Control': address.startsWith('/assets/') ? KEPT : 'no-cache',
        }
        return [address, { content: readFileSync(path), headers }] as const
      }),
  )
  return new Map(entries)
}

/** Everybody's requests are answered by one process. Whoever sends many at once waits for their own, and others come in between. */
function takeTurns(): (line: string) => Promise<void> {
  const last = new Map<string, Promise<void>>()
  return async (line) => {
    const before = last.get(line)
    const turn = (async () => {
      await before
      await new Promise(setImmediate)
    })()
    last.set(line, turn)
    await turn
    if (last.get(line) === turn) last.delete(line)
  }
}

/** The built app in these folders, and the local service beside it. */
export function createShop(...folders: string[]): Server {
  const service = createService({ busy: true, myTurn: takeTurns() })
  const files = filesOf(folders)
  const answer = answerWith(async (request) => {
    const answering = service.fetch(request)
    if (answering) return answering
    const { pathname } = new URL(request.url)
    // The app has one page, whatever its address is.
    const file = files.get(pathname) ?? (/\.\w+$/.test(pathname) ? undefined : files.get('/index.html'))
    return file && new Response(file.content, { headers: file.headers })
  })
  const server = createServer((incoming, outgoing) => void answer(incoming, outgoing, () => outgoing.writeHead(404).end()))
  openLiveChannel(server, async () => service)
  return server
}
