import { reactive } from 'vue'
import { useLife } from '@/composables/page/life'
import { untilThere } from '@/core/asking/until-there'
import { usePage } from '@/kit/page-hooks'

/**
 * Work that may have to begin anew before it ends, such as finding a price. Whoever waits for it waits for its last run;
 * earlier runs ask `isCurrent()` after every wait, and leave things alone when they aren't.
 * A run that throws a lost answer has ended, too: nobody waits any longer, but it is tried again until the answer is there.
 */
export function useRenewed() {
  const page = usePage()
  const life = useLife()
  const state = reactive({
    /** The last run has found no answer yet. */
    isLost: false,
  })
  let runs = 0
  let current: Promise<void> = Promise.resolve()
  let again = () => current
  life.own(() => void runs++)

  const untilLast = (mine: number): Promise<void> | undefined => (mine === runs ? undefined : current)

  function run(work: (isCurrent: () => boolean) => Promise<unknown>): Promise<void> {
    const mine = ++runs
    const isCurrent = () => mine === runs
    const attempt = async () => {
      let isLost = true
      try {
        await work(isCurrent)
        isLost = false
      } finally {
        if (isCurrent()) state.isLost = isLost
      }
    }
    const tried = new Promise<void>((resolve) => {
      void untilThere(async () => isCurrent() && attempt().finally(resolve), page)
    })
    again = () => run(work)
    current = life.keep(tried).then(() => untilLast(mine))
    return current
  }

  return {
    state,
    run,
    /** Waits for what is under way. */
    ended: (): Promise<void> => current,
    /** The same before something depends on it: where it got lost, it is tried once more at once. */
    settle: (): Promise<void> => (state.isLost ? again() : current),
  }
}
