import { codes, type RefusalData } from '../../src/domain/api-response'
import { inYuan } from '../../src/domain/money/money'
import type { PricePart, ShownFact } from '../../src/domain/shown'
import { refuse } from './refusal'

/** What somebody saw before they agreed: all that is asked now, and whatever else the page names. In cents; points whole. */
export type Shown = Partial<Record<ShownFact, string> & Record<'due' | PricePart, number>>

const changed: Partial<Record<string, string>> = {
  address: '收货地址已变化，请确认后重新提交',
  state: '该申请已被处理，请刷新列表',
}

/** What was shown is what is taken, and done; everything else is refused, with what the goods cost by now. */
export function holdTo(shown: Shown, now: Shown): void {
  const news: RefusalData | undefined = now.goods === undefined ? undefined : { goods: inYuan(now.goods) }
  for (const name in shown)
    if (shown[name as keyof Shown] !== now[name as keyof Shown])
      refuse(changed[name] ?? '价格已变化，请重新确认', codes.refused, news)
}
