/*
 * Checks how endpoint addresses are built from a set of roots, and which addresses count as lying
 * under them. Roots and page address are passed in as arguments, so the expected results don't
 * hang on the site's own configuration.
 */
import { expect, test } from 'vitest'
import { buildApi, isUnderRoots } from './api'

const local = { acid: -1, apiroot: '/web/index.php?_mall_id=1', apirootNew: '/api/' }
const deployed = { acid: -1, apiroot: 'https://api.example.com/web/index.php?_mall_id=1', apirootNew: 'https://new.example.com/' }
/**
 * A positive acid takes the legacy root from siteroot, cut before app/index.php, and leaves
 * apiroot unused.
 */
const addon = { ...deployed, acid: 7, siteroot: 'https://site.example.com/app/index.php?i=7' }

test.each([
  ['the local service', local, '/web/index.php?_mall_id=1&r=user/user_info', '/api/newHome/userNew'],
  [
    'real servers',
    deployed,
    'https://api.example.com/web/index.php?_mall_id=1&r=user/user_info',
    'https://new.example.com/newHome/userNew',
  ],
  [
    'an addon site',
    addon,
    'https://site.example.com/addons/korvat/web/index.php?_acid=7&r=user/user_info',
    'https://new.example.com/newHome/userNew',
  ],
])('endpoints of %s lie under its two roots', (_, roots, legacy, recent) => {
  const api = buildApi(roots)
  expect(api.user.user_info).toBe(legacy)
  expect(api.newHome.userNew).toBe(recent)
})

const HERE = 'https://app.example.com/'

// Origins must be equal. The legacy path has no final slash, so it must match whole, while its
// query is ignored. The blob address shares the new root's origin, but its pathname begins with
// "https:" instead of "/".
test.each([
  [true, 'https://api.example.com/web/index.php?_mall_id=1&r=user/user_info'],
  [true, 'https://new.example.com/newHome/userNew'],
  [false, 'https://api.example.com.evil.com/web/index.php?_mall_id=1&r=user/user_info'],
  [false, 'https://api.example.com@evil.com/web/index.php'],
  [false, 'http://new.example.com/newHome/userNew'],
  [false, 'https://new.example.com:8443/newHome/userNew'],
  [false, 'https://api.example.com/upload/picture.php'],
  [false, 'https://api.example.com/web/index.php/../../other'],
  [false, '//evil.com/web/index.php'],
  [false, 'blob:https://new.example.com/1'],
  [false, '/web/index.php?r=user/user_info'],
])('%s: the access token goes to %s', (ours, url) => {
  expect(isUnderRoots(deployed, url, HERE)).toBe(ours)
})

test('beside the local service only its API learns the token', () => {
  // Dots are resolved before paths are compared: /api/../img/x.png becomes /img/x.png. /apis/x
  // fails on the final slash of /api/.
  const told = ['/api/newHome/userNew', '/web/index.php?r=x', '/img/x.png', '/api/../img/x.png', '/phone/sim', '/apis/x']
  expect(told.map((url) => isUnderRoots(local, url, HERE))).toEqual([true, true, false, false, false, false])
})
