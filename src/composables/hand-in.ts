import { reactive } from 'vue'
import { newAttempt } from '@/core/attempt'
import { ask } from '@/core/dialogs'
import { codes, type ApiResponse } from '@/domain/api-response'
import { phone } from '@/kit'
import type { ModalOptions } from '@/kit/feedback'
import { tell, useAction, type ActionOptions } from './action'
import { useLife } from './life'
import { loginFirst } from './login-first'
import type { AttachedPictures } from './pictures'

export interface Paper {
  url: string
  /** Why it can't be sent yet, in words. */
  missing?: string
  /** Asked before it goes, where it matters. */
  question?: string | Pick<ModalOptions, 'title' | 'content' | 'confirmText'>
  /** What goes with it: it waits until all of them have arrived. */
  pictures?: AttachedPictures[]
  form: () => object | string
  mask: string
  /** How a refusal is told. */
  refusal?: ActionOptions['refusal']
  /** What it is about may have changed meanwhile. */
  onRefused?(): unknown
}

/** It was done, or who asks can't know whether it was. */
const ends: readonly number[] = [codes.ok, codes.forgotten, codes.loggedOut]
const PICTURES_MISSING = '有图片上传失败，请重试或删除后再提交'

/** A form that somebody fills in and sends once: the checks, the question, the pictures, and the sending. */
export function useHandIn() {
  const life = useLife()
  const action = useAction()
  const state = reactive({ busy: false })
  /** It was sent, and nobody knows what became of it. */
  let open = ''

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

  async function send({ url, form, mask }: Paper): Promise<ApiResponse | undefined> {
    if (open) {
      const before = await action.send({ url, method: 'POST', attempt: open, recall: true }, { mask, accept: 'all' })
      // What is known is not asked for again: the next one may be another.
      if (before && before.code !== codes.loggedOut) open = ''
      if (!before || ends.includes(before.code)) return before
    }
    open = newAttempt()
    const sent = { url, method: 'POST', data: form(), attempt: open } as const
    const answer = await action.send(sent, { mask, accept: 'all' })
    if (answer) open = ''
    return answer
  }

  return {
    state,
    /** Gives the answer once the servers have it. What they refuse stays as it was filled in. */
    async submit(paper: Paper): Promise<ApiResponse | undefined> {
      const { missing, question, pictures = [], refusal, onRefused } = paper
      if (state.busy || !loginFirst()) return undefined
      if (missing) return void tell(missing)
      state.busy = true
      const isReady = (await isSure(question)) && (await haveArrived(pictures))
      const answer = isReady ? await send(paper) : undefined
      state.busy = false
      if (answer?.code === codes.ok) {
        tell(answer.msg)
        return answer
      }
      if (answer && answer.code !== codes.realName) tell(answer.msg, refusal)
      // What is filled in stays here.
      if (answer?.code === codes.loggedOut) loginFirst()
      else if (answer) onRefused?.()
      return undefined
    },
  }
}
