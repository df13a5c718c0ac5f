interface Viewer {
  send(text: string): void
  /** The box that is looked at, "series/box"; empty before joining. */
  box: string
  userId: string
}

export interface LiveConnection {
  receive(text: string): void
  close(): void
}

const keyOf = (seriesId: unknown, boxId: unknown) => `${seriesId}/${boxId}`

/** The live channel: everyone who looks at a box hears what happens to it. */
export function createLive() {
  const viewers = new Set<Viewer>()
  const joined = new Set<(box: { seriesId: number; boxId: number }) => void>()

  const sendTo = (chosen: (viewer: Viewer) => boolean, record: object) => {
    const text = JSON.stringify(record)
    for (const viewer of viewers) if (chosen(viewer)) viewer.send(text)
  }

  return {
    connect(send: (text: string) => void): LiveConnection {
      const viewer: Viewer = { send, box: '', userId: '' }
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
          viewer.userId = String(message.user_id ?? '')
          for (const tell of joined) tell({ seriesId: Number(message.series_id), boxId: Number(message.box_id) })
        },
        close: () => void viewers.delete(viewer),
      }
    },
    toBox: (seriesId: number, boxId: number, record: object) => sendTo((viewer) => viewer.box === keyOf(seriesId, boxId), record),
    toUser: (userId: number, record: object) => sendTo((viewer) => viewer.userId === String(userId), record),
    isWatched: (seriesId: number, boxId: number) => [...viewers].some((viewer) => viewer.box === keyOf(seriesId, boxId)),
    onJoin: (listener: (box: { seriesId: number; boxId: number }) => void) => void joined.add(listener),
  }
}
