import { inform, RED } from '@/core/dialogs'
import { codes, type ApiResponse } from '@/domain/api-response'
import { SECOND } from '@/domain/dates'
import { drawPageOf } from '@/domain/draws/series'
import { phone } from '@/kit'
import { serverNow } from '@/kit/clock'
import { perRun } from '@/kit/run'
import { whenFingerRests } from '@/kit/taps'
import { askBox, type BoxAhead, type KnownSeries } from './draw/ask-box'

const WIDEST_PHONE = 500

/** Draws are for phones; on anything else the person is told so. */
export function mayDraw(): boolean {
  const { platform, screenWidth } = phone.device.systemInfo()
  if (['ios', 'android'].includes(platform) && screenWidth <= WIDEST_PHONE) return true
  void inform('请您切换手机端使用', { confirmText: '收到', confirmColor: RED })
  return false
}

export interface SeriesChoice {
  id: number | string
  playId: number | string
  /** One of its boxes; without it the draw page chooses. */
  boxId?: number | string
  /** The draw page, where the play type alone doesn't decide. */
  page?: string
  known?: Omit<KnownSeries, 'playId'>
}

/** Boxes change: what a finger has rested on for longer is asked for anew. */
const FRESH = SECOND

const run = perRun(() => ({ peek: undefined as { name: string; at: number; answer: Promise<ApiResponse> } | undefined }))

const nameOf = (id: number | string, boxId: number | string) => `${id}/${boxId}`

const peekAt = (name: string) => (run.peek?.name === name && serverNow() - run.peek.at < FRESH ? run.peek.answer : undefined)

/** A finger has come down on a series: its page and its box leave for the phone before the finger is up again. */
export function expectSeries({ id, playId, boxId = '', page = drawPageOf(playId) }: SeriesChoice): void {
  phone.pages.prepare(page)
  const name = nameOf(id, boxId)
  whenFingerRests(() => {
    if (peekAt(name)) return
    const answer = askBox(id, boxId, { peek: true })
    answer.catch(() => {})
    run.peek = { name, at: serverNow(), answer }
  })
}

/** Opens the draw page of a series. */
export function openSeries({ id, playId, boxId = '', page = drawPageOf(playId), known }: SeriesChoice): void {
  if (!mayDraw()) return
  const peek = peekAt(nameOf(id, boxId))
  run.peek = undefined
  const ask = () => askBox(id, boxId)
  const boxAhead = peek ? peek.then((answer) => (answer.code === codes.ok ? answer : ask()), ask) : ask()
  boxAhead.catch(() => {})
  const ahead: BoxAhead = { boxAhead, known: known && { ...known, playId }, isPeek: Boolean(peek) }
  void phone.pages.open(page, { series_id: id, box_id: boxId }, ahead)
}
