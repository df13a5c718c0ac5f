/*
 * Checks in a real layout that a text field grows and shrinks with its text, without moving a page
 * that was scrolled to its end.
 */
import { expect, test } from 'vitest'
import { place } from '../../../../tests/visit'
import GrowingField from './growing-field.vue'

test('A field is as high as its text, and whoever has scrolled to its end stays there when it is left or written to', async () => {
  const lines = (count: number) => Array.from({ length: count }, (_, line) => `第${line}行`).join('\n')
  const phone = await place(GrowingField, { modelValue: lines(80), rows: 1, border: false }, { layout: true })
  const area = phone.element.querySelector('textarea')!
  // A scrollHeight within the clientHeight means that the field has nothing to scroll inside
  // itself: all 80 lines are in view.
  await phone.until(() => area.scrollHeight > 1000 && area.scrollHeight <= area.clientHeight)
  await phone.scrollDown()
  const scroller = area.closest('.page__scroller')!
  const before = scroller.scrollTop
  // Makes sure that the page really has scrolled; at 0 the comparisons below would prove little.
  expect(before).toBeGreaterThan(500)

  area.focus()
  area.blur()
  await phone.settles()
  expect(scroller.scrollTop).toBe(before)
  phone.props.modelValue = lines(81)
  await phone.settles()
  expect(scroller.scrollTop).toBe(before)
  expect(area.scrollHeight).toBeLessThanOrEqual(area.clientHeight)

  // Emptied, it has to give the height back, not just grow.
  phone.props.modelValue = ''
  await phone.until(() => area.clientHeight < 50)
})
