import type { IncomingMessage, Server, ServerResponse } from 'node:http'
import { PassThrough, Readable } from 'node:stream'
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'
import { WebSocketServer } from 'ws'
import { SECOND } from '../src/domain/dates.ts'
import type { Service } from './index'
import { lineOf } from './line.ts'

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

/** Throws where nobody can tell what is asked for. */
function toRequest(incoming: IncomingMessage): Request {
  const headers = new Headers(Object.entries(incoming.headers).map(([name, value]): [string, string] => [name, String(value)]))
  // Whatever a request says of itself: only the server knows where it comes from.
  headers.set('X-Forwarded-For', incoming.socket.remoteAddress ?? '')
  const { url = '' } = incoming
  const address = url.startsWith('/') ? `http://${incoming.headers.host ?? 'localhost'}${url}` : url
  decodeURI(address)
  const withBody = incoming.method !== 'GET' && incoming.method !== 'HEAD'
  return new Request(address, {
    method: incoming.method,
    headers,
    body: withBody ? bodyOf(incoming) : undefined,
    duplex: 'half',
  } as RequestInit)
}

/** Shorter answers travel as quickly as they are. */
const WORTH_PACKING = 1000
const packs = /^(text\/|application\/json|image\/svg)/
const packed = promisify(gzip)

/** Texts travel packed; of music and films phones ask for a piece at a time. */
async function send(response: Response, { headers: asked }: IncomingMessage, outgoing: ServerResponse): Promise<void> {
  const headers = Object.fromEntries(response.headers)
  const type = headers['content-type'] ?? ''
  let { status } = response
  let body = Buffer.from(await response.arrayBuffer())
  const piece = /^(audio|video)/.test(type) && /^bytes=(\d+)-(\d*)$/.exec(asked.range ?? '')
  if (piece && Number(piece[1]) < body.length) {
    const [start, end] = [Number(piece[1]), Math.min(Number(piece[2] || Infinity), body.length - 1)]
    headers['content-range'] = `bytes ${start}-${end}/${body.length}`
    body = body.subarray(start, end + 1)
    status = 206
  } else if (packs.test(type) && body.length > WORTH_PACKING && /\bgzip\b/.test(String(asked['accept-encoding']))) {
    body = await packed(body)
    Object.assign(headers, { 'content-encoding': 'gzip', vary: 'Accept-Encoding' })
  }
  outgoing.writeHead(status, { ...headers, 'content-length': body.length }).end(body)
}

/** Answers over HTTP; what `find` doesn't know is for `next`. Whatever goes wrong with a request ends that one alone. */
export const answerWith =
  (find: (request: Request) => Promise<Response | undefined>) =>
  async (incoming: IncomingMessage, outgoing: ServerResponse, next: () => void): Promise<void> => {
    if (barred.includes(incoming.method ?? '')) return void outgoing.writeHead(405).end()
    let request: Request
    try {
      request = toRequest(incoming)
    } catch {
      return void outgoing.writeHead(400).end()
    }
    try {
      const response = await find(request)
      if (!response) return next()
      await send(response, incoming, outgoing)
    } catch (error) {
      console.error(error)
      if (!outgoing.headersSent) outgoing.writeHead(500)
      outgoing.end()
    }
    if (!incoming.complete) hearOut(incoming)
  }

/** Browsers say which page opens a connection; those of other sites have no business here. */
function isOurPage({ headers: { origin, host } }: IncomingMessage): boolean {
  return !origin || (URL.canParse(origin) && new URL(origin).host === host)
}

/** The live channel of a server. Whatever comes in there, the service stays up. */
export function openLiveChannel(server: Pick<Server, 'on' | 'listenerCount'> | null, load: () => Promise<Service>): void {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: LONGEST_MESSAGE })
  const callers = new Map<string, number>()
  const count = (line: string, change: number) => {
    const held = (callers.get(line) ?? 0) + change
    if (held) callers.set(line, held)
    else callers.delete(line)
  }
  server?.on('upgrade', async (request, stream, head) => {
    stream.on('error', () => stream.destroy())
    if (request.url !== LIVE_CHANNEL) {
      // The workshop has a channel of its own.
      if (server.listenerCount('upgrade') === 1) stream.end('HTTP/1.1 404 Not Found\r\n\r\n')
      return
    }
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
