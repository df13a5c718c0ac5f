import { phone } from '@/kit'
import type { ModalOptions, ModalResult } from '@/kit/feedback'

type Buttons = Pick<ModalOptions, 'confirmText' | 'cancelText' | 'showCancel'>

const TITLE = '温馨提示'
const RED = '#FF0000'

/** Something that the person only has to read. */
export const tell = (content: string, buttons: Buttons = {}): Promise<ModalResult> =>
  phone.feedback.showModal({ title: TITLE, content, confirmText: '收到', ...buttons })

/** Something that the person decides. */
export const ask = (content: string, buttons: Buttons = {}): Promise<ModalResult> =>
  phone.feedback.showModal({ title: TITLE, content, confirmColor: RED, ...buttons })
