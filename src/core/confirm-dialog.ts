import { phone } from '@/kit'
import type { ModalResult } from '@/kit/feedback'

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
