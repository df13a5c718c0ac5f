const initial = () => ({
  payData: null as Record<string, any> | null,
  /** Called after a payment by the page that made it. */
  resolve: null as ((result: { errMsg: string }) => void) | null,
})

type State = ReturnType<typeof initial>

export const payment = {
  state: initial,
  mutations: {
    payData(state: State, data: State['payData']): void {
      state.payData = data
    },
    resolve(state: State, resolve: State['resolve']): void {
      state.resolve = resolve
    },
  },
}
