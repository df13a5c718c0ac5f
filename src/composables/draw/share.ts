import { api } from '@/core/asking/api'
import { obtain } from '@/core/asking/request'
import { phone } from '@/kit'
import { sendCard } from '../share-card'

/** Pictures taller than this are made smaller by the servers before they are sent. */
const TALLEST = 1000
const QUALITY = 0.3

async function cardPicture(picture: string): Promise<string> {
  const size = await phone.files.imageSize(picture).catch(() => undefined)
  let source = picture
  if (size && size.height > TALLEST) {
    const answer = await obtain({ url: api.blind_box.shareImg, method: 'POST', data: { src: picture } })
    source = answer.data
  }
  return phone.files.compressImage(await phone.files.download(source), QUALITY)
}

/** Sends a draw page to a friend, as a card of the mini program; `path` is its route there. */
export async function shareSeries({ title, picture, path }: { title: string; picture: string; path: string }): Promise<void> {
  // Not every host gives its pictures to be drawn anew.
  const imageUrl = await cardPicture(picture).catch(() => undefined)
  await sendCard({ title, path, imageUrl })
}
