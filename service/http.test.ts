/*
 * Runs the real server on a free local port and talks to it over raw sockets, since `fetch` alone
 * can't ask out of turn, stop reading or leave early. `openShop` wires service, answers and live
 * channel together; a test may pass `find` to decide itself when an answer comes.
 */
import { once } from 'node:events'
import type { Server } from 'node:http'
import { connect, type AddressInfo } from 'node:net'
import { afterEach, expect, test } from 'vitest'
import { answerWith, createPatientServer, openLiveChannel } from './http'
import { createService } from './index'
import { photograph } from './test-shop'

const open: Server[] = []
// `splice(0)` empties the list for the next test. `closeAllConnections` returns nothing, so `??`
// goes on to `close`.
afterEach(() => open.splice(0).forEach((server) => server.closeAllConnections() ?? server.close()))

async function openShop(find?: () => Promise<Response>) {
  const service = createService()
  const answer = answerWith(async (request) => (find ? find() : service.fetch(request)))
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
  // Three answers came before, and of the two questions sent at once one at most may still be
  // answered, which makes four.
  expect(heard.match(/HTTP\/1.1/g)!.length).toBeLessThan(5)
})

test('large pictures wait for whoever reads them, without a copy for each', async () => {
  const { line, url, world } = await openShop()
  const content = new Uint8Array(10_000_000)
  content.set(photograph(100, 100))
  const address = world.uploads.add(world.accounts.all[0], new Blob([content], { type: 'image/png' }))
  const before = process.memoryUsage().arrayBuffers
  // Paused sockets never read. A copy for each of the 40 would take 400 MB, far above the 100 MB
  // allowed below.
  const deaf = Array.from({ length: 40 }, () => line().pause())
  for (const one of deaf) one.write(question(address))
  const seen = new Uint8Array(await (await fetch(url + address)).arrayBuffer())
  expect(process.memoryUsage().arrayBuffers - before).toBeLessThan(100_000_000)
  expect(Buffer.compare(seen, content)).toBe(0)
})

test('whoever leaves before their answer comes takes no room from the others', async () => {
  const answers: (() => void)[] = []
  const { line, url } = await openShop(async () => {
    await new Promise<void>((done) => answers.push(done))
    return new Response('a'.repeat(9_000_000), { headers: { 'Content-Type': 'text/plain' } })
  })
  // Four answers of 9 MB are more than `MOST_UNREAD` lets one line hold, so the fifth request
  // would be cut if those who left still counted.
  for (let count = 1; count < 5; count++) {
    const leaver = line()
    leaver.write(question('/'))
    await expect.poll(() => answers.length).toBe(count)
    leaver.destroy()
  }
  const stays = fetch(url)
  await expect.poll(() => answers.length).toBe(5)
  for (const done of answers) done()
  expect((await (await stays).text()).length).toBe(9_000_000)
})
