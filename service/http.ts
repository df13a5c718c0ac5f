import { IncomingMessage, createServer, type RequestListener, type Server, type ServerResponse } from 'node:http'
import type { Socket } from 'node:net'
import { PassThrough, Readable, pipeline } from 'node:stream'
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'
import { WebSocketServer } from 'ws'
import { MINUTE } from '../src/domain/dates.ts'
import type { Service } from './index'
import { lineOf } from './line.ts'

const LIVE_CHANNEL = '/live'
/** What the app says there is short. */
const LONGEST_MESSAGE = 16 * 1024
/** Whoever doesn't listen any more gets no more to hear. In bytes. */
const MOST_UNHEARD = 256 * 1024
/** Nobody holds so many phones. */
const MOST_PHONES = 100
/** A browser opens six connections, and phones at one address take turns. */
const MOST_CONNECTIONS = 200
/** Ten of the largest pictures. In bytes, as what follows. */
const MOST_SENT = 128 * 1024 * 1024
/** Whoever doesn't say how much they will send may send so much. */
const UNTOLD = 20 * 1024 * 1024
const MOST_UNREAD = 32 * 1024 * 1024
/** The channel's own number for: try again later. */
const TOO_MANY = 1013
/** The web's own rules allow no `Request` with these. */
const barred = ['TRACE', 'TRACK']

/** What comes in, on a way of its own: whoever has read enough of it leaves the line open for the answer. */
function bodyOf(incoming: IncomingMessage): ReadableStream {
  const heard = incoming.pipe(new PassThrough())
  incoming.on('error', (error) => heard.destroy(error))
  return Readable.toWeb(heard) as ReadableStream
}

/** The rest of what nobody has read flows by: browsers look at the answer when they have sent everything. Node cuts who never ends. */
function hearOut(incoming: IncomingMessage): void {
  incoming.unpipe()
  incoming.resume()
}

/** Throws where nobody can tell what is asked for. */
function toRequest(incoming: IncomingMessage, signal: AbortSignal): Request {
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
    signal,
    duplex: 'half',
  } as RequestInit)
}

/** Adds up what each line holds until that closes, and says whether it may. */
function holders(most: number) {
  const held = new Map<string, number>()
  return (socket: Socket, one: { on(event: 'close', listener: () => void): unknown }, weight = 1): boolean => {
    // Whoever has left holds nothing, and nothing would close any more.
    if (socket.destroyed) return false
    const line = lineOf(socket.remoteAddress ?? '')
    const add = (change: number) => {
      const sum = (held.get(line) ?? 0) + change
      if (sum) held.set(line, sum)
      else held.delete(line)
      return sum
    }
    one.on('close', () => add(-weight))
    return add(weight) <= most
  }
}
const mayLeave = holders(MOST_UNREAD)

/** Shorter answers travel as quickly as they are. */
const WORTH_PACKING = 1000
const packs = /^(text\/|application\/json|image\/svg)/
const pack = promisify(gzip)

/** A file of the app: packed once, and sent without a copy for each who asks. */
export class AppFile {
  readonly status = 200
  #packed?: Promise<Buffer>

  constructor(
    readonly content: Buffer,
    readonly headers: Headers,
  ) {}

