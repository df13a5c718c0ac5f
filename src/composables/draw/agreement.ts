import { reactive } from 'vue'
import { tell } from '@/composables/asking/action'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { codes } from '@/domain/api-response'
import { phone } from '@/kit'
import { onPage } from '@/kit/page-hooks'

const ARTICLE = '/pages/article/article-detail/article-detail?id=32'
const KEPT_AS = 'agree'

/** The terms on which draws are sold. Where they are `kept`, whoever has ticked them once finds them ticked. */
export function useAgreement({ kept }: { kept: boolean }) {
  const life = useLife()
  const read = () => kept && Boolean(phone.storage.get(KEPT_AS))
  const agreement = reactive({
    on: read(),
    /** How often the person wanted to go on without it. */
    missed: 0,
    text: '',

    async load(): Promise<void> {
      const isIos = phone.device.systemInfo().platform === 'ios'
      const data = { type: isIos ? '19' : undefined, article_id: isIos ? undefined : '69' }
      const answer = await life.need({ url: api.article.detail, data, shape: { article: { content: '' } } })
      if (answer.code === codes.ok) agreement.text = answer.data.article.content
    },
    toggle(): void {
      agreement.on = !agreement.on
      if (kept) phone.storage.set(KEPT_AS, agreement.on)
    },
    /** The tick may lie below the edge of a small phone. */
    isMissing(): boolean {
      if (agreement.on) return false
      tell('请勾选同意《用户购买协议》')
      agreement.missed++
      return true
    },
    open: () => void phone.pages.open(ARTICLE),
  })
  onPage('show', () => {
    if (kept) agreement.on = read()
  })
  return agreement
}
