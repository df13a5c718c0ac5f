/*
 * Scrolls through a flow list of 300 rows with different heights, and checks that rows stand where
 * they would if all were drawn, while few of them are in the DOM. Expected places are sums of
 * `heightOf`, compared with what the browser measures.
 */
import { expect, test } from 'vitest'
import { h } from 'vue'
import { place } from '../../../../tests/visit'
import FlowList from './flow-list.vue'

const MANY = 300
/**
 * Heights run from 60 to 240 px and repeat every seven rows: row 8 has 60 + 1 * 30 = 90.
 */
const heightOf = (index: number) => 60 + (index % 7) * 30

test('hundreds of rows of any height scroll as if all were there', async () => {
  const items = Array.from({ length: MANY }, (_, index) => index)
  const phone = await place({ props: ['items'], render: ({ items }: any) => h(FlowList, { items }, { default: row }) }, { items })
  function row({ item }: { item: number }) {
    // 10 px of each height are margin, so a list that measured the paragraph alone would be 10 px
    // short for every row.
    return h('p', { style: `height: ${heightOf(item) - 10}px; margin-top: 10px` }, `Row ${item}.`)
  }
  const scroller = phone.element.querySelector('.page__scroller') as HTMLElement
  const rows = () => [...phone.element.querySelectorAll<HTMLElement>('.flow-list__row')]
  /** Where a row stands in the list, wherever that has been scrolled to. */
  const topOf = (item: number) => {
    const found = rows().find(({ innerText }) => innerText === `Row ${item}.`)
    return found && found.getBoundingClientRect().top - scroller.getBoundingClientRect().top + scroller.scrollTop
  }
  const whole = items.reduce((sum, item) => sum + heightOf(item), 0)

  // Steps of 400 px with a frame between them let the rows on the way be drawn and measured.
  for (let top = 0; top < whole; top += 400) {
    scroller.scrollTo({ top, behavior: 'instant' })
    await new Promise(requestAnimationFrame)
  }
  // The rows add up to 44910 px and the last one has 210, so it has to stand at 44700.
  await phone.until(() => topOf(MANY - 1) === whole - heightOf(MANY - 1), `The last row stands at ${topOf(MANY - 1)}`)
  expect(rows().length).toBeLessThan(30)

  scroller.scrollTo({ top: whole / 2, behavior: 'instant' })
  // The first row that begins below the middle: half is 22455, and row 151 begins at 22470.
  const middle = items.find((item) => items.slice(0, item).reduce((sum, one) => sum + heightOf(one), 0) > whole / 2)!
  const expected = items.slice(0, middle).reduce((sum, item) => sum + heightOf(item), 0)
  await phone.until(() => topOf(middle) === expected, `Row ${middle} stands at ${topOf(middle)}`)

  phone.props.items = [7]
  // The list is cut to one row while scrolled halfway down; that row has to stand at the very top.
  await phone.until(() => rows().length === 1 && topOf(7) === 0)
})
