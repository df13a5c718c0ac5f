import { tell } from '@/composables/asking/action'
import { utils } from '@/core/utils'

/** Saves pictures to the phone's album, and says so. Gives whether they are there. */
export async function savePictures(urls: string | string[]): Promise<boolean> {
  const saved = await utils.batchSave(urls).catch(() => undefined)
  if (saved) tell('保存成功')
  return Boolean(saved)
}
