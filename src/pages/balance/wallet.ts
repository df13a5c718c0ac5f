/*
 * Brings the two wallets, whose endpoints name things differently, into one shape for a page to
 * show. The wallets table gives for each type how to load its head and its log, and turns their
 * answers into Head and WalletLog. useWallet() hands out that table together with a paged list
 * that picks the entry by type and loads its log for the given date.
 */
import { usePagedList } from '@/composables/asking/paged-list'
import type { AwaitedRecord } from '@/composables/asking/record'
import { api } from '@/core/asking/api'
import { obtain, request } from '@/core/asking/request'
import type { Movement } from '@/domain/money/purse'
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
    // An answer without setting yields no head. Otherwise the title is 账户 followed by the custom
    // balance title, or 账户 alone when there is none.
    head: (head: AwaitedRecord<Head>) =>
      head.take(
        () => request({ url: api.new_recharge.balance }),
        ({ data: { setting, balance, recharge_page_custom } }) =>
          setting && {
            title: `账户${recharge_page_custom?.balance_title ?? ''}`,
            balance,
            picture: setting.bj_pic_url?.url ?? '',
          },
      ),
    async logs(date: string, page: number): Promise<WalletLog[]> {
      const { data } = await obtain({ url: api.new_recharge.balanceList, data: { date, page, limit: PAGE } })
      return data.list.map(({ money, current_balance, ...log }) => ({ ...log, moved: money, left: current_balance }))
    },
    left: '零钱岚豆：',
  },
  virtual_coin: {
    head: (head: AwaitedRecord<Head>) =>
      head.take(
        () => request({ url: api.balance.virtual_index }),
        ({ data }) => ({ title: 'Vexo币', balance: data.virtual_coin, picture: picture('purse/coins.png') }),
      ),
    // No limit is sent here, unlike for the balance, so the number of rows on a page is up to the
    // server.
    async logs(date: string, page: number): Promise<WalletLog[]> {
      const { data } = await obtain({ url: api.balance.virtual_logs, data: { date, page } })
      return data.list.map(({ amount, current_amount, ...log }) => ({ ...log, moved: amount, left: current_amount }))
    },
    left: 'Vexo币岚豆：',
  },
}

export function useWallet() {
  const logs = usePagedList<WalletLog, { type: WalletType; date: string }>(
    async (page, { type, date }) => {
      // Only an empty page ends the list, since a short one proves nothing where the page size is
      // unknown. With 25 rows in pages of 10, the fourth request comes back empty and marks the
      // end.
      const rows = await wallets[type].logs(date, page)
      return { rows, last: !rows.length }
    },
    { idOf: ({ id }) => id },
  )
  return { wallets, logs }
}
