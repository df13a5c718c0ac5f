import { useLife } from '@/composables/page/life'
import { phone } from '@/kit'
import { useUnsaved } from './unsaved'

const MOMENT = 500

/** For a part of a form that has a page of its own: it finds its part in the phone's storage, and leaves it there when it saves. */
export function useHandOff() {
  const life = useLife()
  let part: () => unknown = () => undefined
  const unsaved = useUnsaved(() => part())
  return {
    read: <T>(key: string, otherwise: T): T => phone.storage.get<T>(key) || otherwise,
    /** What the page changes, as soon as it has been read. */
    edits(changed: typeof part): void {
      part = changed
      unsaved.settle()
    },
    /** For `onBackPress`: asks before changes are lost. */
    keepsUnsaved: () => unsaved.keeps(),
    /** Stores the parts by their keys and goes back. */
    save(parts: Record<string, unknown>): void {
      for (const [key, part] of Object.entries(parts)) phone.storage.set(key, part)
      unsaved.settle()
      const lower = life.own(phone.feedback.showLoading({ title: '保存中...', mask: true }))
      life.after(MOMENT, () => {
        lower()
        phone.pages.back()
      })
    },
  }
}
