import { computed, reactive, ref } from 'vue'
import { useRenewed } from '@/composables/asking/renewed'
import { request } from '@/core/asking/request'
import type { Endpoint } from '@/domain/answers'
import { codes } from '@/domain/api-response'
import { toCents } from '@/domain/money/money'

/** 岚豆, points and the cash balance, and what the servers call them: in a wallet, and when one pays alone. */
const purses = {
  beans: { field: 'balance', pay_type: 'bag' },
  points: { field: 'use_integral_num', pay_type: 'integral' },
  cash: { field: 'market_balance', pay_type: 'market' },
} as const

export type PurseName = keyof typeof purses
type Held = { name: PurseName; amount: number | string }

/** What purses hold together, in cents: a point is one. */
const inCents = (some: Held[]): number =>
  some.reduce((sum, { name, amount }) => sum + (name === 'points' ? Number(amount) : toCents(amount)), 0)

type Wallet = Partial<Record<(typeof purses)[PurseName]['field'], number | string>>

/** The purses that can pay. Those that hold something are ticked once, when it is first known; then the person decides. */
export function usePurses(names: readonly PurseName[], url: Endpoint<Wallet>) {
  const asking = useRenewed()
  const list = reactive(names.map((name) => ({ name, amount: 0 as number | string, on: false })))
  const ticked = computed(() => list.filter(({ on }) => on))
  const isKnown = ref(false)

  const load = () =>
    asking.run(async (isCurrent) => {
      const answer = await request({ url })
      if (!isCurrent() || answer.code !== codes.ok || !answer.data) return
      for (const purse of list) {
        purse.amount = answer.data[purses[purse.name].field] ?? 0
        purse.on = Number(purse.amount) > 0 && (purse.on || !isKnown.value)
      }
      isKnown.value = true
    })

  return reactive({
    list,
    ticked,
    /** Until then their amounts say nothing. */
    isKnown,
    /** No answer has come yet, and who waited for one has been kept long enough. */
    isLost: computed(() => !isKnown.value && asking.state.isLost),
    /** As orders name what is ticked. */
    pay_type: computed(() =>
      ticked.value.length > 1 ? 'multiple' : ticked.value[0] ? purses[ticked.value[0].name].pay_type : '',
    ),

    load,
    /** Waits until it is known what they hold, for one more try where that got lost. */
    async settle(): Promise<void> {
      if (!isKnown.value) await asking.settle()
    },
    /** The cents that those hold that are ticked. */
    ready: computed(() => inCents(ticked.value)),
    /** Why they can't pay so many cents, in words. All of them count here: those that are ticked are the servers' affair. */
    obstacle(total: number, isCouponUsed: boolean): string | undefined {
      const isTicked = ticked.value.length > 0
      if (!isTicked && !isCouponUsed) return '请选择支付方式'
      if (total > inCents(list)) return '余额不足'
      return total && !isTicked ? '请选择支付方式' : undefined
    },
    toggle(name: PurseName): void {
      for (const purse of list) if (purse.name === name && Number(purse.amount) > 0) purse.on = !purse.on
    },
  })
}

export type Purses = ReturnType<typeof usePurses>
