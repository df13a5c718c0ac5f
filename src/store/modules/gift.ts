/** By the number of the gift theme. */
const themes = [
  ['streamer-gold-gift', 'd'],
  ['romantic-powder-gift', 'c'],
  ['taste-red-gift', 'f'],
  ['elegant-purple-gift', 'e'],
  ['fresh-green-gift', 'g'],
  ['business-blue-gift', 'h'],
] as const

const initial = () => ({
  theme: '' as string,
  theme_id: '' as string,
  address_id: '' as string | number,
  store_id: '' as string | number,
  form_data: {} as Record<string, any>,
  big_gift_pic: '',
})

type State = ReturnType<typeof initial>

/** The choices of a gift order. */
export const gift = {
  state: initial,
  mutations: {
    addressId(state: State, id: string | number): void {
      state.address_id = id
    },
    storeId(state: State, id: string | number): void {
      state.store_id = id
    },
    setGiftPic(state: State, url: string): void {
      state.big_gift_pic = url
    },
    // Keeps the very object it is given and drops the earlier form, so a partial form loses the
    // other fields.
    setFormData(state: State, form: State['form_data']): void {
      state.form_data = form
    },
    // Themes count from 1: number 2 reads index 1 and gives 'romantic-powder-gift' with 'c'. For 0
    // the index is -1, for 7 it is 6 and for a text NaN; none of them finds an entry, so the first
    // theme steps in. Name and id come from one entry and thus fit together.
    setTheme(state: State, number: unknown): void {
      const [theme, id] = themes[Number(number) - 1] ?? themes[0]
      state.theme = theme
      state.theme_id = id
    },
  },
}
