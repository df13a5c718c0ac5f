import type { Handlers } from '../../handler'
import { PICTURE_TOO_LARGE, SentFile } from '../../request-data'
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
  file({ world, data, me }) {
    const by = me()
    const { file } = data
    if (!(file instanceof SentFile) || !file.bytes.length) refuse('请选择要上传的图片')
    const type = typeOf(file.bytes) ?? refuse('请上传 JPG、PNG、GIF 或 WebP 格式的图片')
    if (file.bytes.length > LARGEST) refuse(PICTURE_TOO_LARGE)
    return { url: world.uploads.add(by, new Blob([file.bytes], { type })) }
  },
} satisfies Handlers<'upload'>
