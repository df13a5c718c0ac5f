import type { SentFile } from '../../fields'
import type { Call, Handlers } from '../../handler'
import { PICTURE_TOO_LARGE } from '../../request-data'
import { refuse } from '../../world/refusal'

const LARGEST = 10 * 1024 * 1024

/** The pictures that people can send, by how their files begin. */
const kinds: [type: string, beginning: RegExp][] = [
  ['image/jpeg', /^\xff\xd8\xff/],
  ['image/png', /^\x89PNG\r\n\x1a\n/],
  ['image/gif', /^GIF8[79]a/],
  ['image/webp', /^RIFF[^]{4}WEBP/],
]

function typeOf(bytes: Uint8Array): string | undefined {
  const beginning = String.fromCharCode(...bytes.subarray(0, 12))
  return kinds.find(([, signature]) => signature.test(beginning))?.[0]
}

export const upload = {
  file({ world, file, me }: Call<{ file: SentFile }>) {
    const by = me()
    const bytes = file('file')
    if (!bytes?.length) return refuse('请选择要上传的图片')
    const type = typeOf(bytes) ?? refuse('请上传 JPG、PNG、GIF 或 WebP 格式的图片')
    if (bytes.length > LARGEST) refuse(PICTURE_TOO_LARGE)
    return { url: world.uploads.add(by, new Blob([bytes], { type })) }
  },
} satisfies Handlers<'upload'>
