import { api } from '@/core/asking/api'
import type { request } from '@/core/asking/request'
import { need } from '@/core/asking/until-there'
import { phone } from '@/kit'
import { isCancelled } from '@/kit/other-apps'
import type { Failure, MiniProgram } from '@/kit/shell'
import { siteinfo } from '@/siteinfo'

/** The shop's mini programs, by what they open, and their edition. */
export interface Programs {
  /** Cards of what the app shares. */
  sharing_sets: string
  /** Cards of campaigns. */
  share_appid: string
  coupon_appid: string
  /** What the app itself leads to. */
  jump_appid: string
  env_type: number | string
}

export const NO_WECHAT = '当前环境不支持微信操作!'
const RELEASED = 0
const PREVIEW = 2

/** The edition of a mini program that belongs to this build of the app. */
const edition = () => (siteinfo.envVersion === 'release' ? RELEASED : PREVIEW)

/** What the servers name; nothing when they refuse. After a tap `ask` is `request`: a lost answer is told then. */
export async function askPrograms(ask: typeof request = need): Promise<Partial<Programs>> {
  const { data } = await ask({ url: api.share.get_app_jump, shape: { app_config: { env_type: '' } } })
  return data?.app_config ?? {}
}

/** Opens a mini program in WeChat, or says that there is none. */
export async function openMiniProgram({ id, path, type = edition() }: Omit<MiniProgram, 'type'> & { type?: number }) {
  try {
    await phone.sharing.openMiniProgram({ id, path, type })
  } catch (failure) {
    if (!isCancelled(failure)) phone.feedback.showToast({ title: (failure as Partial<Failure>).msg || NO_WECHAT })
  }
}

export const visitMiniProgram = (id: string, path: string): Promise<void> => openMiniProgram({ id, path })
