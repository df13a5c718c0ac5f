import { ask } from '@/core/dialogs'
import { phone } from '@/kit'
import { topPage } from '@/kit/stack'

/** For `onBackPress` of a page with a form: whoever has changed something and not saved it is asked before it is lost. */
export function useUnsaved(form: () => unknown) {
  const print = () => JSON.stringify(form())
  let saved: string | undefined
  const isChanged = () => print() !== saved
  return {
    isChanged,
    /** It stands as the servers have it. */
    settle: (): void => void (saved = print()),
    /** `leave` is what a yes leads to: the way back, unless they wanted to go elsewhere. */
    keeps(leave: () => unknown = phone.pages.back): boolean {
      // The sheet that lies over the form goes first.
      if (!isChanged() || topPage()?.layers.size) return false
      void ask('修改还没有保存，是否离开？', { confirmText: '离开' }).then(({ confirm }) => confirm && leave())
      return true
    },
  }
}
