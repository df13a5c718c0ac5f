/*
 * Checks when the plugin builds the service anew, with Vite's `runnerImport` replaced so that no
 * code is loaded. Each service made there answers with its own number, so the text of a response
 * tells which start it came from. A plain server hands its requests to the middleware that the
 * plugin has registered.
 */
import { EventEmitter } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Connect, ViteDevServer } from 'vite'
import { expect, test, vi } from 'vitest'
import { localService } from './vite-plugin'

const ROOT = '/home/me/vexo'
/**
 * `vi.mock` is moved above the other code, so what its factory uses is hoisted too.
 */
const started = vi.hoisted(() => ({ count: 0, fails: false }))

vi.mock('vite', () => ({
  runnerImport: async () => {
    if (started.fails) throw new Error('a brace is missing')
    const createService = () => {
      const name = String(++started.count)
      return { fetch: () => Promise.resolve(new Response(name)) }
    }
    return { module: { createService }, dependencies: [`${ROOT}/service/world/index.ts`, `${ROOT}/src/domain/sales/coupon.ts`] }
  },
}))

test('the service starts anew when something changes that it is made of, also what it shares with the app', async () => {
  const watcher = new EventEmitter()
  const middlewares: Connect.NextHandleFunction[] = []
  const plugin = localService() as { configureServer(server: unknown): void }
  const use = (one: Connect.NextHandleFunction) => void middlewares.push(one)
  plugin.configureServer({ middlewares: { use }, httpServer: null, watcher } as unknown as ViteDevServer)
  const server = createServer((request, response) => middlewares[0](request, response, () => {}))
  await new Promise<void>((done) => server.listen(0, done))
  const ask = async () => (await fetch(`http://localhost:${(server.address() as AddressInfo).port}/`)).text()
  const afterChangeOf = (file: string) => {
    watcher.emit('change', `${ROOT}/${file}`)
    return ask()
  }

  expect([await ask(), await ask()]).toEqual(['1', '1'])
  expect(await afterChangeOf('src/pages/cart/cart.vue')).toBe('1')
  expect(await afterChangeOf('src/domain/sales/coupon.ts')).toBe('2')
  started.fails = true
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  // This start fails before `count` is raised.
  await afterChangeOf('service/world/index.ts')
  expect(String(log.mock.lastCall)).toContain('a brace is missing')
  started.fails = false
  // No file has changed since the failure: a failed start isn't kept, so the next request tries
  // again.
  expect(await ask()).toBe('3')
  server.close()
})
