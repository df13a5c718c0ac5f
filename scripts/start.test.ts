/*
 * Runs the app's npm scripts as child processes and speaks to them over real ports. The start
 * helper launches a script and collects its output, answers asks whether the front page loads, and
 * say sends raw text that fetch would refuse to send. With these the tests cover a taken port and
 * a second start, the files that the dev server must withhold, and thousands of malformed
 * requests.
 */
import fc from 'fast-check'
import { spawn, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { createServer } from 'node:http'
import { connect, type AddressInfo } from 'node:net'
import { afterEach, expect, test } from 'vitest'
import { root } from './ready.js'

/** Three starts on a machine that has other things to do. */
const PATIENCE = 120_000

/**
 * Emptied by splice after each test, so a later test signals only its own children, even when an
 * earlier one failed halfway.
 */
const started: ChildProcess[] = []
afterEach(() => started.splice(0).forEach((npm) => npm.kill()))

/** Starts the app as a person does, and reads what it says until it says this, or ends. */
async function start(port: number, awaited?: RegExp, command = 'start') {
  const npm = spawn('npm', ['run', command], { cwd: root, env: { ...process.env, PORT: String(port) } })
  started.push(npm)
  const heard = { npm, said: '' }
  // "close" comes after the output streams have ended, unlike "exit", so the text is complete when
  // a test reads why a start was refused.
  const ended = once(npm, 'close').then(([code]) => code as number | null)
  const spoken = new Promise<void>((resolve) => {
    for (const stream of [npm.stdout, npm.stderr])
      stream.on('data', (text) => {
        heard.said += text
        // Tested against everything heard so far, because the awaited words may arrive split over
        // two chunks.
        if (awaited?.test(heard.said)) resolve()
      })
  })
  const code = await Promise.race([ended, spoken])
  // The code is undefined when the awaited words came first. This is the same object that the
  // listeners add to, so its text keeps growing after the return; the last test relies on that.
  return Object.assign(heard, { code })
}

/**
 * A refused connection counts as false instead of throwing, so a test can poll until the server is
 * gone.
 */
const answers = (port: number) =>
  fetch(`http://localhost:${port}/`).then(
    (answer) => answer.ok,
    () => false,
  )

/** A port that nobody has, or that another program holds. */
async function takePort() {
  // Port 0 lets the system pick a port that is free.
  const other = createServer((_, answer) => answer.end('Something else')).listen(0, 'localhost')
  await once(other, 'listening')
  return { port: (other.address() as AddressInfo).port, release: () => new Promise((done) => other.close(done)) }
}

async function freePort() {
  const { port, release } = await takePort()
  await release()
  return port
}

test(
  'a second start says where the app is, and a signal to npm ends the server, too',
  async () => {
    const { port, release } = await takePort()
    // Without words to wait for, start returns only when npm has ended, so there is an exit code
    // to check.
    const refused = await start(port)
    expect(refused.said).toContain(`Port ${port} is taken by another program`)
    // Lines of a stack trace begin like this: the person should get a sentence, not a trace.
    expect(refused.said).not.toContain('    at ')
    expect(refused.code).toBe(1)
    await release()

    const app = await start(port, /Local/)
    const second = await start(port)
    expect(second.said).toContain(`already running at http://localhost:${port}/`)
    expect(second.code).toBe(0)
    expect(await answers(port)).toBe(true)
    app.npm.kill()
    await expect.poll(() => answers(port), { timeout: 5000 }).toBe(false)
  },
  PATIENCE,
)

test(
  'the workshop hands out what the app is made of, but nothing of the service',
  async () => {
    const port = await freePort()
    await start(port, /Local/, 'dev')
    const file = async (path: string) => (await fetch(`http://localhost:${port}/${path}`)).status
    const codes = 'service/world/campaigns/codes.ts'
    const own = [
      codes,
      `${codes}?raw`,
      `${codes}?worker_file&type=module`,
      `@fs${root}${codes}?raw`,
      'package.json',
      '__open-in-editor?file=package.json',
    ]
    // Whatever a file imports that was handed out would be next.
    for (const path of ['src/pages/cart/cart.visit.ts', 'tests/visit.ts', 'service/world/index.ts']) await file(path)
    // The 200 for src/main.ts shows that the server does hand out files; without it, one that
    // refuses everything would pass.
    expect(await Promise.all([file('src/main.ts'), ...own.map(file)])).toEqual([200, ...own.map(() => 403)])
  },
  PATIENCE,
)

/** Says something on a connection of its own, and gives how the answer begins. */
function say(port: number, words: string): Promise<string> {
  // Never rejects: errors are swallowed, and "close" follows them as well as the timeout. Twelve
  // characters are just enough for "HTTP/1.1 400".
  return new Promise((done) => {
    let heard = ''
    // latin1 writes each character below 256 as one byte. In UTF-8 the 0x81 that opens the
    // WebSocket frame would become two bytes.
    const line = connect(port, 'localhost', () => line.end(words, 'latin1'))
    line.setTimeout(1000, () => line.destroy())
    line.on('data', (text) => (heard += text))
    line.on('error', () => {})
    line.on('close', () => done(heard.slice(0, 12)))
  })
}

/**
 * The two empty strings at the end become the blank line that closes the headers.
 */
const request = (address: string, ...headers: string[]) => [`GET ${address} HTTP/1.1`, 'Host: x', ...headers, '', ''].join('\r\n')
const socket = [
  'Connection: Upgrade',
  'Upgrade: websocket',
  'Sec-WebSocket-Version: 13',
  'Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==',
]

const oneOf = (...parts: string[]) => fc.constantFrom(...parts)
const noise = fc.string({ unit: 'binary', maxLength: 9 })
const rooms = [
  '',
  'live',
  'img/',
  'img/figure/',
  'sound/1.wav',
  'site/partner',
  'phone/pay',
  'phone/cashier',
  'api/newHome/userNew',
]
const addresses = [
  '*',
  'http://[',
  '//',
  ...[...rooms, 'web/index.php?r=order/trail', 'web/index.php?r='].map((room) => `/${room}`),
]
const odd = [
  '%',
  '%ff',
  '%00',
  '%E5%A5%BD',
  '..',
  '/',
  '?',
  '&',
  '=',
  '[0]',
  '[]',
  '[4294967290]',
  '#',
  '__proto__',
  '9'.repeat(400),
]
const headers = [
  ...[
    'Host: x',
    'Host: ][',
    'Host:',
    'Content-Length: 5',
    'Content-Length: -1',
    'Transfer-Encoding: chunked',
    'Expect: 100-continue',
  ],
  ...[
    'Range: bytes=9-1',
    'Range: bytes=0-1',
    'Content-Type: multipart/form-data',
    'Content-Type: application/json',
    'X-Attempt: 1',
  ],
  ...[
    'Accept-Encoding: gzip',
    'X-Recall: 1',
    'X-Parts: %',
    'X-Total: x',
    'Origin: x',
    'Upgrade: websocket',
    'Connection: Upgrade',
  ],
]
/** Whole in most of its parts: what is broken everywhere gets no further than the door. */
const brokenRequest = fc
  .tuple(
    fc.oneof({ weight: 20, arbitrary: oneOf('GET', 'POST', 'HEAD', 'PUT', 'TRACE', 'CONNECT', 'OPTIONS') }, noise),
    oneOf(...addresses),
    fc.array(fc.oneof({ weight: 50, arbitrary: oneOf(...odd) }, noise), { maxLength: 4 }),
    fc.array(fc.oneof({ weight: 50, arbitrary: oneOf(...headers) }, noise), { maxLength: 4 }),
    fc.oneof(noise, oneOf('null', '[]', '{"order":null}', '5\r\n{"a":', '{"list":[null]}')),
  )
  .map(([method, address, more, others, body]) =>
    [`${method} ${address}${more.join('')} HTTP/1.1`, 'Host: shop', ...others, '', body].join('\r\n'),
  )

test(
  'whatever one request says, the shop stays open for the others',
  async () => {
    const port = await freePort()
    const shop = await start(port, /Local/)
    expect(await say(port, request('/%ff.html'))).toBe('HTTP/1.1 400')
    expect(await say(port, request('http://['))).toBe('HTTP/1.1 400')
    const invoke = '{"type":"custom","event":"vite:invoke"}'
    // A final text frame: the second byte holds the mask bit and the length, here 0x80 + 39. That
    // form carries at most 125 bytes, so a longer message needs another header.
    const frame = String.fromCharCode(0x81, 0x80 + invoke.length, 0, 0, 0, 0) + invoke
    // An accepted upgrade would begin with "HTTP/1.1 101"; the built shop has no such socket to
    // offer.
    expect(await say(port, request('/', ...socket, 'Sec-WebSocket-Protocol: vite-hmr') + frame)).toBe('HTTP/1.1 404')
    expect(await say(port, request('/src/composables/draw/index.ts?q=1'))).toBe('HTTP/1.1 404')

    // The fixed seed gives the same 5000 requests on each run, so a failure can be repeated.
    const lines = fc.sample(brokenRequest, { seed: 44, numRuns: 5000 })
    // Sends 100 at a time, in 50 rounds, and the next round waits until each connection has
    // closed. What they answer is ignored: only the state of the shop afterwards counts.
    while (lines.length) await Promise.all(lines.splice(0, 100).map((line) => say(port, line)))
    expect(await answers(port)).toBe(true)
    expect(shop.said).not.toContain('    at ')
  },
  PATIENCE,
)
