/*
 * Runs one set of awkwardly typed searches against several search endpoints of a test shop, which
 * all tests share, and looks for the expected name in the whole answer as JSON, whatever its
 * shape.
 */
import { expect, test } from 'vitest'
import type { EndpointName } from '../../src/domain/endpoints'
import { openShop } from '../test-shop'

const { ask } = openShop()

const searches: [EndpointName, key: string, words: string, found: string][] = [
  ['default.goods_list', 'keyword', '手办 云朵兔', '云朵兔 午后茶会系列手办'],
  ['vexo_shopping_market.goods', 'name', '手办 云朵兔', '云朵兔 午后茶会系列手办'],
  ['newHome.search', 'goodsName', '手办 云朵兔', '云朵兔 午后茶会系列手办'],
  ['newHome.search', 'goodsName', '下午茶 云朵兔', '云朵兔 云端下午茶'],
  ['newHome.wikiSearchWikiGoods', 'name', '手办 云朵兔', '云朵兔 午后茶会系列手办'],
  ['jd.search_goods_list', 'skuName', '耳机 朗晴', '朗晴 头戴耳机'],
  ['order.store_list', 'keyword', '静安 vexo购', 'vexo购 静安店'],
]

test.each(searches)('%s finds names that hold all words, however they were typed', async (name, key, words, found) => {
  const [one, other] = words.split(' ')
  // The words are typed as they stand, then run together without a space, such as "云朵兔午后", then
  // with invisible characters and a wide space.
  for (const typed of [words, `${other}${found.split(' ')[1].slice(0, 2)}`, `\u200b${one}　${other}\u202c `]) {
    const answer = await ask(name, { [key]: typed })
    expect(JSON.stringify(answer), typed).toContain(found)
  }
  // A further word that the name lacks must drop it, so matching just some of the words fails
  // here.
  expect(JSON.stringify(await ask(name, { [key]: `${words} 无此商品` }))).not.toContain(found)
})
