import type { Endings } from '../endings'
import type { Pieces } from '../goods/stock'
import { refuse } from '../refusal'

interface Parts {
  endings: Endings
  byStyle(id: number): Pieces | undefined
}

/** What a campaign promises stays in the shop, in the option that people win: `styles` are those that it promises now. */
export function keepPromised({ endings, byStyle }: Parts, campaign: string, styles: () => (number | undefined)[]): void {
  const check = (isIt: (piece: Pieces) => boolean, what: string) => {
    const piece = styles()
      .map((id) => id && byStyle(id))
      .find((one) => one && isIt(one))
    if (piece) refuse(`「${piece.goods.name}」是“${campaign}”的奖品，${what}。不再出售可将商品下架`)
  }
  endings.keep('goods', (goods) => check((one) => one.goods === goods, '不能删除'))
  endings.keep('option', (option) => check((one) => one.style === option, '不能删除该规格'))
}
