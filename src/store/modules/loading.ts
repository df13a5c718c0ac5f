/**
 * Keeps what a loading display shows, and whether it is up; `show` fills it in and `hide` takes it
 * down.
 */
const initial = () => ({
  isShow: false,
  type: '',
  text: '',
  color: '',
  backgroundImage: '',
  page: undefined as number | undefined,
})

type State = ReturnType<typeof initial>

export const loading = {
  state: initial,
  mutations: {
    show(state: State, { type, text, page }: { type: string; text: string; page?: number }): void {
      // A call without `page` also wipes the page of the call before, while `color` and
      // `backgroundImage` stay untouched.
      Object.assign(state, { isShow: true, type, text, page })
    },
    hide(state: State): void {
      state.isShow = false
    },
  },
}
