/*
 * Checks the round trips of a description: HTML into pieces and back, and typed text into HTML and
 * back.
 */
import { expect, test } from 'vitest'
import { readDescription, typedText, writeDescription, writtenText } from './description'

// Blank nodes make no piece: a leading `<br><p></p>` is put before the first piece's `html`, later
// ones are added to the piece before them.
test.each([
  ['<p>字</p><p><img src="https://a.b/x.png" alt=""></p>', ['字', 'https://a.b/x.png']],
  ['<p>一</p><br><br><p>二</p>', ['一', '二']],
  ['<br><p></p><p>一</p>', ['一']],
  ['<p><strong>粗</strong> 细</p><hr><p>尾</p>', ['<strong>粗</strong> 细', 'line', '尾']],
  ['<p style="color:red">前</p><ul><li>一</li></ul>后 <b>话</b>', ['前', '<ul><li>一</li></ul>后 <b>话</b>']],
  ['<img src="/img/x.webp?a=1&amp;b=2.png.gif">', ['/img/x.webp?a=1&b=2.png.gif']],
  ['', []],
])('%s is taken apart, and put together without loss', (html, shown) => {
  const pieces = readDescription(html)
  // A divider has neither text nor picture, so its type shows.
  expect(pieces.map(({ type, text, pic_url }) => text ?? pic_url ?? type)).toEqual(shown)
  expect(writeDescription(pieces)).toBe(html)
})

test('words and pictures of one paragraph become pieces of their own', () => {
  const pieces = readDescription('<p align="center">前<img src="/a.png">后</p>')
  expect(pieces.map(({ type }) => type)).toEqual(['text', 'img', 'text'])
  // Each part gets a copy of the paragraph's tag, so `align` survives three times.
  expect(writeDescription(pieces)).toBe(
    '<p align="center">前</p><p align="center"><img src="/a.png"></p><p align="center">后</p>',
  )
})

// `<B款` is no tag, as 款 follows the name directly, so its sign is escaped; `<b>` stays.
test.each([
  ['高<B款 & 低>A款\n<b>限量</b>', '高&lt;B款 &amp; 低>A款<br><b>限量</b>', '高<B款 & 低>A款限量'],
  ['5 < 6', '5 &lt; 6', '5 < 6'],
])('what is typed is read: %s', (typed, written, read) => {
  expect(writtenText(typed)).toBe(written)
  const [piece] = readDescription(writeDescription([{ type: 'text', id: '', text: written }]))
  expect(Object.assign(document.createElement('p'), { innerHTML: piece.text }).textContent).toBe(read)
  // Parsing has turned the bare `>` into `&gt;`, which `typedText` undoes too.
  expect(typedText(piece.text!)).toBe(typed)
})
