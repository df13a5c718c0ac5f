/*
 * Opens the customer service inside the web page in three ways and reads the address of its
 * iframe: name and id of the user must be in it, the access token must not.
 */
import { expect, test } from 'vitest'
import { linkTo } from '@/kit/query'
import { store } from '@/store'
import { visit } from '../../../tests/visit'

test('the customer service knows who asks, and gets nothing to log in with', async () => {
  const phone = await visit('/pages/user-center/user-center', { as: 'collector' })
  await phone.until(() => store.state.user.info && store.state.mallConfig.mallSetting.web_service_url)
  const { web_service_url } = store.state.mallConfig.mallSetting
  const service = linkTo('/pages/web/web', { url: encodeURIComponent(web_service_url) })
  const beginAnew = async (at: string) => {
    // Without the stored config, and with the next two answers for it lost, the page has to begin
    // with no config at hand.
    localStorage.removeItem('vexo:_APP_CONFIG')
    phone.behaves('new_integral.config', 'lost', 2)
    await phone.restart(at)
  }
  for (const begin of [phone.page().$pages.open, phone.restart, beginAnew]) {
    await begin(service)
    const frame = await phone.until(() => phone.element.querySelector('iframe'))
    const query = new URL(frame.src).searchParams
    expect(Object.fromEntries(query)).toMatchObject({ visiter_name: '盲盒收藏家', user_id: '10001' })
    expect(query.get('visiter_id')).toMatch(/^[\da-f]{64}$/)
    expect(frame.src).not.toContain(store.state.user.accessToken)
  }
})
