import { reactive } from 'vue'
import { tell } from '@/composables/asking/action'
import { useCountdown } from '@/composables/page/countdown'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { request, type RequestFailure } from '@/core/asking/request'
import { codes } from '@/domain/api-response'
import { SECOND } from '@/domain/dates'
import { serverNow } from '@/kit/clock'

/** What a page says when the servers want no further code for a number, each with the words that tell it. */
export interface SmsLimitTexts {
  minute: string
  hour: string
  day: string
}

export interface SmsCode {
  /** Seconds until the next code may be asked for. */
  wait: number
  /** The servers want no further code for now. */
  blocked: boolean
  send(mobile: string): Promise<void>
  /** Another number is to follow, which may have its code at once. */
  endWait(): void
}

const PAUSE = 60 * SECOND

/** The first that fits counts. A day's limit holds as long as the page. */
const limits = [
  { words: '分钟级流控', text: 'minute', ms: PAUSE },
  { words: '天级流控', text: 'day', ms: Infinity },
  { words: '时级流控', text: 'hour', ms: 60 * PAUSE },
] as const

/** Codes by text message: one a minute. With `whenSent` the minute begins only when the servers have sent one. */
export function useSmsCode({ texts, whenSent = false }: { texts?: SmsLimitTexts; whenSent?: boolean } = {}): SmsCode {
  const life = useLife()
  const block = useCountdown()
  let asking = false
  let stop = () => {}

  function pause() {
    const end = serverNow() + PAUSE
    sms.wait = PAUSE / SECOND
    stop = life.every(SECOND, () => {
      sms.wait = Math.max(0, Math.round((end - serverNow()) / SECOND))
      if (!sms.wait) stop()
    })
  }

  function hear(message: string) {
    const limit = texts && limits.find(({ words }) => message.includes(words))
    if (limit) {
      sms.blocked = true
      if (limit.ms < Infinity) block.start(serverNow() + limit.ms, () => void (sms.blocked = false))
    }
    tell(limit ? texts[limit.text] : message)
  }

  const sms = reactive({
    wait: 0,
    blocked: false,
    async send(mobile: string) {
      if (asking || sms.wait || sms.blocked) return
      asking = true
      if (!whenSent) pause()
      const answer = await life
        .keep(request({ url: api.app_api.send_code, method: 'POST', data: { mobile } }))
        .catch((failure: RequestFailure) => ({ code: undefined, ...failure }))
      asking = false
      if (whenSent && answer.code === codes.ok) pause()
      hear(answer.msg)
    },
    endWait() {
      stop()
      sms.wait = 0
    },
  })
  return sms
}
