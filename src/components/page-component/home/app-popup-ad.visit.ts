/*
 * Visits the adverts that pop up over a page: the next follows when one is closed, and a tap leads
 * to its link. How often they were shown is kept in storage, which the test hands to a second
 * placement to stand for a later opening.
 */
import { expect, test } from 'vitest'
import { phone as device } from '@/kit'
import { place } from '../../../../tests/visit'
import AppPopupAd from './app-popup-ad.vue'

const list = [
  { picUrl: '/img/banner/a.png', link: { url: '/pages/web/web?url=a' } },
  { picUrl: '/img/banner/b.png', link: { url: '/pages/web/web?url=b' } },
]
const advert = ({ element }: { element: HTMLElement }) => element.querySelector<HTMLImageElement>('.app-popup-ad img')

test('adverts come one after the other, as often a day as the mall wants, and lead somewhere', async () => {
  const phone = await place(AppPopupAd, { times: 1 })
  Object.assign(phone.props, { opened: 1, list })
  await phone.until(() => advert(phone)?.src.endsWith('a.png'))
  await phone.tap('关闭')
  await phone.until(() => advert(phone)?.src.endsWith('b.png'))
  await phone.tap('查看活动')
  await phone.arrives('/pages/web/web')

  const shown = device.storage.get('popup_ad_shown')
  const again = await place(AppPopupAd, { opened: 1, times: 1, list }, { storage: { popup_ad_shown: shown } })
  // Nothing tells that an advert stays away, so the test gives it 300 ms to appear. A missing
  // picture counts as hidden.
  await new Promise((done) => setTimeout(done, 300))
  expect(advert(again)?.checkVisibility() ?? false).toBe(false)
})
