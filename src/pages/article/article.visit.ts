/*
 * Reads the notices as a visitor does: scrolling through the list to its end, opening one from it,
 * and reaching a text directly by its type or its id.
 */
import { expect, it } from 'vitest'
import { visit } from '../../../tests/visit'

const LIST = '/pages/article/article-list/article-list'
const DETAIL = '/pages/article/article-detail/article-detail'

it('lists notices page by page until there are no more, and opens one', async () => {
  const app = await visit(LIST)
  await app.sees('周末狂欢')
  await app.picture('articles')
  await app.scrollDown()
  await app.sees('vexo购 正式上线')
  await app.scrollDown()
  await app.sees('没有更多内容')
  await app.scrollDown()
  // The third scroll comes after the end of the list and must ask for nothing, so page 3 is the
  // last one here.
  expect(app.asked('article.list').map(({ page }) => Number(page))).toEqual([2, 3])

  await app.tap('防诈骗提醒')
  await app.arrives(DETAIL)
  await app.sees('官方客服不会向您索要验证码')
})

it('finds a text by what it is about, and offers the address of the web site beside the text that tells of it', async () => {
  const guide = await visit(`${DETAIL}?type=16`)
  await guide.sees('新人福利')
  await guide.misses('复制链接')

  const site = await visit(`${DETAIL}?id=129`)
  await site.tap('复制链接')
  await site.sees('复制成功')
})
