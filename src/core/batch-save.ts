import { phone } from '@/kit'
import { isCancelled } from '@/kit/other-apps'
import { followTap } from '@/kit/taps'

const labels = { image: '图片', video: '视频' }

/** Saves pictures or videos to the phone's album, all or "fail". */
export async function batchSave(urls: string | string[], kind: 'image' | 'video' = 'image'): Promise<'success'> {
  const { feedback, files } = phone
  // A second tap saves nothing once more.
  followTap()()
  feedback.showLoading({ title: `${labels[kind]}保存中`, mask: true })
  try {
    const paths = await Promise.all(
      [urls].flat().map((url) => {
        // Browsers take an empty address for that of the page.
        if (!url) throw new Error('nothing to save')
        return files.download(url)
      }),
    )
    await files.saveToAlbum(paths, kind)
  } catch (failure) {
    feedback.hideLoading()
    if (!isCancelled(failure)) feedback.showToast({ title: '下载失败' })
    throw 'fail'
  }
  feedback.hideLoading()
  return 'success'
}
