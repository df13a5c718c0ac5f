import { api } from '@/core/asking/api'
import { request } from '@/core/asking/request'
import { token } from '@/core/logins/token'
import { codes } from '@/domain/api-response'
import { SECOND } from '@/domain/dates'
import { standings } from '@/domain/draws/queue'
import { seriesAddress } from '@/domain/draws/series'
import { phone } from '@/kit'
import { serverNow } from '@/kit/clock'
import { phoneSheet } from '@/kit/phone-sheet'
import { topPage, type Page } from '@/kit/stack'
import { ask } from './dialogs'

interface Place {
  series_id: number | string
  box_id: number | string
}

const PLACE = 'place_in_line'
const PAUSE = 4 * SECOND

const kept = (): Place | '' => phone.storage.get<Place>(PLACE)
const drop = () => phone.storage.remove(PLACE)
const isSame = (one: Place, other: Place) =>
  String(one.series_id) === String(other.series_id) && String(one.box_id) === String(other.box_id)

/** A draw page that was opened without a box shows the one that people draw from. */
const isAt = ({ options: { series_id, box_id } }: Page, place: Place) =>
  isSame(place, { series_id: series_id ?? '', box_id: box_id || place.box_id })

function goThere(place: Place, playId: number): void {
  const stack = phone.pages.stack()
  const depth = stack.findLastIndex((page) => isAt(page, place))
  if (depth >= 0) phone.pages.back(stack.length - 1 - depth)
  else void phone.pages.open(seriesAddress({ id: place.series_id, playId, boxId: place.box_id }))
}

/** Asks how the person stands, unless they look at the box or at another app. */
async function look(): Promise<void> {
  const place = kept()
  const page = topPage()
  if (!place || !page || isAt(page, place) || phoneSheet.shown) return
  const answer = await request({ url: api.blind_box.queue_status, method: 'POST', data: place }).catch(() => undefined)
  const now = kept()
  if (!answer || !now || !isSame(now, place) || answer.queue_status === standings.waiting) return
  drop()
  if (answer.code !== codes.ok) return
  const { queue_status, series_name, play_id, time } = answer
  const tellOver = () => phone.feedback.showToast({ title: `您在第${place.box_id}箱的排队已结束` })
  if (queue_status !== standings.turn) return tellOver()
  const ends = serverNow() + Number(time) * SECOND
  const call = `${series_name}第${place.box_id}箱轮到您抽赏啦！请在${time}秒内抽赏，过时视为放弃`
  const { confirm } = await ask(call, { cancelText: '稍后', confirmText: '去抽赏' })
  if (!confirm) return
  if (serverNow() < ends) goThere(place, play_id)
  else tellOver()
}

token.onChange((value, before) => {
  if (before && value !== before) drop()
})

/** The box where somebody waits for their turn: they hear of it wherever they have gone meanwhile, also after a new start. */
export const placeInLine = {
  keep: (place: Place): void => phone.storage.set(PLACE, place),
  /** The person has left that queue, or sees on the page that it is their turn. Without a place they have left whichever it was. */
  leave(place?: Place): void {
    const known = kept()
    if (known && (!place || isSame(known, place))) drop()
  },
  /** Gives the way to end it. */
  follow(): () => void {
    const timer = setInterval(() => void look(), PAUSE)
    return () => clearInterval(timer)
  },
}
