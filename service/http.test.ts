import { once } from 'node:events'
import type { Server } from 'node:http'
import { connect, type AddressInfo } from 'node:net'
import { afterEach, expect, test } from 'vitest'
import { answerWith, createPatientServer, openLiveChannel } from './http'
import { createService } from './index'
import { photograph } from './test-shop'

const open: Server[] = []
afterEach(() => open.splice(0).forEach((server) => server.closeAllConnections() ?? server.close()))

async function openShop() {
  const service = createService()
  const answer = answerWith(async (request) => service.fetch(request))
  const server = createPatientServer((incoming, outgoing) => void answer(incoming, outgoing, () => outgoing.end()))
  openLiveChannel(server, async () => service)
  open.push(server)
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const { port } = server.address() as AddressInfo
  return { ...service, line: () => connect(port, '127.0.0.1').on('error', () => {}), url: `http://127.0.0.1:${port}` }
}

const question = (path: string) => `GET ${path} HTTP/1.1\r\nHost: x\r\n\r\n`

test('a connection is good for one question after the other, but not for two at once', async () => {
  const { line } = await openShop()
  const browser = line()
  let heard = ''
  browser.on('data', (text) => (heard += text))
  for (const count of [1, 2, 3]) {
    browser.write(question('/img/empty/box.png'))
    await expect.poll(() => heard.match(/<\/svg>/g)?.length).toBe(count)
  }
  browser.write(question('/img/empty/box.png').repeat(2))
  await once(browser, 'close')
  expect(heard.match(/HTTP\/1.1/g)!.length).toBeLessThan(5)
})

test('large pictures wait for whoever reads them, without a copy for each', async () => {
  const { line, url, world } = await openShop()
  const content = new Uint8Array(10_000_000)
  content.set(photograph(100, 100))
  const address = world.uploads.add(world.accounts.all[0], new Blob([content], { type: 'image/png' }))
  const before = process.memoryUsage().arrayBuffers
  const deaf = Array.from({ length: 40 }, () => line().pause())
  for (const one of deaf) one.write(question(address))
  const seen = new Uint8Array(await (await fetch(url + address)).arrayBuffer())
  expect(process.memoryUsage().arrayBuffers - before).toBeLessThan(100_000_000)
  expect(Buffer.compare(seen, content)).toBe(0)
})
