/*
 * Checks which fields of an electronic card are shown for its kind, as a joined heading and as
 * running text.
 */
import { expect, test } from 'vitest'
import { secretHeading, secretText } from './electronic-card'

const card = { code: 'C', pass: 'P', crc: 'R', url: 'U', url_pass: 'V' }

// Kinds 301 and 302 leave out the number although the card has one.
test.each([
  [101, '卡号密码', '卡号：C，密码：P；'],
  ['203', '卡号密码验证码', '卡号：C，密码：P，验证码：R；'],
  [301, '链接', '链接：U；'],
  [302, '链接验证码', '链接：U，验证码：V；'],
  [303, '卡号链接验证码', '卡号：C，链接：U，验证码：V；'],
  [304, '卡号链接', '卡号：C，链接：U；'],
  [999, '卡号', '卡号：C，'],
])('a card of kind %s is read as %s', (type, heading, text) => {
  expect(secretHeading([{ ...card, type }])).toBe(heading)
  expect(secretText([{ ...card, type }])).toBe(text)
})

test('a card without a number has none to show, and several follow each other', () => {
  // An empty code drops the number's line, so each card starts at its password.
  const one = { ...card, type: 201, code: '' }
  expect([secretHeading([one]), secretText([one, one])]).toEqual(['密码', '密码：P；密码：P；'])
  expect([secretHeading([]), secretText([{ ...card, type: 999, code: '' }])]).toEqual(['', ''])
})
