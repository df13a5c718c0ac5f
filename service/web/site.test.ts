/*
 * Fetches both policy pages through the service and checks that they have their heading and no
 * link, while the words about closing the account remain as plain text.
 */
import { expect, test } from 'vitest'
import { openShop } from '../test-shop'

test('the policies on the web site lead into no page of the app: they name it in plain words', async () => {
  const { service } = openShop()
  for (const page of ['privacy', 'agreement']) {
    const text = await (await service.fetch(new Request(`http://shop/site/${page}.html`)))!.text()
    expect(text).toMatch(/<h1>(隐私政策|用户购买协议)/)
    expect(text).not.toContain('<a ')
  }
  expect(await (await service.fetch(new Request('http://shop/site/privacy.html')))!.text()).toContain('或者注销账号。')
})
