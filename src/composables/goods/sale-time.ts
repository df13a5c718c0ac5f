import { reactive } from 'vue'
import { useCountdown, type Countdown } from '@/composables/page/countdown'
import { readDate } from '@/domain/dates'
import { serverNow } from '@/kit/clock'

export const saleStages = { waiting: 0, running: 1, over: 2 } as const
export type SaleStage = (typeof saleStages)[keyof typeof saleStages]

/** The servers' year for sales that go on. */
const NO_END = '2099'
export const isEndless = (date: string): boolean => date.includes(NO_END)

export interface SaleTime {
  state: SaleStage
  /** To the beginning, then to the end. */
  countdown: Countdown
  /** Hours, minutes and seconds; the hours go on past 24. */
  readonly left: string[]
  /** From one date of the servers to another; `endless` sales are running whatever the clock says. */
  follow(begin: string, end: string, endless: boolean): void
}

/** Where a sale stands. It begins and ends by itself while it is looked at. */
export function useSaleTime(): SaleTime {
  const countdown = useCountdown()
  const time: SaleTime = reactive({
    state: saleStages.waiting as SaleStage,
    countdown,
    get left() {
      const { hours, minutes, seconds } = countdown
      return [String(Number(hours)), minutes, seconds]
    },
    follow(begin: string, end: string, endless: boolean) {
      const [now, from, to] = [serverNow(), readDate(begin), readDate(end)]
      countdown.stop()
      if (!endless && now >= to) time.state = saleStages.over
      else time.state = !endless && now < from ? saleStages.waiting : saleStages.running
      const next = time.state === saleStages.waiting ? from : to
      if (next > now) countdown.start(next, () => time.follow(begin, end, endless))
    },
  })
  return time
}
