import { usePagedList } from '@/composables/paged-list'
import { api } from '@/core/api'
import { obtain } from '@/core/request'
import type { Movement } from '@/domain/purse'
import { picture } from '@/siteinfo'

export type WalletType = 'balance' | 'virtual_coin'

export interface Head {
  title: string
  balance: number | string
  picture: string
}

interface WalletLog extends Movement {
  moved: number | string
  left?: number | string
}

const PAGE = 10

/** The two wallets, each with endpoints and names of its own. */
const wallets = {
  balance: {
    head: {
      url: api.new_recharge.balance,
      read: ({ setting, balance, recharge_page_custom }: any): Head | undefined =>
        setting && {
          title: `账户${recharge_page_custom?.balance_title ?? ''}`,
          balance,
          picture: setting.bj_pic_url?.url ?? '',
        },
    },
    logs: {
      url: api.new_recharge.balanceList,
      more: { limit: PAGE },
      read: ({ money, current_balance, ...log }: any): WalletLog => ({ ...log, moved: money, left: current_balance }),
    },
    left: '零钱岚豆：',
  },
  virtual_coin: {
    head: {
      url: api.balance.virtual_index,
      read: ({ virtual_coin }: any): Head => ({ title: 'Vexo币', balance: virtual_coin, picture: picture('purse/coins.png') }),
    },
    logs: {
      url: api.balance.virtual_logs,
      more: {},
      read: ({ amount, current_amount, ...log }: any): WalletLog => ({ ...log, moved: amount, left: current_amount }),
    },
    left: 'Vexo币岚豆：',
  },
}

export function useWallet() {
  const logs = usePagedList<WalletLog, { type: WalletType; date: string }>(async (page, { type, date }) => {
    const { url, more, read } = wallets[type].logs
    const answer = await obtain({ url, data: { date, page, ...more } })
    const { list } = answer.data
    return { rows: list.map(read), last: !list.length }
  })
  return { wallets, logs }
}
