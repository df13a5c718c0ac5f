import { useAction } from '@/composables/asking/action'
import { untilLogin } from '@/composables/login-first'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { ask, inform, RED } from '@/core/dialogs'
import type { ApiResponse } from '@/domain/api-response'

/** A friend has sent a coupon: it belongs to whoever accepts it first. */
export function useFriendsCoupon() {
  const life = useLife()
  const action = useAction()

  return {
    /** Gives what the servers have said; nothing when the person declines, or when the answer was lost. */
    async accept(share_code: string): Promise<ApiResponse | undefined> {
      const choice = ask('您的好友送您一张优惠券', { confirmText: '欣然接受', confirmColor: RED, cancelText: '还是算了' })
      if (!(await life.keep(choice)).confirm) return undefined
      await life.keep(untilLogin())
      let lost = ''
      const request = { url: api.new_integral.receive, method: 'POST' as const, data: { share_code } }
      const answer = await action.send(request, {
        mask: '加载中...',
        accept: 'all',
        refusal: (message) => (lost = message),
      })
      await life.keep(inform(answer?.msg ?? lost, { confirmText: '收到', confirmColor: RED }))
      return answer
    },
  }
}
