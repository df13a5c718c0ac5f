import { refuse } from './refusal'
import { newNumber } from './secrets'

/** Somebody else's save came between. */
const OUTDATED = '内容已被其他人修改，请返回重新打开后再保存'

/**
 * Two people at one desk: whatever is edited there carries the mark of its copy, and comes back with it. An old copy
 * is refused; whoever saved last may go on with the copy they have.
 */
export function createEditions() {
  const editions = new Map<string, { number: number; copy: string }>()
  const of = (record: string) => editions.get(record) ?? { number: 0, copy: '' }

  return {
    /** Goes along with what is handed out to be edited, under the name of its record. */
    mark: (record: string): string => `${of(record).number}-${newNumber()}`,
    /** Does the work of a save, if this copy may be saved. */
    save<T>(record: string, mark: unknown, work: () => T): T {
      const { number, copy } = of(record)
      const own = String(mark ?? '')
      if ((!own || own !== copy) && own.split('-')[0] !== String(number)) refuse(OUTDATED)
      const done = work()
      editions.set(record, { number: number + 1, copy: own })
      return done
    },
    /** Something changed it without a copy. */
    touch: (record: string): void => void editions.set(record, { number: of(record).number + 1, copy: '' }),
  }
}
