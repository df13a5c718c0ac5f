import { askPhoneService } from './phone-services'
import { askPhone } from './phone-sheet'
import { linkTo, type QueryInput } from './query'

export interface ShareContent {
  title?: string
  summary?: string
  href?: string
  imageUrl?: string
  path?: string
  /** What belongs to the path. */
  params?: QueryInput
  /** Goes out as this program's card; `href` is for those who can't open it. */
  miniProgram?: MiniProgram
}

export interface MiniProgram {
  id: string
  path: string
  /** 0 released, 1 test, 2 preview. */
  type: number
}

export interface ShareService {
  id: string
  launchMiniProgram(program: MiniProgram): Promise<void>
}

export interface Sharing {
  /** The apps on this phone that take something shared. */
  services(): Promise<ShareService[]>
  /** Rejects when the person does not share. */
  share(content: ShareContent): Promise<void>
}

const weixin: ShareService = {
  id: 'weixin',
  async launchMiniProgram({ id, path }) {
    await askPhone({
      app: '微信',
      title: '打开小程序',
      lines: [id, path],
      choices: [{ label: '返回 vexo购', value: 'back', kind: 'main' }],
    })
  },
}

export const sharing: Sharing = {
  services: async () => [weixin],
  async share({ title = '', summary, imageUrl, path, params, miniProgram }) {
    const choice = await askPhone({
      app: '微信',
      title: '发送给朋友',
      picture: imageUrl,
      lines: [title, summary ?? ''].filter(Boolean),
      choices: [
        { label: '发送', value: 'ok', kind: 'main' },
        { label: '取消', value: 'cancel' },
      ],
    })
    if (choice === 'cancel') throw { errMsg: 'share:fail cancel' }
    const link = miniProgram?.path ?? (path && linkTo(path, params))
    // It is on its way, whatever becomes of it.
    if (link) await askPhoneService('message', { link }).catch(() => {})
  },
}
