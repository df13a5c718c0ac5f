import { useLife } from '@/composables/page/life'
import { token } from '@/core/logins/token'
import type { LiveRecord } from '@/domain/draws/live-record'
import { phone } from '@/kit'
import { serverNow } from '@/kit/clock'
import { readJson } from '@/kit/query'
import { appIdentity } from '@/siteinfo'
import { store } from '@/store'

/** Who looks at which box. */
export interface Viewer {
  series_id: number | string
  box_id: number | string
  user_id: number | string
  user_avatar: string
  mall_id: number | string
  /** How the box stood: the servers tell what has changed since. */
  filling: number
  taken: number
}

const SILENCE_BEFORE_PING = 15_000
const SILENCE_AFTER_PING = 10_000
const RECONNECT_DELAY = 2000
const OPEN = 1

/**
 * The live channel of a draw page: one connection for each page, which joins the box on display
 * at every open and reconnects by itself until the page has gone. `onReturn` is told then: there may have been news meanwhile.
 */
export function useLiveChannel(onMessage: (record: LiveRecord) => void, onReturn: () => void) {
  const life = useLife()
  let socket: WebSocket | undefined
  let viewer: Viewer | undefined
  let wasOpen = false
  let heardAt = 0
  let stopWaiting = () => {}

  function sendJoin() {
    if (!viewer || socket?.readyState !== OPEN) return
    const { series_id, box_id, user_id } = viewer
    const { webApiUrl } = store.state.mallConfig.mallSetting
    const surroundings = { is_update: 0, service: 'lottery', apiUrl: webApiUrl, appid: appIdentity.appid }
    socket.send(JSON.stringify({ ...viewer, ...surroundings, access_token: token.get() }))
    const login = { user_id: `${user_id}${series_id}${box_id}`, group_id: `${series_id}${box_id}` }
    socket.send(JSON.stringify({ cmd: 'LOGIN', data: login }))
  }

  /** Nobody lets it be silent for so long, unless the phone was asleep: then it is dead, and what still comes over it is no news. */
  const hasSlept = () => serverNow() - heardAt > SILENCE_BEFORE_PING + SILENCE_AFTER_PING

  /** After a silence a ping, and without an answer to it a new connection. */
  function waitForSilence() {
    heardAt = serverNow()
    stopWaiting()
    stopWaiting = life.after(SILENCE_BEFORE_PING, () => {
      socket?.send('ping')
      stopWaiting = life.after(SILENCE_AFTER_PING, reconnect)
    })
  }

  function reconnect() {
    close()
    stopWaiting = life.after(RECONNECT_DELAY, connect)
  }

  function close() {
    stopWaiting()
    const old = socket
    socket = undefined
    old?.close()
  }

  function connect() {
    close()
    const opened = phone.net.connect(store.state.mallConfig.mallSetting.webSocketUrl)
    socket = opened
    heardAt = serverNow()
    const whileCurrent = (work: () => void) => () => {
      if (opened === socket) work()
    }
    opened.onopen = whileCurrent(() => {
      sendJoin()
      waitForSilence()
      if (wasOpen) onReturn()
      wasOpen = true
    })
    opened.onmessage = ({ data }: MessageEvent) => {
      if (opened !== socket) return
      if (hasSlept()) return connect()
      waitForSilence()
      const record = readJson<LiveRecord>(data)
      if (record && typeof record === 'object') onMessage(record)
    }
    opened.onclose = whileCurrent(reconnect)
    opened.onerror = whileCurrent(reconnect)
  }

  life.own(close)
  life.own(phone.device.onForeground(() => void (viewer && hasSlept() && connect())))

  return {
    /** Shows up at a box; the first time opens the connection. */
    join(at: Viewer): void {
      viewer = at
      if (socket) sendJoin()
      else connect()
    },
  }
}
