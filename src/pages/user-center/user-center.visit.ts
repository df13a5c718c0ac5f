import { it } from 'vitest'
import { visit } from '../../../tests/visit'

const USER_CENTRE = '/pages/user-center/user-center'

it('shows who is logged in, what they own and how far it is to the next level', async () => {
  const app = await visit(USER_CENTRE, { as: 'collector' })
  await app.sees('盲盒收藏家')
  await app.sees(/距离下一级还需\d+/)
  await app.sees('20000')
  await app.picture('user-centre')
  await app.tap('收货地址')
  await app.arrives('/pages/address/address')
})

it('offers a stranger the login, and no wallets', async () => {
  const app = await visit(USER_CENTRE)
  await app.sees('点击登录')
  await app.picture('user-centre-stranger')
  await app.misses('我的盒子')
  await app.misses('距离下一级')
})
