import { reactive } from 'vue'
import { loginFirst } from '@/composables/login-first'
import { useLife } from '@/composables/page/life'
import type { AttachedPictures } from '@/composables/pictures'
import type { PreparedRequest } from '@/core/asking/prepared'
import { ask } from '@/core/dialogs'
import type { ApiResponse } from '@/domain/api-response'
import { phone } from '@/kit'
import type { ModalOptions } from '@/kit/feedback'
import { tell, useAction, type ActionOptions } from './action'

export interface Paper {
  /** Why it can't be sent yet, in words. */
  missing?: string
  /** Asked before it goes, where it matters. */
  question?: string | Pick<ModalOptions, 'title' | 'content' | 'confirmText'>
  /** What goes with it: it waits until all of them have arrived. */
  pictures?: AttachedPictures[]
  /** What is sent then. */
  form: () => PreparedRequest
  mask: string
  /** How a refusal is told. */
  refusal?: ActionOptions['refusal']
  /** What it is about may have changed meanwhile. */
  onRefused?(): unknown
}

const PICTURES_MISSING = '有图片上传失败，请重试或删除后再提交'

/** A form that somebody fills in and sends once: the checks, the question, the pictures, and the sending. */
export function useHandIn() {
  const life = useLife()
  const action = useAction()
  const state = reactive({ busy: false })

  async function isSure(question: Paper['question']): Promise<boolean> {
    if (!question) return true
    const answer = typeof question === 'string' ? ask(question) : phone.feedback.showModal(question)
    return Boolean((await life.keep(answer)).confirm)
  }

  async function haveArrived(lists: AttachedPictures[]): Promise<boolean> {
    const isWaiting = lists.some(({ all }) => all.some((picture) => picture.state === 'sending'))
    const lower = isWaiting ? life.own(phone.feedback.showLoading({ title: '图片上传中', mask: true })) : () => {}
    const arrived = await life.keep(Promise.all(lists.map((list) => list.arrive())))
    lower()
    if (arrived.every(Boolean)) return true
    tell(PICTURES_MISSING)
    return false
  }

  return {
    state,
    /** Gives the answer once the servers have it. What they refuse stays as it was filled in. */
    async submit(paper: Paper): Promise<ApiResponse | undefined> {
      const { missing, question, pictures = [], form, mask, refusal, onRefused } = paper
      if (state.busy || !loginFirst()) return undefined
      if (missing) return void tell(missing)
      state.busy = true
      const isReady = (await isSure(question)) && (await haveArrived(pictures))
      const how = { mask, refusal, onRefused: () => onRefused?.(), regardless: true }
      const answer = isReady ? await action.send(form(), how) : undefined
      state.busy = false
      tell(answer?.msg ?? '')
      return answer
    },
  }
}
