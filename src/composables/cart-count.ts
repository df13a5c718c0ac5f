import { reactive } from 'vue'
import { useLatest } from '@/composables/asking/latest'
import { useLife } from '@/composables/page/life'
import type { PreparedRequest } from '@/core/asking/prepared'
import { token } from '@/core/logins/token'
import { codes } from '@/domain/api-response'

export interface CartCount {
  count: number
  refresh(): Promise<void>
}

/** How much lies in a cart. An answer that does not come changes nothing; a stranger's cart is empty. */
export function useCartCount<T>(options: PreparedRequest<T>, read: (data: T) => unknown = (data) => data): CartCount {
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
