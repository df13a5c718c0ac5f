import { useLife } from '@/composables/page/life'
import { phone } from '@/kit'
import { useLatest } from './latest'

/**
 * What has to be known before a tap can open something. The wait shows at once; an answer that comes when the person
 * has asked for something else or gone to another page opens nothing: it never arrives.
 */
export function useLookUp() {
  const life = useLife({ until: 'hide' })
  const latest = useLatest({ until: 'hide' })
  return <T>(asked: Promise<T>): Promise<T> => latest(asked.finally(life.own(phone.feedback.showLoading({ mask: true }))))
}
