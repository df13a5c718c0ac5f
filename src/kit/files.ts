import { fetchCode } from './code'
import { net } from './net'
import { onDemand } from './on-demand'
import type { ShellFiles } from './shell'
import { restTaps } from './taps'

export interface Files extends ShellFiles {
  /** In pixels. */
  imageSize(url: string): Promise<{ width: number; height: number }>
  /** A smaller copy of a picture, of so many points at most; rejects where it can't be read. */
  compressImage(path: string, quality?: number, mostPoints?: number): Promise<string>
  /** The picture alone, as large as phones can draw it, without what cameras write beside it: above all, where it was taken. */
  bareImage(path: string): Promise<string>
  previewImage(urls: string[], current?: number): void
  /** The local path of a downloaded file. */
  download(url: string): Promise<string>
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

/** What makes something of pictures comes with the first of them. */
const pictures = onDemand<typeof import('./made-pictures').madePictures>(
  async () => (await import('./made-pictures')).madePictures,
  { imageSize: true, compressImage: true, bareImage: true, saveToAlbum: true, upload: true },
)

/** The person is still choosing, or has left without a word, as older phones do. */
let picker: HTMLInputElement | undefined

export const files: Files = {
  ...pictures,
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
      // A second tap would open another one, and what is chosen in this would be lost.
      restTaps()
    }),
  async previewImage(urls, current = 0) {
    const { showPictures } = await fetchCode(() => import('./picture-preview'))
    showPictures(urls, current)
  },
  download: async (url) => URL.createObjectURL(await net.download(url)),
  keep: (blob) => URL.createObjectURL(blob),
  drop: (path) => URL.revokeObjectURL(path),
}
