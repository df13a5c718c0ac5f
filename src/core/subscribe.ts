import { api } from '@/core/asking/api'
import { hideLoading, showLoading } from '@/core/asking/loading'
import { request } from '@/core/asking/request'
import { codes } from '@/domain/api-response'
import { phone } from '@/kit'

/** Asks the person to accept messages, if there are any; each accepted one reads "accept" in the answer. */
export async function subscribe(templates: unknown): Promise<Record<string, 'accept' | 'reject'>> {
  if (templates === false || (Array.isArray(templates) && !templates.length)) return {}
  const ids = Array.isArray(templates)
    ? templates.map((template) => String(template?.template_id ?? template))
    : [String(templates ?? 'message')]
  const { confirm } = await phone.feedback.showModal({
    title: '消息通知',
    content: '允许 vexo购 向你发送这条提醒吗？',
    confirmText: '允许',
    cancelText: '拒绝',
  })
  return Object.fromEntries(ids.map((id) => [id, confirm ? 'accept' : 'reject']))
}

/** A reminder before a goods goes on sale, however the question about messages was answered. */
export async function goodsRemind(templates: unknown, goods_id: number | string): Promise<void> {
  await subscribe(templates).catch(() => {})
  showLoading({ type: 'global' })
  const answer = await request({ url: api.goods.remind, data: { goods_id } }).catch(() => undefined)
  hideLoading()
  if (answer?.code === codes.ok) phone.feedback.showToast({ title: '订阅成功，开售前5分钟提醒您' })
}
