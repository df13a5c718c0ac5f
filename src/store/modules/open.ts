import { phone } from '@/kit'
import { isRecord } from '@/kit/query'
import { store } from '@/store'

/** Whether a part of the app is displayed; the person sets it in the settings. */
export interface DisplaySwitch {
  name: string
  /** Its own key; "all" for the one that switches all. */
  stic: string
  type?: 'all'
  isOpen: boolean
  isShow: boolean
  isSet: boolean
}

const names = {
  shangdai: '赏袋',
  wuxianShang: '无限',
  vexo: '自组赏',
  lowIp: '擂台赏',
  suiji: '随机赏',
  yifanshang: '一番赏',
  jifen: '积分赏',
  fanfanle: '翻翻乐',
}

type Switches = Record<string, DisplaySwitch>

const KEY = 'featureOpen'
const shown = { isOpen: true, isShow: true }

const defaults = (): Switches => ({
  isclose: { name: '一键开启/关闭按钮', stic: 'all', type: 'all', ...shown, isSet: true },
  ...Object.fromEntries(Object.entries(names).map(([stic, name]) => [stic, { name, stic, ...shown, isSet: false }])),
})

/** What is stored may be broken, or older than a switch. */
const initial = () => {
  const stored: unknown = phone.storage.get(KEY)
  const known = isRecord(stored) ? Object.entries(stored).filter(([, value]) => isRecord(value)) : []
  return { featureOpen: { ...defaults(), ...Object.fromEntries(known) } as Switches }
}

type State = ReturnType<typeof initial>

export const open = {
  state: initial,
  getters: {
    featureOpen: (state: State): Switches => state.featureOpen,
  },
  mutations: {
    featureOpen(state: State, switches: Switches): void {
      state.featureOpen = switches
      phone.storage.set(KEY, switches)
    },
  },
  actions: {
    featureOpen: async (_: unknown, switches: Switches): Promise<void> => store.commit('open/featureOpen', switches),
  },
}
