import { phone } from '@/kit'
import type { ModalOptions, ModalResult } from '@/kit/feedback'

type Wording = Pick<ModalOptions, 'title' | 'confirmText' | 'cancelText' | 'confirmColor'>

const TITLE = '温馨提示'
export const RED = '#FF0000'

/** Something that the person decides, or may wave away: two buttons. */
export const ask = (content: string, wording: Wording = {}): Promise<ModalResult> =>
  phone.feedback.showModal({ title: TITLE, content, ...wording })

/** Something that the person only has to read: one button. `tell` of `composables/asking/action` says it in passing. */
export const inform = (content: string, wording: Wording = {}): Promise<ModalResult> =>
  phone.feedback.showModal({ title: TITLE, content, showCancel: false, ...wording })

/**
 * Android's own dialog puts its confirm button first. Exchanging the two buttons
 * brings the app's cancel and confirm to the places people know from other phones.
 */
export function exchangeDialogButtons(): void {
  const native = phone.feedback.showModal
  phone.feedback.showModal = async (options) => {
    if (options.showCancel === false) return native(options)
    const { title, content, showCancel, editable, placeholderText, fail, complete } = options
    const answer = await native({
      title,
      content,
      showCancel,
      editable,
      placeholderText,
      fail,
      complete,
      cancelText: options.confirmText || '确定',
      cancelColor: options.confirmColor || '',
      confirmText: options.cancelText || '取消',
      confirmColor: options.cancelColor || '',
    })
    const result: ModalResult = answer.cancel ? { confirm: 1 } : { cancel: 1 }
    if (editable) result.content = answer.content
    options.success?.(result)
    return answer.left ? { ...result, left: true } : result
  }
}
