import type { ApiResponse } from '@/domain/api-response'
import { usePlacing, type PlacingOptions } from '../placing'

const words = {
  unknown: '保存结果确认中，请稍后再次保存，不会重复新增',
  earlier: () => '您之前提交的内容已保存，再次保存会另外新增一个',
  show: '返回查看',
  goOn: '再新增一个',
}

/**
 * Saves something new, and once: whoever changes it after an answer that never came hears first that it is there already.
 * `saved` follows a good save, and leads back.
 */
export function useAddition(of: Pick<PlacingOptions, 'purchase' | 'url'>, saved: (answer: ApiResponse) => unknown) {
  const placing = usePlacing({ ...of, words }, saved)
  return {
    async save(data: object, mask: string): Promise<void> {
      if (await placing.isFree({ data })) await placing.place({ data }, mask)
    },
  }
}
