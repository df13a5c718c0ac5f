/*
 * Stands in for WeChat with sheets from `askPhone`: both methods wait for the person's choice, and
 * `share` then passes a link on as a message.
 */
import type { Sharing } from './other-apps'
import { askPhoneService } from './phone-services'
import { askPhone } from './phone-sheet'
import { linkTo } from './query'

export const sharing: Sharing = {
  async openMiniProgram({ id, path }) {
    await askPhone({
      app: '微信',
      title: '打开小程序',
      lines: [id, path],
      choices: [{ label: '返回 vexo购', value: 'back', kind: 'main' }],
    })
  },
  async share({ title = '', imageUrl, path, params, miniProgram }) {
    const choice = await askPhone({
      app: '微信',
      title: '发送给朋友',
      picture: imageUrl,
      lines: title ? [title] : [],
      choices: [
        { label: '发送', value: 'ok', kind: 'main' },
        { label: '取消', value: 'cancel' },
      ],
    })
    // Callers tell a closed sheet from a failure by the "cancel" in `errMsg`.
    if (choice === 'cancel') throw { errMsg: 'share:fail cancel' }
    // The mini program's path goes first; otherwise "/a" with { id: 5 } gives "/a?id=5".
    const link = miniProgram?.path ?? (path && linkTo(path, params))
    // It is on its way, whatever becomes of it.
    if (link) await askPhoneService('message', { link }).catch(() => {})
  },
}
