import { fetchCode } from './code'
import { net } from './net'

export interface Files {
  /** Local paths of pictures from the album, or of one that the camera takes; rejects when there is none. */
  chooseImage(options?: { count?: number; camera?: boolean }): Promise<string[]>
  /** In pixels. */
  imageSize(url: string): Promise<{ width: number; height: number }>
  /** A smaller copy of a picture, of so many points at most; rejects where it can't be read. */
  compressImage(path: string, quality?: number, mostPoints?: number): Promise<string>
  /** The picture alone, as large as phones can draw it, without what cameras write beside it: above all, where it was taken. */
  bareImage(path: string): Promise<string>
  previewImage(urls: string[], current?: number): void
  /** The local path of a downloaded file. */
  download(url: string): Promise<string>
  /** Rejects with "cancel" in its `errMsg` when the person would rather not. */
  saveToAlbum(paths: string[], kind: 'image' | 'video'): Promise<void>
  /** Sends a local file as the part "file" of a form; gives the answer's text. */
  upload(options: {
    url: string
    filePath: string
    name: string
    headers: Record<string, string>
    form: Record<string, string>
    /** Hears how much has left the phone, from 0 to 1. */
    onProgress?: (share: number) => void
    /** Ends it: nobody needs it any more. */
    signal?: AbortSignal
  }): Promise<string>
  /** A local path for a picture made in the app. */
  keep(blob: Blob): string
  /** Nobody shows or sends this local file any more. */
  drop(path: string): void
}

/** Of the shorter side, in px: a long screenshot stays as wide as it is, and can be read. */
const SHORTER_SIDE = 1280
/** Width times height: iPhones draw nothing larger. */
const DRAWABLE = 4096 ** 2
const PHOTOGRAPH = 'image/jpeg'

export async function decoded(url: string): Promise<HTMLImageElement> {
  const picture = new Image()
  picture.src = url
  await picture.decode()
  return picture
}

interface Drawing {
  type: string
  quality: number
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

/** The person is still choosing, or has left without a word, as older phones do. */
let picker: HTMLInputElement | undefined

export const files: Files = {
  chooseImage: ({ count = 1, camera = false } = {}) =>
    new Promise((resolve, reject) => {
      picker?.dispatchEvent(new Event('cancel'))
      const field = Object.assign(document.createElement('input'), { type: 'file', accept: 'image/*', multiple: count > 1 })
      if (camera) field.capture = 'environment'
      const leave = () => {
        field.remove()
        picker = undefined
      }
      field.onchange = () => {
        leave()
        resolve([...(field.files ?? [])].slice(0, count).map((file) => URL.createObjectURL(file)))
      }
      field.oncancel = () => {
        leave()
        reject({ errMsg: 'chooseImage:fail cancel' })
      }
      // iPhones clear away a field that stands nowhere, and with it the photograph that is still on its way.
      field.hidden = true
      document.body.append(field)
      picker = field
      field.click()
    }),
  async imageSize(url) {
    const { naturalWidth: width, naturalHeight: height } = await decoded(url)
    return { width, height }
  },
  compressImage: (path, quality = 0.8, mostPoints) =>
    drawn(path, { type: PHOTOGRAPH, quality, shorterSide: SHORTER_SIDE, mostPoints }),
  async bareImage(path) {
    const { type } = await net.download(path)
    // They move, and no camera makes them.
    if (type === 'image/gif') return path
    return drawn(path, { type: /png|webp/.test(type) ? type : PHOTOGRAPH, quality: 0.92 })
  },
  async previewImage(urls, current = 0) {
    const { showPictures } = await fetchCode(() => import('./picture-preview'))
    showPictures(urls, current)
  },
  download: async (url) => URL.createObjectURL(await net.download(url)),
  async saveToAlbum(paths, kind) {
    const { saveToAlbum } = await fetchCode(() => import('./album'))
    await saveToAlbum(paths, kind)
  },
  async upload({ url, filePath, name, headers, form, onProgress, signal }) {
    const body = new FormData()
    body.append(name, await net.download(filePath), 'picture.jpg')
    for (const [key, value] of Object.entries(form)) body.append(key, value)
    return net.upload({ url, headers, body, onProgress, signal })
  },
  keep: (blob) => URL.createObjectURL(blob),
  drop: (path) => URL.revokeObjectURL(path),
}
