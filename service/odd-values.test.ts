/*
 * Throws malformed values at the shop's service and expects an orderly answer with status 200. The
 * first test collects the field names that occur in the endpoints' own sources, puts one odd value
 * under all of them at once and asks each endpoint by each of its methods. The second posts
 * unreadable bodies to the pages beside the endpoints.
 */
import { expect, test, vi } from 'vitest'
import { newRootGroups, type EndpointName, type Group } from '../src/domain/endpoints'
import { methodsOf } from '../src/domain/methods'
import { endpointNames } from './endpoints/index'
import { openShop } from './test-shop'

/**
 * Raw source text, loaded at once: the names are matched in the code itself, so a field that a new
 * endpoint reads in the same way joins the test without a list to keep.
 */
const sources = import.meta.glob<string>('./endpoints/**/*.ts', { query: '?raw', import: 'default', eager: true })
/** Every name by which an endpoint reads something. */
const fields = [
  ...new Set(
    Object.values(sources).flatMap((text) =>
      [...text.matchAll(/\((?:call, )?'(\w+)'|data\.(\w+)/g)].map(([, one, other]) => one ?? other),
    ),
  ),
]

function addressOf(name: EndpointName): string {
  const [group, key] = name.split('.')
  // Both forms end where parameters can follow: after "?" or, since r= has already opened the
  // query, after "&".
  return `http://shop${newRootGroups.includes(group as Group) ? `/api/${group}/${key}?` : `/web/index.php?r=${group}/${key}&`}`
}

test.each<[string, unknown]>([
  ['a record that pretends to be a text', { toString: 1, valueOf: 1 }],
  ['a list of nothing', [null]],
  ['a record of nothing', { 0: null }],
  ['a name that every record has', 'constructor'],
  ['a number beyond all others', 1e308],
  ['a list as text', '[null, 1]'],
])('no endpoint stumbles over %s', async (_, value) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { service, world } = openShop()
  const [buyer, , owner] = world.accounts.all
  const body = JSON.stringify(Object.fromEntries(fields.map((field) => [field, value])))
  const text = typeof value === 'string' ? value : JSON.stringify(value)
  const query = String(new URLSearchParams(fields.map((field) => [field, text])))
  const stumbled: string[] = []
  for (const name of endpointNames)
    for (const method of methodsOf(name))
      for (const { token } of [{ token: '' }, name.startsWith('app_admin.') ? owner : buyer]) {
        // This is false for any method but POST, and spreading false adds nothing, so such a
        // request has no body and carries the values in its query.
        const posts = method === 'POST' && { method, body }
        const asked = new Request(addressOf(name) + (posts ? '' : query), { ...posts, headers: { 'X-Access-Token': token } })
        // A rejected call turns into its message here, so the loop goes on and the list names each
        // failure.
        const status = await service.fetch(asked)!.then((answer) => answer.status, String)
        if (status !== 200) stumbled.push(`${method} ${name}: ${status}`)
      }
  expect(stumbled).toEqual([])
})

test('the pages and services beside the app refuse what they can not read', async () => {
  const { service } = openShop()
  for (const room of ['phone/pay', 'phone/bill', 'phone/message', 'phone/cashier', 'site/partner', 'site/partner/order'])
    for (const body of ['null', '{"broken', '[]', '{"order":null}', 'x'.repeat(1_000_000)])
      expect((await service.fetch(new Request(`http://shop/${room}`, { method: 'POST', body })))?.status).toBe(200)
})
