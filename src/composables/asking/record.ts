import { reactive } from 'vue'
import { untilLogin } from '@/composables/login-first'
import { useLife } from '@/composables/page/life'
import { isLost, NO_ANSWER } from '@/core/asking/request'
import { codes, type ApiResponse } from '@/domain/api-response'
import { phone } from '@/kit'
import { expecting } from '@/kit/blank-pages'
import { usePage } from '@/kit/page-hooks'
import { isRecord } from '@/kit/query'
import { tell, type ActionOptions } from './action'
import { useLatest } from './latest'
import { notMissing, whyMissing, type Missing } from './missing'

type Asked<Answer> = Promise<Answer> | (() => Promise<Answer>)

/** Where it is missing the person has been told why: the page offers to ask again. */
export interface AwaitedRecord<T> extends Missing {
  value: T | undefined
  /**
   * Waits for the answer and keeps what `read` finds in it; an answer without that counts as none.
   * What may have changed since it was shown comes as a question: while something is there, it is asked until there is an answer.
   */
  take(asked: Asked<ApiResponse<T | null>>): Promise<T | undefined>
  take<Answer extends ApiResponse>(asked: Asked<Answer>, read: (answer: Answer) => T | null | undefined): Promise<T | undefined>
  /** Nothing can be asked for: the page was opened without what names its record. */
  miss(why: string): void
}

const isEmptyRecord = (value: unknown) => isRecord(value) && !Object.keys(value).length

/**
 * The one thing that a page shows from the servers. Of several questions only the last one counts.
 * The request's `shape` says what the page can't do without.
 */
export function useRecord<T>({ mask, refusal }: Pick<ActionOptions, 'mask' | 'refusal'> = {}): AwaitedRecord<T> {
  const page = usePage()
  const life = useLife()
  const latest = useLatest()
  let questions = 0

  /** A later question takes the place of this one. */
  function untilThere(ask: () => Promise<ApiResponse>, first: Promise<ApiResponse>): Promise<ApiResponse> {
    const mine = questions
    return first.catch((failure) => {
      if (!isLost(failure)) throw failure
      return life.untilThere(() => (mine === questions ? ask() : new Promise<never>(() => {})))
    })
  }

  const record = reactive({
    value: undefined,
    ...notMissing,
    async take(asked: Asked<ApiResponse>, read = ({ data }: ApiResponse): T | null | undefined => data as T) {
      Object.assign(record, notMissing)
      questions++
      const lower = mask === undefined ? undefined : phone.feedback.showLoading({ title: mask, mask: true })
      const isShown = record.value !== undefined
      const answered = (typeof asked === 'function' ? asked() : asked).finally(lower)
      const first = isShown ? answered : expecting(answered, page)
      try {
        const answer = await latest(typeof asked === 'function' && isShown ? untilThere(asked, first) : first)
        if (answer.code !== codes.ok) throw answer
        const value = read(answer)
        record.value = value && !isEmptyRecord(value) ? value : undefined
        if (!record.value) throw NO_ANSWER
        return record.value
      } catch (failure) {
        const { code, msg } = failure as Partial<ApiResponse>
        Object.assign(record, whyMissing({ code, msg }))
        if (record.needsLogin) {
          record.value = undefined
          void untilLogin()
        } else if (code) tell(msg ?? '', refusal)
        else tell(NO_ANSWER.msg)
        return undefined
      }
    },
    miss: (why) => void Object.assign(record, { failed: true, refusal: why }),
  }) as AwaitedRecord<T>
  return record
}
