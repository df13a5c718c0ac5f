import measure from 'probe-image-size/sync'
import type { SentFile } from '../../fields'
import type { Call, Handlers } from '../../handler'
import { PICTURE_TOO_LARGE } from '../../request-data'
import { refuse } from '../../world/refusal'

const LARGEST = 10 * 1024 * 1024

/** Before their first point pictures say how large they are, after whatever a camera has to tell. In bytes. */
const HEAD = 1024 * 1024
/** No GIFs: whatever size they name, the pictures in them may be of any other. The app sends them as PNG. */
const kinds = ['image/jpeg', 'image/png', 'image/webp']
/** Width times height. The app makes them smaller; a few bytes can stand for far more than a phone has room for. */
const MOST_POINTS = 20_000_000

export const upload = {
  file({ world, file, me }: Call<{ file: SentFile }>) {
    const by = me()
    const bytes = file('file')
    if (!bytes?.length) return refuse('请选择要上传的图片')
    const known = measure(bytes.subarray(0, HEAD))
    if (!known || !kinds.includes(known.mime)) return refuse('请上传 JPG、PNG 或 WebP 格式的图片')
    if (bytes.length > LARGEST) refuse(PICTURE_TOO_LARGE)
    const points = known.width * known.height
    if (points > MOST_POINTS) refuse('图片尺寸过大，请缩小后再上传')
    return { url: world.uploads.add(by, new Blob([bytes], { type: known.mime }), points) }
  },
} satisfies Handlers
