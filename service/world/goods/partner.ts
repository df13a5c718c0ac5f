import { createCarts } from './carts'

/** How the partner's goods are sold, and what people have put aside there. */
export function createPartner() {
  return {
    carts: createCarts(),
    /** They can be paid with 岚豆, exchanged, and taken back before they leave. */
    sells: true,
    exchanges: true,
    cancels: true,
    rules: [
      '<p>合作商城的商品由仓库直接发货，运费按件数计算：首件 6 元，每加一件 2 元。</p>',
      '<p>商品总价满 199 元免运费，具体以结算页为准。</p>',
    ].join(''),
  }
}
