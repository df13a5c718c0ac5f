import { reactive } from 'vue'
import { tell } from '@/composables/asking/action'
import { useLife, type Life } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { upload, type UploadOptions } from '@/core/asking/upload'
import { codes, type ApiResponse } from '@/domain/api-response'
import { phone } from '@/kit'
import { readJson } from '@/kit/query'
import { loginFirst } from './login-first'

export interface AttachedPicture {
  /** As it was chosen. */
  original: string
  /** Made small, to be shown and sent; empty until then. */
  path: string
  /** At the servers, once it is there. */
  url: string
  /** How much of it has left the phone, from 0 to 1. */
  progress: number
  state: 'sending' | 'sent' | 'failed'
}

/** Pictures that go along with a form. */
export interface AttachedPictures {
  most: number
  /** As they were chosen. */
  all: AttachedPicture[]
  /** The addresses of those that are there, as they were chosen. */
  readonly urls: string[]
  /** The person chooses some: they are on their way at once. */
  add(): Promise<void>
  retry(picture: AttachedPicture): void
  remove(picture: AttachedPicture): void
  /** Waits for those on their way. Gives whether all are there. */
  arrive(): Promise<boolean>
}

const FAILED = '上传图片失败'
const UNREADABLE = 'unreadable'
/** Higher ones are made smaller, in px. */
const SMALL = 200
const QUALITY = 0.6

/** Trying again doesn't help here, unless only the code didn't come, which says so. */
const unreadable = (failure: Partial<ApiResponse>) =>
  Promise.reject(failure.msg ? failure : { code: UNREADABLE, msg: '这张图片打不开，请换一张' })

async function madeSmall(path: string, mostPoints?: number): Promise<string> {
  const { height } = await phone.files.imageSize(path)
  return height > SMALL ? phone.files.compressImage(path, QUALITY, mostPoints) : phone.files.bareImage(path)
}

async function send(filePath: string, options: Pick<UploadOptions, 'onProgress' | 'signal'> = {}): Promise<string> {
  const { data } = await upload({ url: api.upload.file, filePath, fileType: 'image', ...options })
  const answer = readJson(data)
  if (answer?.code === codes.ok && answer.data?.url) return answer.data.url
  throw answer
}

/** Sends one picture, and gives its address at the servers. It goes as large as it is, unless something else is made of it. */
export async function sendPicture(
  path: string,
  make: (path: string) => Promise<string> = phone.files.bareImage,
): Promise<string> {
  const made = await make(path).catch(unreadable)
  return send(made).finally(() => phone.files.drop(made))
}

/** What to say about a picture that didn't arrive. */
export function pictureFailure(failure: unknown): string {
  const { msg } = (failure ?? {}) as Partial<ApiResponse>
  return msg ? `${FAILED}：${msg}` : FAILED
}

/** `mostPoints`, width times height, where everybody sees them. */
export function createPictures(life: Life, most: number, mostPoints?: number): AttachedPictures {
  const underWay = new Set<Promise<void>>()
  /** These end the upload of a picture that was taken out again: it would only hold up the others. */
  const breakers = new Map<string, AbortController>()

  async function bring(picture: AttachedPicture): Promise<void> {
    Object.assign(picture, { state: 'sending', progress: 0 })
    const breaker = new AbortController()
    breakers.set(picture.original, breaker)
    try {
      picture.path ||= await madeSmall(picture.original, mostPoints).catch(unreadable)
      const onProgress = (share: number) => void (picture.progress = share)
      const url = await send(picture.path, { onProgress, signal: breaker.signal })
      if (!list.all.includes(picture)) return
      Object.assign(picture, { url, state: 'sent' })
    } catch (failure) {
      if (!list.all.includes(picture)) return phone.files.drop(picture.path)
      picture.state = 'failed'
      tell(pictureFailure(failure))
      const { code } = (failure ?? {}) as { code?: unknown }
      if (code === UNREADABLE) list.remove(picture)
      if (code === codes.loggedOut) loginFirst()
    }
  }

  function start(picture: AttachedPicture): void {
    const way = life.keep(bring(picture)).finally(() => underWay.delete(way))
    underWay.add(way)
  }

  function forget({ original, path }: AttachedPicture): void {
    breakers.get(original)?.abort()
    breakers.delete(original)
    for (const file of [original, path]) phone.files.drop(file)
  }

  const list: AttachedPictures = reactive({
    most,
    all: [] as AttachedPicture[],
    get urls(): string[] {
      return list.all.flatMap(({ url }) => url || [])
    },
    async add() {
      if (!loginFirst()) return
      const paths = await phone.files.chooseImage({ count: most - list.all.length }).catch(() => [])
      const place = list.all.length
      const chosen = paths.slice(0, most - place)
      list.all.push(...chosen.map((original) => ({ original, path: '', url: '', progress: 0, state: 'sending' as const })))
      list.all.slice(place).forEach(start)
    },
    retry(picture: AttachedPicture) {
      if (picture.state === 'failed') start(picture)
    },
    remove(picture: AttachedPicture) {
      list.all = list.all.filter((other) => other !== picture)
      forget(picture)
    },
    async arrive() {
      while (underWay.size) await Promise.all(underWay)
      return list.all.every(({ state }) => state === 'sent')
    },
  })
  life.own(() => list.all.splice(0).forEach(forget))
  return list
}

/** Pictures that the person adds to a form of this page, at most so many. */
export const usePictures = (most: number): AttachedPictures => createPictures(useLife(), most)
