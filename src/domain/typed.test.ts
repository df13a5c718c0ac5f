/*
 * Feeds numbers, codes and names as people type or paste them to the readers, and expects one
 * plain form for each.
 */
import { expect, test } from 'vitest'
import { codeIn, mobileIn, nameIn, numberIn } from './typed'

// A prefix goes only when a whole mobile number follows it to the end: "8613800" keeps its 86, as
// only five digits come after.
test.each([
  ['138 0000 0001', '13800000001'],
  [' 13800000001 ', '13800000001'],
  ['+86 138-0000-0001', '13800000001'],
  ['0086 13800000001', '13800000001'],
  ['(+86)13800000001', '13800000001'],
  ['013800000001', '13800000001'],
  ['\u{202d}13800000001\u{202c}', '13800000001'],
  ['１３８００００\u{3000}０００１', '13800000001'],
  // What is no mobile number stays recognisable as such.
  ['8613800', '8613800'],
  ['138000000012', '138000000012'],
  ['1380000000x', '1380000000x'],
])('the mobile number in "%s" is %s', (typed, mobile) => expect(mobileIn(typed)).toBe(mobile))

test('numbers and codes are read in any width, however they are divided', () => {
  expect(numberIn('650102 19900307 002x')).toBe('65010219900307002x')
  expect(numberIn('6225—8801 2345.6789')).toBe('6225880123456789')
  for (const typed of ['C7K2-MX94-R3TA', 'c7k2 mx94 r3ta', 'Ｃ７Ｋ２—ＭＸ９４—Ｒ３ＴＡ'])
    expect(codeIn(typed)).toBe('C7K2MX94R3TA')
})

test('a name is the same with any dot', () => {
  // The wide full stop turns into a plain one before the dots are unified.
  for (const typed of ['阿依古丽·买买提', '阿依古丽•买买提', ' 阿依古丽．买买提', '阿依古丽・买买提'])
    expect(nameIn(typed)).toBe('阿依古丽·买买提')
})
