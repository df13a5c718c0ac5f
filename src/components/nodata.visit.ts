/*
 * Checks the page for a missing network: offline it leads to the settings, online it offers
 * another try and reports that as `retry`.
 */
import { expect, test } from 'vitest'
import { phone as device } from '@/kit'
import { place } from '../../tests/visit'
import Nodata from './nodata.vue'

test('without a network the way leads to the settings, with one the page is tried again', async () => {
  const phone = await place(Nodata)
  // Both are needed: the event says that something changed, the function says what the network is
  // now.
  const network = (type: string) => {
    device.device.networkType = () => type
    window.dispatchEvent(new Event(type === 'none' ? 'offline' : 'online'))
  }
  network('none')
  await phone.sees('暂无网络')
  await phone.tap('设置')
  await phone.tap('返回')
  network('wifi')
  await phone.misses('暂无网络')
  await phone.tap('重试')
  expect(phone.events).toEqual([['retry']])
})
