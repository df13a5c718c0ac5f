import { lookup } from 'mrmime'
import { createHash } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import type { Server } from 'node:http'
import { join } from 'node:path'
import { AppFile, answerWith, createPatientServer, openLiveChannel } from './http'
import { createService } from './index'

/** What has its content in its name stays with the phone; everything else is asked for each time. */
const KEPT = 'max-age=31536000, immutable'

/**
 * The files of some folders by their addresses, as they are now: whoever builds the app anew meanwhile takes nothing away from those
 * who have it open.
 */
function filesOf(folders: string[]): Map<string, AppFile> {
  const entries = folders.flatMap((folder) =>
    readdirSync(folder, { recursive: true, withFileTypes: true })
      .filter((entry) => entry.isFile())
      .map((entry) => {
        const path = join(entry.parentPath, entry.name)
        const address = path.slice(join(folder, '/').length - 1).replaceAll('\\', '/')
        const content = readFileSync(path)
        const headers = new Headers({
          ETag: `W/"${createHash('sha256').update(content).digest('base64url')}"`,
          'Content-Type': lookup(path) ?? 'application/octet-stream',
          'Cache-Control': address.startsWith('/assets/') ? KEPT : 'no-cache',
        })
        return [address, new AppFile(content, headers)] as const
      }),
  )
  return new Map(entries)
}

/** Work that nobody notices, in milliseconds. */
const QUICK = 10
const GUESTS = 100
const nextRound = () => new Promise<void>(setImmediate)

/**
 * Everybody's requests are answered by one process. Whoever sends many at once waits for their own, and others come in between; also
 * those who aren't connected yet, of whom one is let in each round.
 */
function takeTurns(): (line: string) => Promise<void> {
  const last = new Map<string, Promise<void>>()
  return (line) =>
    new Promise((begin) => {
      const before = last.get(line)
      const turn = (async () => {
        await before
        let start = 0
        setImmediate(() => {
          start = performance.now()
          begin()
        })
        // Comes right after that one, when its work is done.
        await nextRound()
        const end = performance.now()
        const rest = end - start > QUICK ? end - start : 0
        for (let guest = 0; guest < GUESTS && performance.now() < end + rest; guest++) await nextRound()
      })()
      last.set(line, turn)
      void turn.then(() => last.get(line) === turn && last.delete(line))
    })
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
    return files.get(pathname) ?? (/\.\w+$/.test(pathname) ? undefined : files.get('/index.html'))
  })
  const server = createPatientServer((incoming, outgoing) => void answer(incoming, outgoing, () => outgoing.writeHead(404).end()))
  openLiveChannel(server, async () => service)
  return server
}
