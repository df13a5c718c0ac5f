import type { OrderState } from '../../src/domain/deeds'

/** An order that somebody has made, or begun to pay. */
export interface Receipt {
  /** What it is paid by. */
  no: string
  /** How it stands whenever that is asked. */
  state(): OrderState
}

/** What was ordered last. A request that gets one keeps it with its answer: so whoever asks later hears how the order stands by then. */
export function createReceipts() {
  let last: Receipt | undefined
  return {
    hand: (receipt: Receipt): void => void (last = receipt),
    take(): Receipt | undefined {
      const taken = last
      last = undefined
      return taken
    },
  }
}

export type Receipts = ReturnType<typeof createReceipts>
