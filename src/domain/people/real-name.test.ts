/*
 * Checks the patterns for identity numbers and Alipay accounts, and the day on which somebody
 * comes of age.
 */
import { expect, test } from 'vitest'
import { timeOf } from '../dates'
import { isAdult, isAlipayAccount, isIdNumber } from './real-name'

/**
 * The ending can stay the same for every date, because `isIdNumber` computes no check digit.
 */
const born = (date: string) => `110101${date}001X`

test.each([
  [born('19990228'), true],
  [born('19990229'), true],
  [born('20001231'), true],
  [born('19990131'), true],
  [born('19990630'), true],
  [born('19991301'), false],
  [born('19990431'), false],
  [born('18991231'), false],
  ['11010119990228001', false],
  ['', false],
])('identity number %s: %s', (number, good) => {
  expect(isIdNumber(number)).toBe(good)
})

test.each([
  ['on the 18th birthday', '20081001', true],
  ['a day before it', '20081002', false],
])('a person is of age %s', (_, date, adult) => {
  // Now is 1 October 2026: 2008 + 18 gives that very moment, which already counts.
  expect(isAdult(born(date), timeOf(2026, 10))).toBe(adult)
})

test.each([
  ['13800000001', true],
  ['138 0000 0001', true],
  ['lin.xiaoman@mail.com', true],
  ['12800000001', false],
  ['lin@mail', false],
])('Alipay account %s: %s', (account, good) => {
  expect(isAlipayAccount(account)).toBe(good)
})
