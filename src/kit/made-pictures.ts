import { feedback } from './feedback'
import type { Files } from './files'
import { net } from './net'
import { upload } from './upload'

/** Whether this is really an iPhone or an iPad, as the document asks too. */
const isIphone = () => CSS.supports('-webkit-touch-callout', 'none')

/** Of the shorter side, in px: a long screenshot stays as wide as it is, and can be read. */
const SHORTER_SIDE = 1280
/** Width times height: iPhones draw nothing larger. */
const DRAWABLE = 4096 ** 2
const PHOTOGRAPH = 'image/jpeg'

async function decoded(url: string): Promise<HTMLImageElement> {
  const picture = new Image()
  picture.src = url
  await picture.decode()
  return picture
}

interface Drawing {
  type: string
  quality?: number
  /** In px. */
  shorterSide?: number
  /** Width times height. */
  mostPoints?: number
}

/** A picture drawn anew: nothing but what can be seen goes along. */
async function drawn(path: string, { type, quality, shorterSide = Infinity, mostPoints = DRAWABLE }: Drawing): Promise<string> {
  const picture = await decoded(path)
  const { naturalWidth: width, naturalHeight: height } = picture
  const scale = Math.min(1, shorterSide / Math.min(width, height), Math.sqrt(mostPoints / (width * height)))
  const canvas = Object.assign(document.createElement('canvas'), {
    width: width * scale,
    height: height * scale,
  })
  const paper = canvas.getContext('2d')!
  if (type === PHOTOGRAPH) {
    // They can't be seen through.
    paper.fillStyle = '#fff'
    paper.fillRect(0, 0, canvas.width, canvas.height)
  }
  paper.drawImage(picture, 0, 0, canvas.width, canvas.height)
  const blob = await new Promise<Blob | null>((done) => canvas.toBlob(done, type, quality))
  if (!blob) throw new Error('The picture is too large to be drawn')
  return URL.createObjectURL(blob)
}

/** Albums hold photographs: a drawing becomes one. */
async function asPhotograph(path: string): Promise<string> {
  const { type } = await net.download(path)
  return type.includes('svg') ? drawn(path, { type: 'image/png' }) : path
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

export const madePictures: Pick<Files, 'imageSize' | 'compressImage' | 'bareImage' | 'saveToAlbum' | 'upload'> = {
  async imageSize(url) {
    const { naturalWidth: width, naturalHeight: height } = await decoded(url)
    return { width, height }
  },
  compressImage: (path, quality = 0.8, mostPoints) =>
    drawn(path, { type: PHOTOGRAPH, quality, shorterSide: SHORTER_SIDE, mostPoints }),
  async bareImage(path) {
    const { type } = await net.download(path)
    // The servers take no GIFs: they arrive as their first picture, and can be seen through as before.
    const kept = type === 'image/gif' ? 'image/png' : type
    return drawn(path, { type: /png|webp/.test(kept) ? kept : PHOTOGRAPH, quality: 0.92 })
  },
  async saveToAlbum(paths, kind) {
    const made = await Promise.all(paths.map((path) => (kind === 'image' ? asPhotograph(path) : path)))
    const names = made.map((_, place) => `vexo-${Date.now() + place}.${kind === 'image' ? 'png' : 'mp4'}`)
    if (isIphone()) {
      const blobs = await Promise.all(made.map((path) => net.download(path)))
      const kept = blobs.map((blob, place) => new File([blob], names[place], { type: blob.type }))
      if (navigator.canShare?.({ files: kept })) return offerToKeep(kept)
    }
    made.forEach((href, place) => Object.assign(document.createElement('a'), { href, download: names[place] }).click())
  },
  async upload({ url, filePath, name, headers, form, onProgress, signal }) {
    const body = new FormData()
    body.append(name, await net.download(filePath), 'picture.jpg')
    for (const [key, value] of Object.entries(form)) body.append(key, value)
    return upload({ url, headers, body, onProgress, signal })
  },
}
