/*
 * Checks that a countdown restarted from its own `onZero` leaves no second timer running. The
 * first end passes while the page is covered, so coming back starts the next hour from within
 * `resume`.
 */
import { expect, test } from 'vitest'
import { defineComponent, h } from 'vue'
import { SECOND } from '@/domain/dates'
import { phone as device } from '@/kit'
import { serverNow } from '@/kit/clock'
import { emptyPage, visit } from '../../../tests/visit'
import { useCountdown } from './countdown'

test('what has gone on to its next end behind another page rests there again', async () => {
  const screen = defineComponent({
    setup() {
      const countdown = useCountdown()
      countdown.start(serverNow() + SECOND, () => countdown.start(serverNow() + 3600 * SECOND))
      return { countdown }
    },
    render() {
      return h('p', `${this.countdown.minutes}:${this.countdown.seconds}`)
    },
  })
  const page = { path: '/test/sale', meta: {}, window: {}, load: async () => screen }
  const phone = await visit('/test/sale', { pages: [page, emptyPage('/test/other')] })
  phone.timeFlies()
  const { countdown } = phone.page()
  const coverFor = async (seconds: number) => {
    await device.pages.open('/test/other')
    const until = serverNow() + seconds * SECOND
    await phone.until(() => serverNow() > until)
  }
  await coverFor(2)
  device.pages.back()
  await phone.sees('59:5')
  await coverFor(0)
  // Read once the page is covered, when the ticking must have stopped. A timer left over from the
  // restart would change the seconds during the three that follow.
  const { seconds } = countdown
  await coverFor(3)
  expect(countdown.seconds).toBe(seconds)
})
