/*
 * Logs people in, registers them and changes their passwords. Each login first settles which
 * account is meant, by identity, proven number or password, and then passes through logIn, which
 * notes it and builds the answer with the token. An identity or proven number without an account
 * gets one from register on the way, whereas change_pwd refuses such a number. Somebody already
 * logged in who calls wx_app_login skips all this.
 */
import { answer, type Call, type Handlers } from '../handler'
import { refuse } from '../refusal'
import { mobileOf, provenMobile } from '../phone-proof'
import { rewardText } from './invite_new'
import { removeAccount } from './set_up'
import { related, SIM_NUMBER, type Account } from '../world/accounts'

const SHORTEST_PASSWORD = 6

const WELCOME = 2

/** Somebody new begins with a gift, and with another one if a friend has sent them. */
function register({ world, number }: Call, known: { mobile?: string; identities?: string[] }): Account {
  // `known` is spread last so that its mobile replaces the empty one; an account that begins with
  // an identity keeps the empty mobile.
  const account = world.accounts.register({ nickname: '新朋友', mobile: '', isNew: true, welcome: [WELCOME], ...known })
  world.coupons.give(account.id, WELCOME)
  world.invitations.welcome(account, world.accounts.byId(number('share_user_id')), number('invite_id'))
  return account
}

/**
 * `accounts` becomes the list of related accounts in the answer. Only quick_login passes the whole
 * list of a number; the other logins name just the account itself.
 */
function logIn({ world }: Call, account: Account, accounts = [account]) {
  world.journal.note(account, 'login', null)
  // Without a gift both parts of the reward stay undefined, and spreading the undefined `gift`
  // adds no share fields to the answer.
  const gift = world.invitations.takeNews(account)
  const { type, reward } = gift ? rewardText(world, gift) : {}
  return {
    ...{ access_token: account.token, user_id: account.id, related_accounts: accounts.map(related) },
    ...(gift && { share_success: 1, share_data: { new_eward_type: type, new_reward: reward } }),
  }
}

/** WeChat and Apple vouch for a person; somebody new gets an account. */
const byIdentity = (call: Call, identity: string) => {
  // An empty identity has to stop here, or everybody who arrives without one would be looked up
  // and registered under the same empty string.
  if (!identity) refuse('授权已失效，请重新登录')
  return logIn(call, call.world.accounts.byIdentity(identity) ?? register(call, { identities: [identity] }))
}

/** The accounts of a number that its owner has proven; a new number gets one. */
const ofOwner = (call: Call, mobile: string) => {
  const accounts = call.world.accounts.ofMobile(mobile)
  // The list is never empty, which is what lets quick_login and code_login take its first account.
  return accounts.length ? accounts : [register(call, { mobile })]
}

export const app_api = {
  quick_login(call) {
    const mobile = call.text('openid')
    if (mobile !== SIM_NUMBER || call.text('access_token') !== `carrier-${SIM_NUMBER}`) refuse('授权已失效，请重新登录')
    const accounts = ofOwner(call, mobile)
    return logIn(call, accounts[0], accounts)
  },
  /** Whoever is logged in already only shows which WeChat is theirs. */
  wx_app_login(call) {
    const openid = call.text('code')
    if (!call.account) return byIdentity(call, openid)
    call.world.profiles.showWechat(call.account, openid)
    return { post: { openid } }
  },
  bind_open_id({ world, me, text }) {
    world.profiles.bindWechat(me(), text('openid'))
    return answer({ msg: '绑定成功' })
  },
  apple_app_login: (call) => byIdentity(call, call.text('unionid')),

  send_code(call) {
    const refusal = call.world.sms.send(mobileOf(call))
    if (refusal) refuse(refusal)
    return answer({ msg: '验证码已发送，体验环境请输入123456' })
  },
  code_login: (call) => logIn(call, ofOwner(call, provenMobile(call))[0]),
  username_login(call) {
    const account = call.world.passwords.check(mobileOf(call), call.text('password'))
    return answer({ msg: '登录成功', data: logIn(call, account) })
  },
  change_pwd(call) {
    const accounts = call.world.accounts.ofMobile(provenMobile(call))
    if (!accounts.length) refuse('该手机号尚未注册')
    const password = call.text('password')
    if (password.length < SHORTEST_PASSWORD) refuse('请输入6位以上的密码')
    for (const account of accounts) account.password = password
    // All these accounts were found by the same number, so the first one's mobile stands for them
    // all.
    call.world.passwords.forget(accounts[0].mobile)
    return answer({ msg: '密码修改成功' })
  },
  /** Only for the caller's own number: the list opens every account on it. */
  related_accounts(call) {
    const { mobile } = call.me()
    // An account that began with an identity may have no number; it is turned away before the
    // numbers are compared.
    if (!mobile || mobile !== mobileOf(call)) refuse('只能查看本人手机号的账号')
    return call.world.accounts.ofMobile(mobile).map(related)
  },
  log_out: removeAccount,
} satisfies Handlers<'app_api'>
