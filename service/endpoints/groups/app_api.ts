/*
 * Lets people into their accounts by WeChat, Apple, their carrier, a code or a password, and looks
 * after what belongs to a login. The ways in all end in logIn, which notes the login, remembers
 * the phone and gives out the access token. Before that, an identity or a proven number finds its
 * account or has a new one registered, while the password login has no step that registers
 * anybody. Sending a code, renewing a password and listing the accounts of a number do without
 * logIn.
 */
import type { Value } from '../../../src/domain/answers'
import { answer, type Call, type Handlers } from '../../handler'
import { SIM_NUMBER, type Account } from '../../world/people/accounts'
import { refuse } from '../../world/refusal'
import { mobileOf, provenMobile } from '../phone-proof'
import { friendsGift } from './invite_new'
import { removeAccount } from './set_up'

/** Whose link has brought somebody, and to what. */
interface Sender {
  invite_id?: Value
  invite_type?: Value
  share_type?: Value
  share_user_id?: Value
}

/** Somebody new, perhaps by a friend's link. */
const register = ({ world, number }: Call<Sender>, shown: Partial<Pick<Account, 'mobile' | 'identities'>>): Account =>
  world.newcomers.arrive(shown, { by: world.accounts.byId(number('share_user_id')), campaign: number('invite_id') })

/**
 * Each entry carries an access token, so making this list logs every account on it in on the
 * device. Whoever calls this must have made sure that the caller may open them all.
 */
const related = ({ world, device }: Call, accounts: Account[]) =>
  accounts.map((account) => {
    const { id, nickname, avatar } = account
    return { user_id: id, access_token: world.accounts.logIn(account, device), nickname, avatar }
  })

/**
 * The carrier's login passes all accounts of the number. The other ways leave the default, which
 * names just the account itself.
 */
function logIn(call: Call, account: Account, accounts = [account]) {
  const { world, device } = call
  world.journal.note(account, 'login', null)
  world.phones.trust(account.mobile, device)
  return {
    access_token: world.accounts.logIn(account, device),
    user_id: account.id,
    related_accounts: related(call, accounts),
    ...friendsGift(world, account),
  }
}

/** WeChat and Apple vouch for a person, on their phone; somebody new gets an account. */
export const byIdentity = (call: Call<Sender>, code: string) => {
  // A code that stands for no login is refused here, before an account could be looked up or
  // registered for it.
  const identity = call.world.identities.loginOf(code) ?? refuse('授权已失效，请重新登录')
  return logIn(call, call.world.accounts.byIdentity(identity) ?? register(call, { identities: [identity] }))
}

/** The accounts of a number that its owner has proven; a new number gets one. */
const ofOwner = (call: Call<Sender>, mobile: string) => {
  // The result is never empty, which is why callers can take the first account without a check.
  const accounts = call.world.accounts.ofMobile(mobile)
  return accounts.length ? accounts : [register(call, { mobile })]
}

/** What comes along when WeChat or Apple vouch for somebody. */
interface ProvenLogin extends Sender {
  appid: Value
  device_id?: Value
  device_name?: Value
  login_type: Value
  platform: Value
  source: Value
  system?: Value
}

export const app_api = {
  quick_login(
    call: Call<
      Sender & {
        access_token: Value
        app_id: Value
        device_id: Value
        device_name: Value
        login_type: Value
        openid: Value
        system: Value
      }
    >,
  ) {
    const mobile = call.text('openid')
    // Number and token have to fit together. This stands before ofOwner, since that may already
    // register a new account.
    if (mobile !== SIM_NUMBER || call.text('access_token') !== `carrier-${SIM_NUMBER}`) refuse('授权已失效，请重新登录')
    const accounts = ofOwner(call, mobile)
    return logIn(call, accounts[0], accounts)
  },
  /** Whoever is logged in already only shows which WeChat is theirs. */
  wx_app_login(call: Call<ProvenLogin & { code: Value }>) {
    // Without an account this is a login and answers with a token. With one, it only ties the
    // WeChat to the account and answers with the openid.
    if (!call.account) return byIdentity(call, call.text('code'))
    const openid = call.world.identities.loginOf(call.text('code')) ?? refuse('授权已失效，请重新授权')
    call.world.profiles.showWechat(call.account, openid)
    return { post: { openid } }
  },
  bind_open_id({ world, me, text }: Call<{ openid: Value }>) {
    world.profiles.bindWechat(me(), text('openid'))
    return answer({ msg: '绑定成功' })
  },
  apple_app_login: (call: Call<ProvenLogin & { unionid: Value }>) => byIdentity(call, call.text('unionid')),

  send_code(call: Call<{ mobile: Value }>) {
    // A failed sending comes back as a value, the reason to tell the person, so it has to be
    // turned into a refusal here.
    const refusal = call.world.sms.send(mobileOf(call), call.device, call.line)
    if (refusal) refuse(refusal)
    return answer({ msg: '验证码已发送，体验环境请输入123456' })
  },
  // The number comes out of provenMobile rather than straight from the request, because ofOwner
  // opens or registers an account for whatever number it gets. Of several accounts, the first is
  // opened.
  code_login: (
    call: Call<Sender & { app_id: Value; code: Value; device_id: Value; device_name: Value; mobile: Value; system: Value }>,
  ) => logIn(call, ofOwner(call, provenMobile(call, call.text('code')))[0]),
  username_login(
    call: Call<{ device_id: Value; device_name: Value; login_type: Value; mobile: Value; password: Value; system: Value }>,
  ) {
    const account = call.world.passwords.check(mobileOf(call), { phone: call.device, line: call.line }, call.text('password'))
    return answer({ msg: '登录成功', data: logIn(call, account) })
  },
  change_pwd(call: Call<{ code: Value; mobile: Value; password: Value }>) {
    const { passwords } = call.world
    const password = call.text('password')
    // The new password is judged before the code is looked at, so an unfit one is turned down
    // without getting as far as the proof of the number.
    passwords.checkNew(password)
    passwords.renew(provenMobile(call, call.text('code')), call.device, password, call.token)
    return answer({ msg: '密码修改成功' })
  },
  /** Those of the caller's own number, or the caller alone: the list opens every account on it. */
  related_accounts(call: Call<{ mobile: Value }>) {
    const account = call.me()
    // An account without a number is answered alone, as there is no number by which to find
    // others.
    if (!account.mobile) return related(call, [account])
    if (account.mobile !== mobileOf(call)) refuse('只能查看本人手机号的账号')
    return related(call, call.world.accounts.ofMobile(account.mobile))
  },
  log_out: removeAccount,
} satisfies Handlers
