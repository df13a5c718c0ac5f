import { phone } from '@/kit'
import type { ModalOptions, ModalResult } from '@/kit/feedback'

type Wording = Pick<ModalOptions, 'confirmText' | 'cancelText' | 'confirmColor'>

const TITLE = '温馨提示'
export const RED = '#FF0000'

/** Something that the person decides, or may wave away: two buttons. */
export const ask = (content: string, wording: Wording = {}): Promise<ModalResult> =>
  phone.feedback.showModal({ title: TITLE, content, ...wording })

/** Something that the person only has to read: one button. `tell` of `composables/action` says it in passing. */
export const inform = (content: string, wording: Wording = {}): Promise<ModalResult> =>
  phone.feedback.showModal({ title: TITLE, content, showCancel: false, ...wording })
