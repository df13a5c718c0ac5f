const initial = () => ({ isShow: false, type: '', text: '', color: '', backgroundImage: '' })

type State = ReturnType<typeof initial>

export const loading = {
  state: initial,
  mutations: {
    show(state: State, { type, text }: { type: string; text: string }): void {
      Object.assign(state, { isShow: true, type, text })
    },
    hide(state: State): void {
      state.isShow = false
    },
  },
}
