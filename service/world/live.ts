import type { Account } from './accounts'

interface Viewer {
  send(text: string): void
  /** The box that is looked at, "series/box"; empty before joining. */
  box: string
  /** Nobody yet for those who haven't logged in. */
  person?: Account
}

export interface Watched {
  seriesId: number
  boxId: number
}

export interface LiveConnection {
  receive(text: string): void
  close(): void
}

const keyOf = (seriesId: unknown, boxId: unknown) => `${seriesId}/${boxId}`

/** The live channel: everyone who looks at a box hears what happens to it. Only a token says who somebody is. */
export function createLive(personOf: (token: string) => Account | undefined) {
  const viewers = new Set<Viewer>()
  const joined = new Set<(box: Watched) => void>()

  const sendTo = (chosen: (viewer: Viewer) => boolean, record: object) => {
    const text = JSON.stringify(record)
    for (const viewer of viewers) if (chosen(viewer)) viewer.send(text)
  }

  return {
    connect(send: (text: string) => void): LiveConnection {
      const viewer: Viewer = { send, box: '' }
      viewers.add(viewer)
      return {
        receive(text) {
          if (text === 'ping') return send('pong')
          let message: Record<string, unknown>
          try {
            message = JSON.parse(text)
          } catch {
            return
          }
          if (message?.service !== 'lottery') return
          viewer.box = keyOf(message.series_id, message.box_id)
          viewer.person = personOf(String(message.access_token ?? ''))
          for (const tell of joined) tell({ seriesId: Number(message.series_id), boxId: Number(message.box_id) })
        },
        close: () => void viewers.delete(viewer),
      }
    },
    toBox: (seriesId: number, boxId: number, record: object) => sendTo((viewer) => viewer.box === keyOf(seriesId, boxId), record),
    /** Somebody who looks at a box, on every phone where they do. */
    toViewer: (userId: number, seriesId: number, boxId: number, record: object) =>
      sendTo((viewer) => viewer.person?.id === userId && viewer.box === keyOf(seriesId, boxId), record),
    isWatched: (seriesId: number, boxId: number) => [...viewers].some((viewer) => viewer.box === keyOf(seriesId, boxId)),
    /** Everybody who looks at a box. */
    viewers: (seriesId: number, boxId: number) => [...viewers].filter((viewer) => viewer.box === keyOf(seriesId, boxId)),
    /** Every box that somebody looks at. */
    watched: (): Watched[] =>
      [...new Set([...viewers].map(({ box }) => box))].filter(Boolean).map((box) => {
        const [seriesId, boxId] = box.split('/').map(Number)
        return { seriesId, boxId }
      }),
    onJoin: (listener: (box: Watched) => void) => void joined.add(listener),
  }
}
