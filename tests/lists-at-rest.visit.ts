/*
 * Counts the questions that a list asks while somebody rests at its end. Each row names a page, a
 * text that shows it is filled, the endpoint for more, and whether that endpoint fails meanwhile.
 * The count may hardly grow during the rest, but must grow once the person moves again.
 */
import { expect, test } from 'vitest'
import type { EndpointName } from '@/domain/endpoints'
import { visit } from './visit'

const ANSWER_TIME = 60
/**
 * Long enough for some 16 answers of 60 ms, so a list that asks again after each failure would
 * show.
 */
const REST = 1000

const pause = (ms: number) => new Promise((over) => setTimeout(over, ms))

test.each<[where: string, row: string, endpoint: EndpointName, failing: boolean]>([
  ['/plugins/blind_box/new-product/new-product-forecast?type=2', '/张', 'question.extraFore', false],
  ['/pages/home/index', '已售', 'vexo_shopping_market.recommend', true],
  ['/pages/article/article-list/article-list', '公告', 'article.list', true],
  ['/plugins/blind_box/lottery/record', '抽赏次数', 'blind_box.record', true],
  ['/plugins/shop_market/index/index?classifyId=1', '已兑换', 'disassemble_cards.advance_list', true],
  ['/plugins/blind_box/cards-guzi-list/cards-guzi-list?play_id=14', '月球邮差', 'question.infiniteNum', true],
])('who rests at the end of %s asks for nothing more, until they move', async (where, row, endpoint, failing) => {
  const phone = await visit(where, { as: 'collector', delay: ANSWER_TIME })
  await phone.sees(row)
  if (failing) phone.behaves(endpoint, 'unreachable')
  const goToTheEnd = async () => {
    // Leaving the end first makes the way down a new move.
    phone.element.querySelector('.page__scroller')?.scrollTo(0, 0)
    for (let swipe = 0; swipe < 4; swipe++) {
      await phone.scrollDown()
      // Twice the answer time lets the rows arrive before the next swipe goes on to the new end.
      await pause(2 * ANSWER_TIME)
    }
  }
  await goToTheEnd()
  const asked = phone.asked(endpoint).length
  await pause(REST)
  // One question may still have been due when the count was taken.
  expect(phone.asked(endpoint).length - asked).toBeLessThanOrEqual(1)
  if (failing) phone.recovers(endpoint)
  await goToTheEnd()
  expect(phone.asked(endpoint).length).toBeGreaterThan(asked)
})
