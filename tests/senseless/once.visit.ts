import { expect, test } from 'vitest'
import type { EndpointName } from '@/domain/endpoints'
import { endpointNames } from '../../service/endpoints'
import { allPages, QUERY } from '../all-pages'
import { nameless } from '../names'
import { visit } from '../visit'

/** What can stay lost, or is asked for again only when somebody goes on. */
const canWait: EndpointName[] = [
  // At the next start of the app.
  ...(['index.new_config', 'new_integral.config'] as const),
  // With the next page.
  'question.monthlyAutoSend',
]
const AGAIN = /^(加载失败，点击重试|重新计算|重试)$/
/** On a busy machine the code of some parts takes long to come. */
const LOOKS = 150
/** Nobody but the owner sees anything there. */
const DESK = /\/(app_admin|goods-edit)\//

test.each(allPages)('%s', async (path) => {
  const as = DESK.test(path) ? 'owner' : 'collector'
  const phone = await visit(`${path}?${QUERY}`, { as, losesFirst: true })
  const missing = () => endpointNames.filter((name) => !canWait.includes(name) && phone.asked(name).length === 1)
  for (let look = 0; look < LOOKS && missing().length; look++) {
    await phone.settles()
    // Some pages have nothing to show for this address, and lead on.
    if (phone.route() !== path.slice(1)) return
    const buttons = [...phone.element.querySelectorAll('button')]
    buttons.find(({ innerText }) => AGAIN.test(innerText.trim()))?.click()
    await new Promise((over) => setTimeout(over, 100))
  }
  expect(missing()).toEqual([])
  expect(await nameless(), 'What has no name').toEqual([])
})
