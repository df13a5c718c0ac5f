import { reactive } from 'vue'
import type { RequestOptions } from '@/core/request'
import { codes } from '@/domain/api-response'
import { useAction, type ActionOptions } from './action'
import { loginFirst } from './login-first'

interface FavouriteOptions extends Pick<ActionOptions, 'refusal'> {
  /** The heart changes with the tap and turns back when the servers refuse; without it they are waited for. */
  atOnce?: boolean
}

export interface Favourite {
  on: boolean
  toggle(): Promise<void>
}

/** Whether somebody has marked a goods; `change` says how the servers are told. */
export function useFavourite(
  change: (marked: boolean) => RequestOptions,
  { atOnce = false, refusal }: FavouriteOptions = {},
): Favourite {
  const action = useAction()
  const favourite: Favourite = reactive({
    on: false,
    async toggle() {
      if (action.state.busy || !loginFirst()) return
      const marked = !favourite.on
      if (atOnce) favourite.on = marked
      const answer = await action.send(change(marked), { refusal })
      favourite.on = answer?.code === codes.ok ? marked : !marked
    },
  })
  return favourite
}
