/*
 * Makes the browser pass for an iPhone and saves pictures through a faked share sheet, which first
 * refuses for lateness, then accepts, then is dismissed.
 */
import { expect, test, vi } from 'vitest'
import { savePictures } from '@/composables/save-pictures'
import { phone as device } from '.'
import { visit } from '../../tests/visit'

const refusal = (name: string) => new DOMException('', name)

test('on an iPhone its own sheet puts pictures among the photographs, after another tap where they took long', async () => {
  const share = vi.fn<(shared: ShareData) => Promise<void>>()
  Object.assign(navigator, { share, canShare: () => true })
  vi.spyOn(CSS, 'supports').mockReturnValue(true)
  const phone = await visit('/pages/customer/index')
  // A drawing, so that saving has to turn it into a PNG first.
  const picture = device.files.keep(
    new Blob(['<svg xmlns="http://www.w3.org/2000/svg" width="4" height="4"/>'], { type: 'image/svg+xml' }),
  )

  share.mockRejectedValueOnce(refusal('NotAllowedError')).mockResolvedValueOnce()
  // Not awaited yet, since it goes on only after the tap on 保存.
  const saved = savePictures([picture, picture])
  await phone.sees('图片已经准备好了')
  await phone.tap('保存')
  expect(await saved).toBe(true)
  await phone.sees('保存成功')
  expect(share.mock.lastCall![0].files!.map(({ type }) => type)).toEqual(['image/png', 'image/png'])

  // A dismissed sheet asks nothing more and doesn't count as a failed download.
  share.mockRejectedValueOnce(refusal('AbortError'))
  expect(await savePictures(picture)).toBe(false)
  expect(phone.text()).not.toContain('下载失败')
  // Uncovers whatever the browser itself has under these names.
  Reflect.deleteProperty(navigator, 'share')
  Reflect.deleteProperty(navigator, 'canShare')
})
