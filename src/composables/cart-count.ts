import { reactive } from 'vue'
import type { RequestOptions } from '@/core/request'
import { token } from '@/core/token'
import { codes } from '@/domain/api-response'
import { useLatest } from './latest'
import { useLife } from './life'

export interface CartCount {
  count: number
  refresh(): Promise<void>
}

/** How much lies in a cart. An answer that does not come changes nothing; a stranger's cart is empty. */
export function useCartCount<T>(options: RequestOptions<T>, read: (data: T) => unknown = (data) => data): CartCount {
  const life = useLife()
  const latest = useLatest()
  const cart: CartCount = reactive({
    count: 0,
    async refresh() {
      if (!token.get()) return void (cart.count = 0)
      const answer = await latest(life.need(options))
      if (answer.code === codes.ok) cart.count = (answer.data && Number(read(answer.data))) || 0
    },
  })
  return cart
}
