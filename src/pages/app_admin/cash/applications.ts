import { reactive } from 'vue'
import { tell, useAction } from '@/composables/asking/action'
import { usePagedList } from '@/composables/asking/paged-list'
import type { DeskList } from '@/composables/desk/list'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import type { PreparedRequest } from '@/core/asking/prepared'
import { obtain } from '@/core/asking/request'
import { codes } from '@/domain/api-response'
import type { Flag } from '@/domain/flags'
import { phone } from '@/kit'
import { onPage } from '@/kit/page-hooks'

/** Somebody wants money for their beans. */
export interface CashApplication {
  id: number | string
  /** The kind of beans that it was loaded with. */
  model_type: string
  status: Flag
  type: string
  money: string
  finance_type: string
  pay_type: string
  user: { avatar: string; user_id: number | string; nickname: string }
  cash: { price: string; service_charge: string; actual_price: string }
  extra: { name: string; mobile: string; bank_name: string }
  content: { reject_content: string }
  time: { remittance_at: string }
}

export const DRAWS = 'blind_box'

const firstFilter = { model_type: '', drawState: -1, status: 0, keyword: '' }
type Filter = typeof firstFilter

export interface Applications extends DeskList<CashApplication, Filter> {
  /** Sends a decision about a row as it is shown. It leaves the list with a good answer; after a refusal or a lost one the list loads anew. Gives whether that is settled. */
  decide(row: CashApplication, options: PreparedRequest): Promise<boolean>
}

/** The applications of one kind. Those that were decided leave the servers' list too, so that others move up. */
export function useApplications(): Applications {
  const life = useLife()
  const action = useAction()
  const seen = new Set<CashApplication['id']>()
  let moved = false

  async function ask(page: number, { model_type, drawState, status, keyword }: Filter): Promise<CashApplication[]> {
    const data = { page, model_type, status: model_type === DRAWS ? drawState : status, keyword }
    const answer = await obtain({ url: api.app_admin.cash, data, shape: { list: [] } })
    return answer.data.list.map((row) => ({ ...row, model_type }))
  }

  const list = usePagedList<CashApplication, Filter>(
    async (page, filter) => {
      if (page === 1) {
        seen.clear()
        moved = false
      }
      for (let number = moved ? 1 : page; ; number++) {
        const rows = await ask(number, filter)
        const fresh = rows.filter(({ id }) => !seen.has(id))
        if (rows.length && !fresh.length) continue
        for (const { id } of fresh) seen.add(id)
        return { rows: fresh, last: !rows.length }
      }
    },
    { refusal: 'toast' },
  )

  const applications: Applications = Object.assign(list, {
    filter: reactive({ ...firstFilter }),
    async choose(changes: Partial<Filter> = {}) {
      Object.assign(applications.filter, changes)
      list.clear()
      const lower = life.own(phone.feedback.showLoading({ title: changes.keyword ? '搜索中...' : '加载中...', mask: true }))
      await list.reload({ ...applications.filter })
      lower()
    },
    async decide({ id, status }: CashApplication, options: PreparedRequest) {
      const answer = await action.send({ ...options, parts: { state: String(status) } }, { mask: '提交中', accept: 'all' })
      if (!answer) {
        await applications.choose()
        return true
      }
      tell(answer.msg)
      if (answer.code !== codes.ok) {
        // Somebody else may have decided it.
        void list.refresh()
        return false
      }
      moved = true
      list.rows = list.rows.filter((row) => row.id !== id)
      if (!list.rows.length) void list.more()
      return true
    },
  })
  onPage('reachBottom', () => void list.more())
  return applications
}
