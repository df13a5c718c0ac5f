import { watch } from 'vue'
import { perRun } from '@/kit/run'
import { topPage, untilInFront, type Page } from '@/kit/stack'
import { store } from '@/store'
import { user } from './user'

const run = perRun(() => ({ waiting: undefined as Page | undefined }))

const untilClosed = () =>
  new Promise<void>((resolve) => {
    const stop = watch(
      () => store.state.user.showPhoneModal,
      (isOpen) => {
        if (isOpen) return
        stop()
        resolve()
      },
      { flush: 'sync' },
    )
  })

/** The question for a phone number, which the layout draws on the page on top. */
export const phonePrompt = {
  /** For what can't be done without a number: whether the person is back on this page with one. */
  async isFollowed(): Promise<boolean> {
    const page = (run.waiting = topPage())
    await untilClosed()
    await untilInFront(page)
    run.waiting = undefined
    const info = await user.getInfo().catch(() => undefined)
    return Boolean(info?.mobile)
  },
  /** Whether something waits for the number on this page: then its owner goes back there. */
  isAwaitedBy: (page?: Page): boolean => page !== undefined && page === run.waiting,
}