  packed(): Promise<Buffer> {
    return (this.#packed ??= pack(this.content))
  }
}

/** A large answer, with room for others after each piece of it. */
async function* inRounds(body: NonNullable<Response['body']>) {
  for await (const piece of body as unknown as AsyncIterable<Uint8Array>) {
    yield piece
    await new Promise(setImmediate)
  }
}

/** Texts travel packed, pictures bit by bit; of music and films phones ask for a piece at a time. */
async function send(answer: Response | AppFile, { headers: asked, socket }: IncomingMessage, outgoing: ServerResponse) {
  const headers = Object.fromEntries(answer.headers)
  // What the phone has already isn't sent again.
  if (headers.etag && asked['if-none-match'] === headers.etag) return void outgoing.writeHead(304, headers).end()
  const type = headers['content-type'] ?? ''
  const isPlayed = /^(audio|video)/.test(type)
  let { status } = answer
  if (answer instanceof Response && answer.body && !isPlayed && !packs.test(type)) {
    outgoing.writeHead(status, headers)
    // Whoever leaves before the end wants nothing more.
    return void pipeline(inRounds(answer.body), outgoing, () => {})
  }
  let body = answer instanceof AppFile ? answer.content : Buffer.from(await answer.arrayBuffer())
  const piece = isPlayed && /^bytes=(\d+)-(\d*)$/.exec(asked.range ?? '')
  if (piece && Number(piece[1]) < body.length) {
    const [start, end] = [Number(piece[1]), Math.min(Number(piece[2] || Infinity), body.length - 1)]
    headers['content-range'] = `bytes ${start}-${end}/${body.length}`
    body = body.subarray(start, end + 1)
    status = 206
  } else if (packs.test(type) && body.length > WORTH_PACKING && /\bgzip\b/.test(String(asked['accept-encoding']))) {
    body = await (answer instanceof AppFile ? answer.packed() : pack(body))
    Object.assign(headers, { 'content-encoding': 'gzip', vary: 'Accept-Encoding' })
  }
  if (answer instanceof Response && !mayLeave(socket, outgoing, body.length)) return void socket.destroy()
  outgoing.writeHead(status, { ...headers, 'content-length': body.length }).end(body)
}

/** Answers over HTTP; what `find` doesn't know is for `next`. Whatever goes wrong with a request ends that one alone. */
export const answerWith =
  (find: (request: Request) => Promise<Response | AppFile | undefined>) =>
  async (incoming: IncomingMessage, outgoing: ServerResponse, next: () => void): Promise<void> => {
    if (barred.includes(incoming.method ?? '')) return void outgoing.writeHead(405).end()
    const leaving = new AbortController()
    outgoing.on('close', () => leaving.abort())
    let request: Request
    try {
      request = toRequest(incoming, leaving.signal)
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

/** Connections that wait for an answer. */
const asking = new WeakSet<Socket>()

/**
 * Browsers ask for the next thing when they have the last. Node takes in thousands of requests at once, and keeps all answers for
 * whoever never reads them: who asks out of turn is cut.
 */
class Asked extends IncomingMessage {
  constructor(socket: Socket) {
    super(socket)
    if (asking.has(socket)) {
      socket.destroy()
      // Node 20 works through the rest all the same, unless it's for somebody who wants to leave HTTP.
      Object.defineProperty(this, 'upgrade', { get: () => true, set() {} })
    }
    asking.add(socket)
  }
}

/** A server of which nobody can ask more than they read: one thing at a time, on so many connections, and none rests for a minute. */
export function createPatientServer(answer: RequestListener): Server {
  const mayConnect = holders(MOST_CONNECTIONS)
  const maySend = holders(MOST_SENT)
  const server = createServer({ IncomingMessage: Asked }, (incoming, outgoing) => {
    const { socket, headers } = incoming
    outgoing.on('close', () => asking.delete(socket))
    const sent = headers['transfer-encoding'] ? UNTOLD : Number(headers['content-length'] ?? 0)
    if (maySend(socket, outgoing, sent)) answer(incoming, outgoing)
    else socket.destroy()
  })
  server.on('connection', (socket) => mayConnect(socket, socket) || socket.destroy())
  return server.setTimeout(MINUTE)
}

/** The live channel of a server. Whatever comes in there, the service stays up. */
export function openLiveChannel(server: Pick<Server, 'on' | 'listenerCount'> | null, load: () => Promise<Service>): void {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: LONGEST_MESSAGE })
  const mayListen = holders(MOST_PHONES)
  server?.on('upgrade', async (request, stream, head) => {
    stream.on('error', () => stream.destroy())
    if (stream.destroyed) return
    if (request.url !== LIVE_CHANNEL) {
      // The workshop has a channel of its own.
      if (server.listenerCount('upgrade') === 1) stream.end('HTTP/1.1 404 Not Found\r\n\r\n')
      return
    }
    if (!isOurPage(request)) return stream.end('HTTP/1.1 403 Forbidden\r\n\r\n')
    try {
      const { live } = (await load()).world
      sockets.handleUpgrade(request, stream, head, (socket) => {
        if (!mayListen(request.socket, socket)) return socket.close(TOO_MANY)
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
