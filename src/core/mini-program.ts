import { phone } from '@/kit'
import type { MiniProgram } from '@/kit/sharing'
import { siteinfo } from '@/siteinfo'

const NO_WECHAT = '当前环境不支持微信操作!'
const RELEASED = 0
const PREVIEW = 2

/** The edition of a mini program that belongs to this build of the app. */
const edition = () => (siteinfo.envVersion === 'release' ? RELEASED : PREVIEW)

/** Opens a mini program in WeChat. False when the phone has no WeChat. */
export async function openMiniProgram({ id, path, type = edition() }: Omit<MiniProgram, 'type'> & { type?: number }) {
  const weixin = (await phone.sharing.services()).find((service) => service.id === 'weixin')
  await weixin?.launchMiniProgram({ id, path, type })
  return Boolean(weixin)
}

/** The same for an offer: a phone without WeChat is told to the person. */
export async function visitMiniProgram(id: string, path: string): Promise<void> {
  try {
    if (!(await openMiniProgram({ id, path }))) phone.feedback.showToast({ title: NO_WECHAT })
  } catch (failure) {
    console.info('WeChat did not open', failure)
  }
}
