/*
 * Holds one current web socket and passes its messages to the caller. The constructor connects at
 * once. Opening sends the join message and starts the heartbeat if an interval is set. An error is
 * reported first and then handed to Open_reconnect, which, given an interval, tries again until a
 * socket opens.
 */
import { phone } from '@/kit'

export interface SocketOptions {
  url: string
  /** The join message, sent after every open. */
  content: string
  /**
   * Goes to setInterval as it is, so it counts milliseconds: 5000 beats every five seconds. Zero
   * or nothing means no heartbeat.
   */
  Heartbeat_s?: number
  Heartbeat_content?: string
  reconnect_s?: number
  success: (event: MessageEvent) => void
  error: (event: Event) => void
}

type Timer = ReturnType<typeof setInterval>

const OPEN = 1
const HEARTBEAT = 5000

/** A web socket with a join message, and on request a heartbeat and reconnecting. */
export class SocketClient {
  url: string
  content: string
  Heartbeat_s?: number
  Heartbeat_time?: Timer
  /** A heartbeat or a reconnect cycle is active; an error then starts no other. */
  Heartbeat_status = false
  Heartbeat_content: string
  reconnect_s?: number
  reconnect_time?: Timer
  reconnect_status = false
  success: SocketOptions['success']
  error: SocketOptions['error']
  ws?: WebSocket

  constructor({ url, content, Heartbeat_s, Heartbeat_content = '', reconnect_s, success, error }: SocketOptions) {
    this.url = url
    this.content = content
    this.Heartbeat_s = Heartbeat_s
    this.Heartbeat_content = Heartbeat_content
    this.reconnect_s = reconnect_s
    this.success = success
    this.error = error
    this.init()
  }

  init() {
    this.ws?.close()
    const socket = phone.net.connect(this.url)
    this.ws = socket
    // Drops events of a socket that init() has replaced or close() has let go, so a late error of
    // the old one can't disturb its successor.
    const current =
      <E>(handle: (event: E) => void) =>
      (event: E) => {
        if (socket === this.ws) handle(event)
      }
    socket.onopen = current(() => this.open())
    socket.onmessage = current((event: MessageEvent) => this.message(event))
    socket.onerror = current((event: Event) => this.err(event))
  }

  open() {
    console.info('链接成功')
    this.closeReconnect()
    this.Heartbeat_status = false
    this.send(this.content)
    this.Heartbeat()
  }

  send(data: string) {
    this.ws?.send(data)
  }

  message(event: MessageEvent) {
    this.success(event)
  }

  close() {
    this.closeHeartbeat()
    this.closeReconnect()
    const socket = this.ws
    this.ws = undefined
    socket?.close()
    this.Heartbeat_status = false
    this.Heartbeat_s = undefined
    this.reconnect_status = false
  }

  err(event: Event) {
    this.error(event)
    this.closeHeartbeat()
    this.Open_reconnect(this.reconnect_s)
  }

  Open_heartbeat(ms = HEARTBEAT) {
    // Kept even when the socket isn't open yet: the next open() starts the heartbeat with it,
    // unless close() has cleared it before.
    this.Heartbeat_s = ms
    if (this.ws?.readyState !== OPEN) return console.info('心跳开启失败,确认是否链接WebSocket,或者调用Open_reconnect方法重新连接')
    this.Heartbeat_status = true
    this.Heartbeat()
  }

  Heartbeat() {
    this.Heartbeat_judgment()
    if (!this.Heartbeat_s) return
    this.closeHeartbeat()
    this.Heartbeat_time = setInterval(() => {
      this.send(this.Heartbeat_content)
      this.Heartbeat_status = true
    }, this.Heartbeat_s)
  }

  Heartbeat_judgment() {
    this.Heartbeat_status = Boolean(this.Heartbeat_s)
  }

  closeHeartbeat() {
    clearInterval(this.Heartbeat_time)
  }

  closeReconnect() {
    clearInterval(this.reconnect_time)
  }

  Open_reconnect(ms?: number) {
    if (ms) this.reconnect_s = ms
    if (this.Heartbeat_status) return
    this.close()
    if (!this.reconnect_s) return
    console.info('正在重连')
    // Must follow close(), which resets it. While it is true, errors of failed attempts return
    // above instead of starting a second interval.
    this.Heartbeat_status = true
    this.init()
    // With 3000, attempts start at 0, 3000 and 6000 ms, each replacing the socket before it, until
    // open() clears the interval.
    this.reconnect_time = setInterval(() => this.init(), this.reconnect_s)
  }
}
