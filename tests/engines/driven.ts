import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { createServer, type AddressInfo } from 'node:net'
import type { Readable } from 'node:stream'
import type { Engine } from '.'

/** No window of these browsers is as narrow as a phone. In a wide one the app draws a phone of its own, of this width. */
const WINDOW = { width: 1000, height: 1000 }
const PHONE_WIDTH = 375
const PHONE = '.phone-frame iframe'
const PATIENCE = 20_000
const LOOK_AGAIN = 50

async function freePort(): Promise<number> {
  const server = createServer().listen(0)
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  await once(server.close(), 'close')
  return port
}

/** A screen that nobody looks at. */
async function startScreen() {
  const size = `${WINDOW.width}x${WINDOW.height}x24`
  const screen = spawn('Xvfb', ['-displayfd', '3', '-screen', '0', size, '-nolisten', 'tcp'], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  })
  const [number] = await once(screen.stdio[3] as Readable, 'data')
  return { screen, display: `:${String(number).trim()}` }
}

/** A browser that is driven in the words of the WebDriver standard: Safari on a Mac, WebKit elsewhere. */
export async function driven(command: string): Promise<Engine | undefined> {
  const isMac = process.platform === 'darwin'
  const { screen, display } = isMac ? {} : await startScreen()
  const port = await freePort()
  const driver = spawn(command, ['-p', String(port)], { stdio: 'ignore', env: { ...process.env, DISPLAY: display } })
  const end = () => {
    driver.kill()
    screen?.kill()
  }

  let session = ''
  async function ask(method: 'POST' | 'DELETE', path: string, body?: object): Promise<any> {
    const answer = await fetch(`http://localhost:${port}/session${session}${path}`, { method, body: JSON.stringify(body) })
    const { value } = await answer.json()
    if (!answer.ok) throw new Error(`${path} ${value.error} ${value.message}`)
    return value
  }
  const look = (script: string, args: unknown[] = []) => ask('POST', '/execute/sync', { script, args })

  for (const start = Date.now(); !session;) {
    try {
      session = `/${(await ask('POST', '', { capabilities: {} })).sessionId}`
    } catch (failure) {
      // A driver that has just been started doesn't listen yet.
      if (failure instanceof TypeError && Date.now() - start < PATIENCE) await new Promise((done) => setTimeout(done, LOOK_AGAIN))
      else {
        end()
        if (!isMac) throw failure
        return void console.warn(`${failure}\nSafari lets itself be driven after "safaridriver --enable".`)
      }
    }
  }
  await ask('POST', '/window/rect', WINDOW)

  return {
    open: (url) => ask('POST', '/url', { url }),
    async run(job, ...given) {
      await ask('POST', '/frame', { id: null })
      await ask('POST', '/frame', { id: await look(`return document.querySelector('${PHONE}')`) })
      return look(`return (${job})(...arguments)`, given)
    },
    async press(x, y) {
      await ask('POST', '/frame', { id: null })
      const phone = await look(`return document.querySelector('${PHONE}').getBoundingClientRect().toJSON()`)
      // On a low screen it is drawn smaller.
      const scale = phone.width / PHONE_WIDTH
      const place = { x: Math.round(phone.x + x * scale), y: Math.round(phone.y + y * scale) }
      const actions = [
        { type: 'pointerMove', duration: 0, ...place },
        { type: 'pointerDown', button: 0 },
        { type: 'pointerUp', button: 0 },
      ]
      await ask('POST', '/actions', { actions: [{ type: 'pointer', id: 'finger', actions }] })
    },
    async close() {
      await ask('DELETE', '').finally(end)
    },
  }
}
