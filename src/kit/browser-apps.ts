import { device as browser } from './device'
import { feedback } from './feedback'
import { addressOf, type OtherApps, type Sharing } from './other-apps'
import { visibleWindow } from './outer-window'
import type { Logins } from './shell'

const NO_PLACES = '暂不支持从地图选择'

/** Every way in that is left leads over a number or a password. */
const refuse = async () => {
  throw { errMsg: 'login:fail not supported', msg: '请使用短信验证码登录' }
}
const logins: Logins = {
  preLogin: refuse,
  oneTap: refuse,
  closeAuthView: async () => {},
  phoneNumber: refuse,
  providers: async () => [],
  authorize: refuse,
}

/** Browsers let nobody share who hasn't just touched something. */
async function offerLink(title: string, url: string): Promise<void> {
  const { confirm } = await feedback.showModal({ title: '分享给朋友', content: title || url, confirmText: '复制链接' })
  if (!confirm) throw { errMsg: 'share:fail cancel' }
  await browser.copy(url)
  feedback.showToast({ title: '链接已复制，去发给朋友吧' })
}

/** Somebody has closed the phone's own sheet, or tapped twice: it is open already. */
const leaves = ['AbortError', 'InvalidStateError']

const sharing: Sharing = {
  openMiniProgram: async () => {
    throw { errMsg: 'launchMiniProgram:fail not supported' }
  },
  async share({ title = '', ...content }) {
    const url = addressOf(content)
    try {
      await navigator.share({ title, text: title, url })
    } catch (failure) {
      if (leaves.includes((failure as Error).name)) throw { errMsg: 'share:fail cancel' }
      await offerLink(title, url)
    }
  },
}

/** What a browser does by itself, where no shell brings the apps of its phone. */
export const browserApps: OtherApps = {
  logins,
  sharing,
  device: {
    call: (number) => void location.assign(`tel:${number}`),
    async openMap({ latitude, longitude, name, address }) {
      const place = address || `${latitude}, ${longitude}`
      const { confirm } = await feedback.showModal({ title: name || '位置', content: place, confirmText: '复制地址' })
      if (confirm) await browser.copy(place)
    },
    async choosePlace() {
      feedback.showToast({ title: NO_PLACES })
      throw { errMsg: 'chooseLocation:fail not supported' }
    },
    // Other sites don't open inside the phone that is drawn on a wide window.
    openStore: async (url) => visibleWindow().location.assign(url),
  },
}
