import { refuse, type Call, type Handlers } from '../handler'
import { related, SIM_NUMBER, type Account } from '../world/accounts'

const loginResult = (account: Account, accounts: Account[] = [account]) => ({
  access_token: account.token,
  user_id: account.id,
  related_accounts: accounts.map(related),
})

/** WeChat and Apple vouch for a person; somebody new gets an account. */
const byIdentity = ({ world }: Call, unionid: string) => {
  if (!unionid) refuse('授权已失效，请重新登录')
  return loginResult(
    world.accounts.byUnionId(unionid) ?? world.accounts.register({ nickname: '新朋友', mobile: '', unionid, isNew: true }),
  )
}

export const app_api = {
  quick_login({ world, text }) {
    const mobile = text('openid')
    if (mobile !== SIM_NUMBER || text('access_token') !== `carrier-${SIM_NUMBER}`) refuse('授权已失效，请重新登录')
    const accounts = world.accounts.ofMobile(mobile)
    return loginResult(accounts[0] ?? world.accounts.register({ nickname: '新朋友', mobile, isNew: true }), accounts)
  },
  wx_app_login: (call) => byIdentity(call, call.text('code')),
  apple_app_login: (call) => byIdentity(call, call.text('unionid')),
} satisfies Handlers<'app_api'>
