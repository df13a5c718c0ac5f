import { reactive, toRaw } from 'vue'
import { NETWORK_TIMEOUT } from './net'
import { dismissPhoneSheet } from './phone-sheet'
import { perRun } from './run'
import { topPage } from './stack'

export interface ToastOptions {
  title: string
  /** "none" by default. */
  icon?: 'none' | 'success' | 'error'
  /** As long as it takes to read by default, at least 1,500 ms. */
  duration?: number
  /** Takes the touches while it is shown. */
  mask?: boolean
}

export interface ModalOptions {
  title?: string
  content?: string
  showCancel?: boolean
  cancelText?: string
  cancelColor?: string
  confirmText?: string
  confirmColor?: string
  /** Shows a text field; its text comes back as `content`. */
  editable?: boolean
  /** Only its buttons close it. */
  required?: boolean
  placeholderText?: string
  success?: (result: ModalResult) => void
  fail?: (failure: unknown) => void
  complete?: (result: unknown) => void
}

export interface ModalResult {
  confirm?: boolean | 1
  cancel?: boolean | 1
  /** The person chose neither: they left by the back key or beside the buttons. Where both buttons do something, look here. */
  left?: true
  content?: string
}

export interface ActionSheetOptions {
  itemList: string[]
  itemColor?: string
}

export interface Feedback {
  showToast(options: ToastOptions): void
  /** With a title only the toast that says just that. */
  hideToast(title?: string): void
  /**
   * One mask at a time. Whoever raises it takes it down, however their work ends: with the function that this gives, which
   * lowers no later one. When an answer takes very long the mask lets touches through again, so that the person can go
   * elsewhere; it goes with the page that raised it, and when no answer can come any more.
   */
  showLoading(options?: { title?: string; mask?: boolean }): () => void
  hideLoading(): void
  /** A small sign in the title bar while something loads that nobody has to wait for. Gives the way to end it. */
  showTitleLoading(): () => void
  showModal(options: ModalOptions): Promise<ModalResult>
  /** The index of the chosen line; rejects when the person chooses none. */
  showActionSheet(options: ActionSheetOptions): Promise<{ tapIndex: number }>
  /** Leaves the dialog or sheet in front without a choice. False when there is none. */
  dismiss(): boolean
  pageClosed(id: number): void
}

interface Dialog extends ModalOptions {
  /** What the person has typed. */
  text: string
  answer(result: ModalResult): void
  /** The person goes without an answer, where they may. */
  leave(): void
}
interface Sheet extends ActionSheetOptions {
  choose(index: number): void
}

/** What the phone draws over the app at this moment. */
export const layers = perRun(() =>
  reactive({
    toast: undefined as ToastOptions | undefined,
    loading: undefined as { title: string; mask: boolean; page?: number } | undefined,
    /** How much loads that the title bar tells of. */
    titleLoading: 0,
    dialogs: [] as Dialog[],
    sheet: undefined as Sheet | undefined,
  }),
)

type Timer = ReturnType<typeof setTimeout>

const timers = perRun(() => ({
  toast: undefined as Timer | undefined,
  mask: undefined as Timer | undefined,
  wait: undefined as Timer | undefined,
}))

const SHORTEST_TOAST = 1500
/** What slow readers need for each letter of a longer one. */
const LETTER = 130

const MASK_HOLDS = 8000
/** No answer takes longer. */
export const LONGEST_WAIT = NETWORK_TIMEOUT + 1000

export const feedback: Feedback = {
  showToast(options) {
    feedback.hideToast()
    // Servers may refuse without a word.
    if (!options.title) return
    const title = String(options.title)
    layers.toast = { ...options, title }
    timers.toast = setTimeout(() => feedback.hideToast(), options.duration ?? Math.max(SHORTEST_TOAST, title.length * LETTER))
  },
  hideToast(title) {
    if (title && layers.toast?.title !== title) return
    clearTimeout(timers.toast)
    layers.toast = undefined
  },
  showLoading({ title = '', mask = false } = {}) {
    const raised = (layers.loading = { title, mask, page: topPage()?.id })
    clearTimeout(timers.mask)
    clearTimeout(timers.wait)
    timers.wait = setTimeout(feedback.hideLoading, LONGEST_WAIT)
    if (mask) timers.mask = setTimeout(() => layers.loading && (layers.loading.mask = false), MASK_HOLDS)
    return () => {
      if (toRaw(layers.loading) === raised) feedback.hideLoading()
    }
  },
  hideLoading() {
    clearTimeout(timers.mask)
    clearTimeout(timers.wait)
    layers.loading = undefined
  },
  showTitleLoading() {
    layers.titleLoading++
    return () => void layers.titleLoading--
  },
  showModal(options) {
    return new Promise((resolve) => {
      const dialog: Dialog = reactive({
        ...options,
        text: '',
        answer(choice: ModalResult) {
          if (!layers.dialogs.includes(dialog)) return
          layers.dialogs = layers.dialogs.filter((open) => open !== dialog)
          const result = options.editable ? { ...choice, content: dialog.text } : choice
          options.success?.(result)
          options.complete?.(result)
          resolve(result)
        },
        leave() {
          if (!options.required) dialog.answer({ confirm: false, cancel: false, left: true })
        },
      })
      layers.dialogs = [...layers.dialogs, dialog]
    })
  },
  showActionSheet(options) {
    return new Promise((resolve, reject) => {
      layers.sheet = {
        ...options,
        choose(index) {
          layers.sheet = undefined
          if (index < 0) reject({ errMsg: 'showActionSheet:fail cancel' })
          else resolve({ tapIndex: index })
        },
      }
    })
  },
  dismiss() {
    if (dismissPhoneSheet()) return true
    if (layers.sheet) layers.sheet.choose(-1)
    else if (layers.dialogs.length) layers.dialogs[0].leave()
    else return false
    return true
  },
  pageClosed(id) {
    if (layers.loading?.page === id) feedback.hideLoading()
  },
}
