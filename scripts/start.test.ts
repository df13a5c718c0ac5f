import { spawn, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterEach, expect, test } from 'vitest'
import { root } from './ready.js'

/** Three starts on a machine that has other things to do. */
const PATIENCE = 120_000

const started: ChildProcess[] = []
afterEach(() => started.splice(0).forEach((npm) => npm.kill()))

/** Starts the app as a person does, and reads what it says until it says this, or ends. */
async function start(port: number, awaited?: RegExp) {
  const npm = spawn('npm', ['start'], { cwd: root, env: { ...process.env, PORT: String(port) } })
  started.push(npm)
  let said = ''
  const ended = once(npm, 'close').then(([code]) => code as number | null)
  const spoken = new Promise<void>((resolve) => {
    for (const stream of [npm.stdout, npm.stderr])
      stream.on('data', (text) => {
        said += text
        if (awaited?.test(said)) resolve()
      })
  })
  const code = await Promise.race([ended, spoken])
  return { npm, ended, said, code }
}

const answers = (port: number) =>
  fetch(`http://localhost:${port}/`).then(
    (answer) => answer.ok,
    () => false,
  )

/** A port that nobody has, or that another program holds. */
async function takePort() {
  const other = createServer((_, answer) => answer.end('Something else')).listen(0, 'localhost')
  await once(other, 'listening')
  return { port: (other.address() as AddressInfo).port, release: () => new Promise((done) => other.close(done)) }
}

test(
  'a second start says where the app is, what the service is made of stays with it, and a signal to npm ends the server, too',
  async () => {
    const { port, release } = await takePort()
    const refused = await start(port)
    expect(refused.said).toContain(`Port ${port} is taken by another program`)
    expect(refused.said).not.toContain('    at ')
    expect(refused.code).toBe(1)
    await release()

    const app = await start(port, /Local/)
    // On a busy machine the first page takes longer than a second start waits for it.
    await answers(port)
    const second = await start(port)
    expect(second.said).toContain(`already running at http://localhost:${port}/`)
    expect(second.code).toBe(0)

    expect(await answers(port)).toBe(true)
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
    expect(await Promise.all([file('src/main.ts'), ...own.map(file)])).toEqual([200, ...own.map(() => 403)])
    app.npm.kill()
    await expect.poll(() => answers(port), { timeout: 5000 }).toBe(false)
  },
  PATIENCE,
)
