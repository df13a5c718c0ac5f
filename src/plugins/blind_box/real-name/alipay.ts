import { inform } from '@/core/dialogs'
import { phone } from '@/kit'
import { isCancelled } from '@/kit/other-apps'
import type { Failure } from '@/kit/shell'
import { restTaps } from '@/kit/taps'
import { alipay, siteinfo } from '@/siteinfo'

const RETURN_PAGE = '/aliAuth.html?_mall_id=1&r=system/msg-notify/get-ali-auth&type=1&user_id='

const missing = {
  android: '本机未检测到对应客户端，请先安装对应客户端后重试',
  ios: '本机未检测到支付宝客户端，请先安装支付宝后再重新授权',
}

/**
 * Has Alipay vouch for a person. Gives the code when the phone brings it back, an empty text when the servers have it, and
 * nothing when there is no Alipay, or the person thinks better of it. The person's name and number stay out of the address.
 */
export async function askAlipay(userId: number): Promise<string | undefined> {
  const { platform } = phone.device.systemInfo()
  const { authorisationPage, browserId, androidPackage } = alipay
  const back = siteinfo.aliAuth + RETURN_PAGE + userId
  const page = `${authorisationPage}?app_id=${siteinfo.authAppid}&scope=id_verify&redirect_uri=${back}`
  const scheme = platform === 'android' ? 'alipays' : 'alipay'
  const url = `${scheme}://platformapi/startapp?appId=${browserId}&url=${encodeURIComponent(page)}`
  // A second tap would open it once more.
  restTaps()
  try {
    return await phone.logins.identify?.({ url, androidPackage })
  } catch (failure) {
    const { errMsg, msg } = failure as Partial<Failure>
    // Whoever has lost the code for it was told.
    if ((errMsg || !msg) && !isCancelled(failure)) void inform(msg || missing[platform], { title: '' })
    return undefined
  }
}
