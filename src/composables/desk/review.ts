import { api } from '@/core/asking/api'
import { prepared } from '@/core/asking/prepared'
import type { DataOf, Endpoint } from '@/domain/answers'
import { applicationStates } from '@/domain/people/application'
import { phone } from '@/kit'
import { useDecision, type Decision, type Question } from './decision'
import { useEditor, type Editor } from './editor'

const LAST_WITH_OTHER_WORDS = 2
const LONGEST_REASON = 200

/** Of which kind it is, the page knows that is opened for it. */
type Application = DataOf<'app_admin.review_detail'>['detail']
type DetailOf<T> = Endpoint<{ detail: T }, unknown, { id: string } | { form: string }, 'GET' | 'POST'>

export interface Review<T extends Application> {
  editor: Editor<T, { id: string }>
  decision: Decision
  decline(): void
  /** What has to be filled in for a yes goes along with the application. */
  pass(more?: Pick<Question, 'fields' | 'record'>): void
}

/** An application before the shop, which says yes or no. The page is left with the answer. */
export function useReview<T extends Application>(): Review<T> {
  const editor = useEditor<T, { id: string }>(api.app_admin.review_detail as Endpoint as DetailOf<T>)
  const decision = useDecision({ mask: '提交中' })

  function ask(status: number, question: Question): void {
    const detail = editor.record.value
    if (!detail) return
    const { id: user_id, type } = detail
    decision.ask({
      ...question,
      send: (filled) =>
        prepared({
          url: api.app_admin.review_switch,
          method: 'POST',
          data: { type, status, form: JSON.stringify({ ...detail, ...filled }), user_id },
        }),
      done: () => phone.pages.back(),
    })
  }

  return {
    editor,
    decision,
    decline() {
      const title = Number(editor.record.value?.type) > LAST_WITH_OTHER_WORDS ? '拒绝申请' : '不通过申请'
      const placeholder = '请填写拒绝理由'
      ask(applicationStates.refused, {
        title,
        fields: [{ kind: 'text', key: 'review_remark', title: '', placeholder, long: true, most: LONGEST_REASON }],
        record: { review_remark: '' },
      })
    },
    pass(more = {}) {
      ask(applicationStates.passed, { title: '通过申请', text: '是否确认通过申请', ...more })
    },
  }
}
