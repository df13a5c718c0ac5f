const initial = () => ({
  payData: null as Record<string, any> | null,
  /** Of whoever waits for the payment page: it says there how the payment ended. */
  resolve: null as ((end: { errMsg: string }) => void) | null,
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
