/*
 * Checks that an IPv4 address stays whole, bare or mapped into IPv6, while an IPv6 address shrinks
 * to its first four parts.
 */
import { expect, test } from 'vitest'
import { lineOf } from './line'

test.each([
  ['203.0.113.7', '203.0.113.7'],
  ['::ffff:203.0.113.7', '203.0.113.7'],
  ['2001:db8:1:2:aaaa:bbbb:cccc:dddd', '2001:db8:1:2'],
  ['2001:0db8:0001:0002::9', '2001:db8:1:2'],
  ['2001:db8::9', '2001:db8:0:0'],
  ['fe80::1%eth0', 'fe80:0:0:0'],
  ['::1', '0:0:0:0'],
  ['', ''],
])('%s is on line %s', (address, line) => expect(lineOf(address)).toBe(line))
