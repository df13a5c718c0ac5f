import type { IncomingMessage, Server, ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { runnerImport, type Connect, type Plugin } from 'vite'
import { WebSocketServer } from 'ws'
import type { createService, Service } from './index'

const LIVE_CHANNEL = '/live'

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

  const openLiveChannel = (server: Pick<Server, 'on'> | null) => {
    const sockets = new WebSocketServer({ noServer: true })
    server?.on('upgrade', (request, stream, head) => {
      if (request.url !== LIVE_CHANNEL) return
      sockets.handleUpgrade(request, stream, head, async (socket) => {
        const connection = (await load()).world.live.connect((text) => socket.send(text))
        socket.on('message', (data) => connection.receive(String(data)))
        socket.on('close', connection.close)
      })
    })
  }

  return {
    name: 'local-service',
    configureServer(server) {
      server.middlewares.use(middleware)
      openLiveChannel(server.httpServer as Server | null)
      server.watcher.on('change', (file) => {
        if (file.includes('/service/')) service = undefined
      })
    },
    configurePreviewServer(server) {
      server.middlewares.use(middleware)
      openLiveChannel(server.httpServer as Server)
    },
  }
}
