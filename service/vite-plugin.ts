import type { IncomingMessage, Server, ServerResponse } from 'node:http'
import { PassThrough, Readable } from 'node:stream'
import { runnerImport, type Connect, type Plugin } from 'vite'
import { WebSocketServer } from 'ws'
import { SECOND } from '../src/domain/dates.ts'
import type { createService, Service } from './index'
import { lineOf } from './line.ts'

const ENTRY = '/service/index.ts'
const LIVE_CHANNEL = '/live'
/** What the app says there is short. */
const LONGEST_MESSAGE = 16 * 1024
/** Whoever doesn't listen any more gets no more to hear. In bytes. */
const MOST_UNHEARD = 256 * 1024
/** Nobody holds so many phones. */
const MOST_OF_ONE_LINE = 100
/** The channel's own number for: try again later. */
const TOO_MANY = 1013
/** The web's own rules allow no `Request` with these. */
const barred = ['TRACE', 'TRACK']
/** Whoever is still sending when the answer is there needs a moment to see it. */
const LINGER = 2 * SECOND

/** What comes in, on a way of its own: whoever has read enough of it leaves the line open for the answer. */
function bodyOf(incoming: IncomingMessage): ReadableStream {
  const heard = incoming.pipe(new PassThrough())
  incoming.on('error', (error) => heard.destroy(error))
  return Readable.toWeb(heard) as ReadableStream
}

/** The rest of what nobody has read flows by, so that the line can be used again; if there is no end to it, the line is cut. */
function hearOut(incoming: IncomingMessage): void {
  const { socket } = incoming
  incoming.unpipe()
  incoming.resume()
  setTimeout(() => incoming.complete || socket.destroy(), LINGER).unref()
}

const toRequest = (incoming: IncomingMessage): Request => {
  const headers = new Headers(Object.entries(incoming.headers).map(([name, value]): [string, string] => [name, String(value)]))
  // Whatever a request says of itself: only the server knows where it comes from.
  headers.set('X-Forwarded-For', incoming.socket.remoteAddress ?? '')
  const withBody = incoming.method !== 'GET' && incoming.method !== 'HEAD'
  const body = withBody ? bodyOf(incoming) : undefined
  return new Request(`http://${incoming.headers.host ?? 'localhost'}${incoming.url}`, {
    method: incoming.method,
    headers,
    body,
    duplex: 'half',
  } as RequestInit)
}

/** Browsers say which page opens a connection; those of other sites have no business here. */
function isOurPage({ headers: { origin, host } }: IncomingMessage): boolean {
  return !origin || (URL.canParse(origin) && new URL(origin).host === host)
}

/** The live channel of a server. Whatever comes in there, the service stays up. */
export function openLiveChannel(server: Pick<Server, 'on'> | null, load: () => Promise<Service>): void {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: LONGEST_MESSAGE })
  const callers = new Map<string, number>()
  const count = (line: string, change: number) => {
    const held = (callers.get(line) ?? 0) + change
    if (held) callers.set(line, held)
    else callers.delete(line)
  }
  server?.on('upgrade', async (request, stream, head) => {
    if (request.url !== LIVE_CHANNEL) return
    stream.on('error', () => stream.destroy())
    if (!isOurPage(request)) return stream.end('HTTP/1.1 403 Forbidden\r\n\r\n')
    try {
      const { live } = (await load()).world
      sockets.handleUpgrade(request, stream, head, (socket) => {
        const line = lineOf(request.socket.remoteAddress ?? '')
        count(line, 1)
        socket.on('close', () => count(line, -1))
        if (callers.get(line)! > MOST_OF_ONE_LINE) return socket.close(TOO_MANY)
        const connection = live.connect((text) => (socket.bufferedAmount > MOST_UNHEARD ? socket.terminate() : socket.send(text)))
        socket.on('message', (data) => {
          try {
            connection.receive(String(data))
          } catch (error) {
            console.error(error)
          }
        })
        socket.on('error', () => socket.terminate())
        socket.on('close', connection.close)
      })
    } catch (error) {
      console.error(error)
      stream.destroy()
    }
  })
}

/** Brings up the local service beside the app, on the same port. */
export function localService(): Plugin {
  let service: Promise<Service> | undefined
  /** All files that it was made of: its own, and those that it shares with the app. */
  let sources: readonly string[] = []

  async function start(): Promise<Service> {
    const { module, dependencies } = await runnerImport<{ createService: typeof createService }>(ENTRY)
    sources = dependencies
    return module.createService({ busy: true })
  }
  /** Loaded at the first request, and again when its code has changed: the world then starts anew. */
  const load = () =>
    (service ??= start().catch((error) => {
      // Whatever is wrong with the code may be mended by the next request.
      service = undefined
      throw error
    }))

  const middleware = async (incoming: IncomingMessage, outgoing: ServerResponse, next: Connect.NextFunction) => {
    if (barred.includes(incoming.method ?? '')) return void outgoing.writeHead(405).end()
    try {
      const answering = (await load()).fetch(toRequest(incoming))
      if (!answering) return next()
      const response = await answering
      outgoing.writeHead(response.status, Object.fromEntries(response.headers))
      outgoing.end(Buffer.from(await response.arrayBuffer()))
      if (!incoming.complete) hearOut(incoming)
    } catch (error) {
      next(error)
    }
  }

  return {
    name: 'local-service',
    configureServer(server) {
      server.middlewares.use(middleware)
      openLiveChannel(server.httpServer as Server | null, load)
      server.watcher.on('change', (file) => {
        if (sources.includes(file) || file.endsWith(ENTRY)) service = undefined
      })
    },
    configurePreviewServer(server) {
      server.middlewares.use(middleware)
      openLiveChannel(server.httpServer as Server, load)
    },
  }
}
