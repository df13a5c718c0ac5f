/*
 * Checks the choice of options on one small family of shirts: the labels a number marks, where
 * each label leads, and what a partial choice leaves.
 */
import { expect, test } from 'vitest'
import type { PartnerDimension } from './partner-goods'
import { carriedLabels, choiceOf, leadsTo, skusOf } from './partner-options'

const label = (labelName: string, ...skuIdSet: (number | string)[]) => ({ labelName, skuIdSet, imagePath: undefined })

/** The red one is not made in L. */
const shirt: PartnerDimension[] = [
  { dim: 1, saleName: '颜色', saleLabelMap: { r: label('红', 11, '12'), b: label('蓝', 21, 22, 23) } },
  { dim: '2', saleName: '尺码', saleLabelMap: { s: label('S', 11, 21), m: label('M', 12, 22), l: label('L', 23) } },
]

test('a goods marks its labels, however its number is written', () => {
  expect(choiceOf(shirt, '12')).toEqual({ 1: 'r', 2: 'm' })
  // Numbers are compared whole, so "11,12" matches neither 11 nor 12, and no label here is marked
  // as selected to fall back on.
  expect(choiceOf(shirt, '11,12')).toEqual({})
})

test('each label leads to the goods that carry it beside what else is chosen', () => {
  const leads = leadsTo(carriedLabels(shirt), choiceOf(shirt, '11'))
  // "2/l" is missing because 23 differs from red and S in both options, and one tap changes only
  // one.
  expect(Object.fromEntries(leads)).toEqual({ '1/r': ['11'], '1/b': ['21'], '2/s': ['11'], '2/m': ['12'] })
})

test('what is left open leads to several goods', () => {
  expect(skusOf(shirt, { 1: 'b' })).toEqual(['21', '22', '23'])
  // An empty choice gives no goods, not the whole family.
  expect(skusOf(shirt, {})).toEqual([])
})
