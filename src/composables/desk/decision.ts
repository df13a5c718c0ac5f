import { markRaw, reactive, watch } from 'vue'
import { tell, useAction, type ActionOptions } from '@/composables/asking/action'
import type { PreparedRequest } from '@/core/asking/prepared'
import type { ApiResponse } from '@/domain/api-response'
import type { DeskRecord, Field } from './fields'

/** Something that the merchant is asked before it happens. */
export interface Question {
  title: string
  text?: string
  /** The word on its button, "确认" by default. */
  yes?: string
  /** It only tells something, and has no other button. */
  isNote?: boolean
  /** What has to be filled in for it, and what it is filled with at first. */
  fields?: readonly Field[]
  record?: DeskRecord
  /** Why it can't be done like this; the dialog stays. */
  refuse?: (record: DeskRecord) => string | undefined
  /** What is sent; where that is nothing, a yes only leads on to `done`. */
  send?: (record: DeskRecord) => PreparedRequest | undefined
  /** Does it in the page's own way, and gives whether the dialog may go. */
  act?: (record: DeskRecord) => Promise<boolean>
  /** It was done. */
  done?: (answer: ApiResponse | undefined, record: DeskRecord) => unknown
  /** Whether there is still something to decide. The dialog goes by itself once somebody else has done it. */
  stands?: () => boolean
  /** The servers refuse: what stands on the page may be out of date. */
  refused?: () => unknown
  /** It is left without a yes. */
  left?: () => unknown
}

export interface Decision {
  open: boolean
  question: Question
  record: DeskRecord
  ask(question: Question): void
  yes(): Promise<void>
  no(): void
}

/** The one dialog of a page of the desk. A refusal leaves it open, and the servers' words are told either way. */
export function useDecision({ mask = '' }: Pick<ActionOptions, 'mask'> = {}): Decision {
  const action = useAction()
  let busy = false
  const decision: Decision = reactive({
    open: false,
    question: { title: '' },
    record: {},
    ask(question: Question) {
      Object.assign(decision, { open: true, question: markRaw(question), record: { ...question.record } })
    },
    async yes() {
      const { question, record } = decision
      if (!decision.open || busy) return
      const reason = question.refuse?.(record)
      if (reason) return tell(reason)
      busy = true
      const sent = question.send?.(record)
      const answer = sent && (await action.send(sent, { mask, onRefused: question.refused }))
      const isDone = question.act ? await question.act(record) : Boolean(answer) || !sent
      busy = false
      if (!isDone) return
      if (decision.question === question) decision.open = false
      tell(answer?.msg ?? '')
      await question.done?.(answer, record)
    },
    no() {
      if (busy) return
      decision.open = false
      void decision.question.left?.()
    },
  })
  watch(
    () => decision.open && decision.question.stands?.() === false,
    (isOver) => isOver && decision.no(),
  )
  return decision
}
