import { utils } from '@/core/utils'
import { phone } from '@/kit'

/** Saves pictures to the phone's album, and says so. Gives whether they are there. */
export async function savePictures(urls: string | string[]): Promise<boolean> {
  const saved = await utils.batchSave(urls).catch(() => undefined)
  if (saved) phone.feedback.showToast({ title: '保存成功' })
  return Boolean(saved)
}
