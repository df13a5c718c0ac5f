/*
 * Checks the page that shows a text from an endpoint named in its link. The query gives the
 * address, the title, where in the answer the text stands and perhaps data to send. Links that
 * name another endpoint, another server or additional parameters must be turned down before
 * anything is asked.
 */
import { expect, test } from 'vitest'
import { api } from '@/core/asking/api'
import type { EndpointName } from '@/domain/endpoints'
import { linkTo } from '@/kit/query'
import { visit } from '../../../tests/visit'

const PAGE = '/pages/rules/index'
const open = (query: object, behaves = {}) => visit(linkTo(PAGE, { ...query }), { as: 'collector', behaves })

/**
 * A row holds the words for the test name, the endpoint, the query, the answer and the text
 * expected on the page. `keys` is a path into the answer, `key` a single field, and `no` takes the
 * answer as it is.
 */
const answers: [string, EndpointName, object, unknown, string][] = [
  ['a field in a field', 'check_in.index', { keys: ['config', 'rule'] }, { config: { rule: '<p>每天一次</p>' } }, '每天一次'],
  ['a field', 'task.get_nurture', { key: 'rule', data: { id: 3 } }, { rule: '<p>养成规则</p>' }, '养成规则'],
  ['the whole answer', 'invite_new.get_rules', { key: 'no' }, '<p>邀请规则</p>', '邀请规则'],
]

test.each(answers)('the text is %s of the answer', async (_, name, query, data, text) => {
  // A name such as `check_in.index` is also the path to its address: group `check_in`, key
  // `index`.
  const [group, key] = name.split('.')
  const url = (api as any)[group][key]
  const phone = await open({ url, title: '活动规则', ...query }, { [name]: { data } })
  await phone.sees(text)
  await phone.sees('活动规则')
  // The number 3 has travelled through the link and arrives as text.
  if ('data' in query) expect(phone.asked(name)[0]).toMatchObject({ id: '3' })
})

test('what the servers refuse is told, and the title stays', async () => {
  const refusal = { 'invite_new.get_rules': { code: 1, msg: '活动已结束' } }
  const phone = await open({ url: api.invite_new.get_rules, key: 'no', title: '活动规则' }, refusal)
  await phone.sees('提示 活动已结束')
  await phone.misses('活动规则')
})

test.each([
  ['another endpoint', { url: api.order.cancel, data: { id: 5 } }],
  ['more than it needs', { url: api.ecard.index, data: { order_id: 5, r: 'order/cancel' } }],
  ['another server', { url: 'https://example.com/rules', key: 'no' }],
])('a link can not have %s asked', async (_, query) => {
  const phone = await open(query)
  await phone.sees('链接无效')
  expect([...phone.asked('order.cancel'), ...phone.asked('ecard.index')]).toEqual([])
})
