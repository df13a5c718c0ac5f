import { reactive } from 'vue'
import { useAction, type ActionOptions } from '@/composables/asking/action'
import { loginFirst } from '@/composables/login-first'
import type { PreparedRequest } from '@/core/asking/prepared'
import { codes } from '@/domain/api-response'

interface FavouriteOptions extends Pick<ActionOptions, 'refusal'> {
  /** The heart changes with the tap and turns back when the servers refuse; without it they are waited for. */
  atOnce?: boolean
}

export interface Favourite {
  on: boolean
  /** Another goods is shown: answers about the one before no longer count. */
  begin(on: boolean): void
  /** Takes what the servers say of the goods that is shown, unless the person has tapped the heart since they were asked. */
  hear(marked: Promise<boolean | undefined>): Promise<void>
  toggle(): Promise<void>
}

/** Whether somebody has marked the goods on the page; `change` says how the servers are told. */
export function useFavourite(
  change: (marked: boolean) => PreparedRequest,
  { atOnce = false, refusal }: FavouriteOptions = {},
): Favourite {
  const action = useAction()
  let shown = 0
  let taps = 0
  const favourite: Favourite = reactive({
    on: false,
    begin(on: boolean) {
      shown++
      favourite.on = on
    },
    async hear(marked: Promise<boolean | undefined>) {
      const [mine, before] = [shown, taps]
      const on = await marked
      if (on !== undefined && mine === shown && before === taps) favourite.on = on
    },
    async toggle() {
      if (action.state.busy || !loginFirst()) return
      taps++
      const [mine, marked] = [shown, !favourite.on]
      if (atOnce) favourite.on = marked
      const answer = await action.send(change(marked), { refusal })
      if (mine === shown) favourite.on = answer?.code === codes.ok ? marked : !marked
    },
  })
  return favourite
}
