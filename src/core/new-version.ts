import { compareVersion } from '@/domain/version'
import { phone } from '@/kit'
import { isDrawnPhone } from '@/kit/identity'
import { inTime } from '@/kit/other-apps'
import { shell } from '@/kit/shell'
import { appIdentity } from '@/siteinfo'

const UPDATE = '当前App有版本更新，请前往App Store下载更新'

/** Leads to the store where it has a newer version than this one, which may not go on. */
export async function leadToStore(offered: string, installed: string): Promise<void> {
  if (compareVersion(offered, installed) !== 1) return
  await phone.feedback.showModal({ content: UPDATE, confirmColor: '#ee6666', showCancel: false, required: true })
  await inTime(phone.device.openStore(appIdentity.appStoreUrl)).catch(() => {})
  // A web view's way to quit is a step back, which would call the store off again.
  if (isDrawnPhone || shell?.device?.quit) phone.device.quit()
}
