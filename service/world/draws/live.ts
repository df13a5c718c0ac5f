import { SECOND } from '../../../src/domain/dates'
import type { LiveRecord } from '../../../src/domain/draws/live-record'
import type { Env } from '../env'
import { readJson } from '../outside'
import type { Account } from '../people/accounts'

interface Viewer {
  send(text: string): void
  /** The box that is looked at, "series/box"; empty before joining. */
  box: string
  /** Empty for those who haven't logged in. */
  token: string
  /** Nobody, once that login has ended. */
  readonly person?: Account
  /** When this one joined, of late. */
  joins: number[]
  /** When this one last heard who else is there. */
  heardAt: number
}

export interface Watched {
  seriesId: number
  boxId: number
}

/** Somebody has come to look at a box. */
export interface Arrival extends Watched {
  /** How the box stood when they loaded it. */
  filling: number
  taken: number
  tell(record: LiveRecord): void
}

export interface LiveConnection {
  receive(text: string): void
  close(): void
}

/** Nobody looks at more boxes in a second, and nobody needs to hear more often who comes and goes. */
const MOST_JOINS = 10
const PAUSE = SECOND

const keyOf = (seriesId: unknown, boxId: unknown) => `${seriesId}/${boxId}`

const GLANCE = SECOND

/** The live channel: everyone who looks at a box hears what happens to it. Only a token says who somebody is. */
export function createLive({ now }: Env, personOf: (token: string) => Account | undefined) {
  const viewers = new Set<Viewer>()
  const joined = new Set<(arrival: Arrival) => void>()
  const companions = new Set<() => void>()
  let timer: ReturnType<typeof setInterval> | undefined

  /** While nobody looks, no timer runs. */
  function passSecond(): void {
    if (![...viewers].some(({ box }) => box)) {
      clearInterval(timer)
      timer = undefined
    }
    for (const act of companions) act()
  }

  const sendTo = (chosen: (viewer: Viewer) => boolean, record: LiveRecord) => {
    const text = JSON.stringify(record)
    for (const viewer of viewers) if (chosen(viewer)) viewer.send(text)
  }

  return {
    connect(send: (text: string) => void): LiveConnection {
      const viewer: Viewer = {
        send,
        box: '',
        token: '',
        get person() {
          return personOf(this.token)
        },
        joins: [],
        heardAt: -Infinity,
      }
      viewers.add(viewer)
      return {
        receive(text) {
          if (text === 'ping') return send('pong')
          const message = readJson(text)
          if (message?.service !== 'lottery') return
          viewer.joins = [...viewer.joins.filter((at) => at > now() - PAUSE), now()]
          if (viewer.joins.length > MOST_JOINS) return void viewer.joins.pop()
          const [seriesId, boxId] = [Number(message.series_id), Number(message.box_id)]
          viewer.box = keyOf(seriesId, boxId)
          viewer.token = String(message.access_token ?? '')
          viewer.heardAt = -Infinity
          timer ??= setInterval(passSecond, GLANCE)
          const [filling, taken] = [Number(message.filling) || 0, Number(message.taken) || 0]
          const arrival = { seriesId, boxId, filling, taken, tell: (record: LiveRecord) => send(JSON.stringify(record)) }
          for (const hear of joined) hear(arrival)
        },
        close: () => void viewers.delete(viewer),
      }
    },
    toBox: (seriesId: number, boxId: number, record: LiveRecord) =>
      sendTo((viewer) => viewer.box === keyOf(seriesId, boxId), record),
    /** Tells who looks at a box: whoever has just come hears it at once, the others now and then. */
    toAudience(seriesId: number, boxId: number, record: LiveRecord): void {
      const isCurious = ({ box, heardAt }: Viewer) => box === keyOf(seriesId, boxId) && heardAt <= now() - PAUSE
      const curious = new Set([...viewers].filter(isCurious))
      for (const viewer of curious) viewer.heardAt = now()
      sendTo((viewer) => curious.has(viewer), record)
    },
    /** Somebody who looks at a box, on every phone where they do. */
    toViewer: (userId: number, seriesId: number, boxId: number, record: LiveRecord) =>
      sendTo((viewer) => viewer.box === keyOf(seriesId, boxId) && viewer.person?.id === userId, record),
    isWatched: (seriesId: number, boxId: number) => [...viewers].some((viewer) => viewer.box === keyOf(seriesId, boxId)),
    /** Everybody who looks at a box. */
    viewers: (seriesId: number, boxId: number) => [...viewers].filter((viewer) => viewer.box === keyOf(seriesId, boxId)),
    /** Every box that somebody looks at. */
    watched: (): Watched[] =>
      [...new Set([...viewers].map(({ box }) => box))].filter(Boolean).map((box) => {
        const [seriesId, boxId] = box.split('/').map(Number)
        return { seriesId, boxId }
      }),
    /** Does something every second, as long as anybody looks at a box. */
    whileWatched: (act: () => void) => void companions.add(act),
    onJoin: (listener: (arrival: Arrival) => void) => void joined.add(listener),
  }
}
