/*
 * Passes toasts, loading signs, modals and action sheets on to `phone.feedback`, looked up at each
 * call, and hands back whatever that returns, such as a modal's answer.
 */
import { phone } from '@/kit'
import type { ActionSheetOptions, ModalOptions, ToastOptions } from '@/kit/feedback'

export const tips = {
  showToast: (options: ToastOptions) => phone.feedback.showToast(options),
  hideToast: () => phone.feedback.hideToast(),
  showLoading: (options: { title?: string; mask?: boolean }) => phone.feedback.showLoading(options),
  hideLoading: () => phone.feedback.hideLoading(),
  showModal: (options: ModalOptions) => phone.feedback.showModal(options),
  showActionSheet: (options: ActionSheetOptions) => phone.feedback.showActionSheet(options),
}
