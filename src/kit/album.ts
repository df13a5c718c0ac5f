import { feedback } from './feedback'
import { decoded, type Files } from './files'
import { net } from './net'
import { isIphone } from './outer-window'

/** Albums hold photographs: a drawing becomes one. */
async function asPhotograph(path: string): Promise<string> {
  const { type } = await net.download(path)
  if (!type.includes('svg')) return path
  const drawing = await decoded(path)
  const canvas = Object.assign(document.createElement('canvas'), { width: drawing.naturalWidth, height: drawing.naturalHeight })
  canvas.getContext('2d')?.drawImage(drawing, 0, 0)
  const blob = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/png'))
  return blob ? URL.createObjectURL(blob) : path
}

/** Whatever an iPhone downloads lies among its files. Its own sheet puts pictures among the photographs. */
async function offerToKeep(kept: File[]): Promise<void> {
  try {
    await navigator.share({ files: kept })
  } catch (failure) {
    // The sheet comes only right after a tap, and the pictures may have taken longer.
    const isLate = (failure as Error).name === 'NotAllowedError'
    feedback.hideLoading()
    const goesOn = isLate && (await feedback.showModal({ content: '图片已经准备好了', confirmText: '保存' })).confirm
    if (!goesOn) throw { errMsg: 'saveToAlbum:fail cancel' }
    await offerToKeep(kept)
  }
}

export const saveToAlbum: Files['saveToAlbum'] = async (paths, kind) => {
  const made = await Promise.all(paths.map((path) => (kind === 'image' ? asPhotograph(path) : path)))
  const names = made.map((_, place) => `vexo-${Date.now() + place}.${kind === 'image' ? 'png' : 'mp4'}`)
  if (isIphone()) {
    const blobs = await Promise.all(made.map((path) => net.download(path)))
    const kept = blobs.map((blob, place) => new File([blob], names[place], { type: blob.type }))
    if (navigator.canShare?.({ files: kept })) return offerToKeep(kept)
  }
  made.forEach((href, place) => Object.assign(document.createElement('a'), { href, download: names[place] }).click())
}
