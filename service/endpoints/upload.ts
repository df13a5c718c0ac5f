/*
 * Takes one picture from somebody who is logged in, keeps it in the world's uploads under a
 * numbered address and answers with that address; every check comes before the change.
 */
import type { Handlers } from '../handler'
import { refuse } from '../refusal'

const LARGEST = 10 * 1024 * 1024

export const upload = {
  file({ world, data, me }) {
    me()
    const { file } = data
    if (!(file instanceof Blob) || !file.size) refuse('请选择要上传的图片')
    if (!file.type.startsWith('image/') || file.type.includes('svg')) refuse('只能上传图片')
    if (file.size > LARGEST) refuse('图片不能超过10M')
    const url = `/img/upload/${world.uploads.size + 1}.jpg`
    world.uploads.set(url, file)
    return { url }
  },
} satisfies Handlers<'upload'>
