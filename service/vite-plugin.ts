import type { IncomingMessage, Server, ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { runnerImport, type Connect, type Plugin } from 'vite'
import { WebSocketServer } from 'ws'
import type { createService, Service } from './index'

const LIVE_CHANNEL = '/live'
/** What the app says there is short. */
const LONGEST_MESSAGE = 16 * 1024

const toRequest = (incoming: IncomingMessage): Request => {
  const headers = new Headers(Object.entries(incoming.headers).map(([name, value]): [string, string] => [name, String(value)]))
  const withBody = incoming.method !== 'GET' && incoming.method !== 'HEAD'
  const body = withBody ? (Readable.toWeb(incoming) as ReadableStream) : undefined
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
  server?.on('upgrade', async (request, stream, head) => {
    if (request.url !== LIVE_CHANNEL) return
    stream.on('error', () => stream.destroy())
    if (!isOurPage(request)) return stream.end('HTTP/1.1 403 Forbidden\r\n\r\n')
    try {
      const { live } = (await load()).world
      sockets.handleUpgrade(request, stream, head, (socket) => {
        const connection = live.connect((text) => socket.send(text))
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

  /** Loaded at the first request, and again when its code has changed: the world then starts anew. */
  const load = () =>
    (service ??= runnerImport<{ createService: typeof createService }>('/service/index.ts').then(({ module }) =>
      module.createService({ busy: true }),
    ))

  const middleware = async (incoming: IncomingMessage, outgoing: ServerResponse, next: Connect.NextFunction) => {
    try {
      const answering = (await load()).fetch(toRequest(incoming))
      if (!answering) return next()
      const response = await answering
      outgoing.writeHead(response.status, Object.fromEntries(response.headers))
      outgoing.end(Buffer.from(await response.arrayBuffer()))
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
        if (file.includes('/service/')) service = undefined
      })
    },
    configurePreviewServer(server) {
      server.middlewares.use(middleware)
      openLiveChannel(server.httpServer as Server, load)
    },
  }
}
