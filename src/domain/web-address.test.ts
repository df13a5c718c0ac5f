/*
 * Checks the address that a web page finally opens: its scheme, its decoding, and what it tells of
 * the visitor. Each case gives a link and a visitor to `completeAddress` under the same settings,
 * and anything that is no web page must come back as empty text.
 */
import { expect, test } from 'vitest'
import { completeAddress } from './web-address'

const settings = { ownDomain: 'www.vexo.example', customerServiceHost: 'kefu.vexo.example' }
/**
 * The `&` in the nickname would split the query if it were not encoded.
 */
const visitor = { visiter_id: 'd1ge57', user_id: 15, nickname: '小&南', avatar: 'https://img.example/a.png' }
/**
 * Only parameters with nothing after the `=` are filled in, so this address leaves room for all
 * three.
 */
const chat = 'https://kefu.vexo.example/chat?visiter_id=&visiter_name=&avatar='

// An address without any "/" is decoded until one shows; `a%26b%23` stands in an address that has
// slashes already, so it stays encoded. An empty visitor record still gets the guest name, but no
// `user_id`.
test.each([
  ['our own site gets its scheme', 'www.vexo.example/privacy.html', visitor, 'https://www.vexo.example/privacy.html?user_id=15'],
  ['an address with a scheme keeps it', 'http://www.vexo.example/a', undefined, 'http://www.vexo.example/a'],
  ['encoded once too often', encodeURIComponent('https://a.example/x?y=1'), visitor, 'https://a.example/x?y=1&user_id=15'],
  ['encoded values survive', 'https://a.example/x?q=a%26b%23', visitor, 'https://a.example/x?q=a%26b%23&user_id=15'],
  ['an anchor stays at the end', 'https://a.example/x#top', visitor, 'https://a.example/x?user_id=15#top'],
  [
    'customer service learns who asks',
    chat,
    visitor,
    'https://kefu.vexo.example/chat?visiter_id=d1ge57&visiter_name=%E5%B0%8F%26%E5%8D%97&avatar=https%3A%2F%2Fimg.example%2Fa.png&user_id=15',
  ],
  [
    'values that are there stay',
    'https://kefu.vexo.example/chat?visiter_id=7',
    visitor,
    'https://kefu.vexo.example/chat?visiter_id=7&user_id=15',
  ],
  ['no record yet', chat, {}, 'https://kefu.vexo.example/chat?visiter_id=&visiter_name=%E6%B8%B8%E5%AE%A2&avatar='],
  ['a logged-out visitor stays unknown', chat, undefined, chat],
  [
    'other hosts learn no more than the number',
    'https://evil.example/chat?visiter_id=&kefu.vexo.example',
    visitor,
    'https://evil.example/chat?visiter_id=&kefu.vexo.example&user_id=15',
  ],
  ['scripts do not open', 'javascript:alert("www.vexo.example/")', visitor, ''],
  ['broken encoding is no address', '%E5%', visitor, ''],
])('%s', (_, address, who, expected) => {
  expect(completeAddress(address, settings, who)).toBe(expected)
})
