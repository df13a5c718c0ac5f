/*
 * Takes one picture from choosing through compressing and uploading to saving it as the account's
 * avatar, then refreshes the user's data in the store. Whatever happens after the choice ends in a
 * text for the caller, not in an exception.
 */
import { sendPicture } from '@/composables/pictures'
import { api } from '@/core/asking/api'
import { newAttempt } from '@/core/asking/attempt'
import { insist } from '@/core/asking/insist'
import { NO_ANSWER, request, type RequestFailure } from '@/core/asking/request'
import { codes } from '@/domain/api-response'
import { mostPoints } from '@/domain/pictures'
import { phone } from '@/kit'
import { store } from '@/store'

const QUALITY = 0.8

/** Lets the person choose a picture of themselves. Gives what there is to say about it; nothing when they chose none. */
export async function changeAvatar(): Promise<string | undefined> {
  // A failed or cancelled choice becomes an empty list, so it ends quietly below.
  const [filePath] = await phone.files.chooseImage({ count: 1 }).catch(() => [])
  if (!filePath) return undefined
  const endWait = phone.feedback.showLoading({ title: '修改中', mask: true })
  try {
    const avatar = await sendPicture(filePath, (path) => phone.files.compressImage(path, QUALITY, mostPoints.portrait))
    // The attempt is made once, outside the function given to insist, so a repeated request
    // carries the same one.
    const chosen = { url: api.set_up.avatar, method: 'POST', data: { avatar }, attempt: newAttempt() } as const
    const { code, msg } = await insist(() => request(chosen))
    if (code !== codes.ok) return msg
    await store.dispatch('user/info', { refresh: true })
    return '修改成功'
  } catch (failure) {
    return (failure as RequestFailure).msg || NO_ANSWER.msg
  } finally {
    endWait()
  }
}
