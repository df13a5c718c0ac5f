/*
 * Tests what a page may still do when an answer or a timer comes after the person has moved on. A
 * small page with three buttons stands in for real ones: the tests hold an answer back, open or
 * leave pages meanwhile, then release it and look at the stack, the layers and the questions
 * asked. Later tests use small components of their own for a list whose owner changes and for a
 * question that follows a late answer, and one opens a real list page.
 */
import { expect, test } from 'vitest'
import { defineComponent, h } from 'vue'
import { useAction } from '@/composables/asking/action'
import { useLookUp } from '@/composables/asking/look-up'
import { usePagedList, type PagedList } from '@/composables/asking/paged-list'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { NO_ANSWER, request } from '@/core/asking/request'
import { user } from '@/core/logins/user'
import { phone as device } from '@/kit'
import { layers } from '@/kit/feedback'
import { emptyPage, place } from '../../tests/visit'

/**
 * Both asking buttons send this; the tests hold and count it under the name "goods.attr".
 */
const question = { url: api.goods.attr, data: { id: 5001 } }

/** Three ways in which a tap leads on, later. */
const taps = defineComponent({
  name: 'late-taps',
  setup: () => ({ action: useAction(), life: useLife(), lookUp: useLookUp() }),
  render() {
    const open = () => void device.pages.open('/next')
    const act = async () => (await this.action.send(question)) && open()
    const lookUp = async () => (await this.lookUp(request(question))) && open()
    const lead = () => this.life.lead(50, open)
    // Buttons stand in the order of these keys, and tests below pick one by its index, so a new
    // way belongs at the end.
    return Object.entries({ act, lookUp, lead }).map(([name, onClick]) => h('button', { onClick }, name))
  },
})

test.each([
  ['act', 'next'],
  ['lead', 'next'],
  ['lookUp', 'stage'],
])('nothing that "%s" leads to comes up over another page; back on its own, %s is there', async (tap, shown) => {
  const phone = await place(taps, {}, { pages: [emptyPage('/next'), emptyPage('/elsewhere')] })
  // Keeps the answer back until `release()`, so that it arrives while "/elsewhere" covers the
  // page. "lead" asks nothing; its timer alone runs out there.
  const release = phone.holds('goods.attr')
  await phone.tap(tap)
  await device.pages.open('/elsewhere')
  release()
  await phone.settles()
  // Twice the 50 ms of `lead`: a timer that took no notice of the covering page would have opened
  // "/next" by now.
  await new Promise((done) => setTimeout(done, 100))
  expect(phone.stack()).toEqual(['stage', 'elsewhere'])
  expect(phone.element.querySelector('.layer--loading')).toBeNull()

  // In front again, `act` and `lead` go on to "/next", while a look-up has been given up and the
  // stage stays.
  await phone.back()
  await phone.settles()
  await phone.arrives(shown)
})

test('a page that is done takes no taps until it leads on', async () => {
  const phone = await place(taps, {}, { pages: [emptyPage('/next')] })
  const [, act] = phone.element.querySelectorAll('button')
  // Finds what lies on top at the middle of the button, as a finger would, so a layer over the
  // page gets the click instead.
  const hit = () => {
    const { x, y, width, height } = act.getBoundingClientRect()
    return document.elementFromPoint(x + width / 2, y + height / 2) as HTMLElement | null
  }
  await phone.until(() => hit() === act)
  await phone.tap('lead')
  // Falls into the 50 ms before `lead` opens its page; the empty list of questions below shows
  // that the button never got it.
  hit()?.click()
  await phone.arrives('next')
  expect(phone.asked('goods.attr')).toEqual([])
  await phone.back()
  await phone.tap('act')
  await phone.until(() => phone.asked('goods.attr').length)
})

test('a wait for what a tap opens is seen at once, and only the last question counts', async () => {
  const phone = await place(taps, {}, { pages: [emptyPage('/next')] })
  const release = phone.holds('goods.attr')
  await phone.tap('lookUp')
  expect(phone.element.querySelector('.layer--masked [role=status]')).not.toBeNull()
  // `click()` goes straight to the element, past the mask, so a second tap comes while the first
  // answer is still held. "/next" must still open only once.
  phone.element.querySelectorAll('button')[1].click()
  release()
  await phone.settles()
  expect(phone.stack()).toEqual(['stage', 'next'])
})

test("a list forgets the last person's rows, also while the next one's get lost", async () => {
  // `load` can be replaced, so the same list first gets rows and later only failures; `list` is
  // caught in `setup` to be refreshed from outside.
  let load = async () => ({ rows: ['a coupon of theirs'], last: true })
  let list: PagedList<string, void> | undefined
  const rows = defineComponent({
    name: 'late-rows',
    setup: () => ({ list: (list = usePagedList(() => load())) }),
    created: () => void list?.reload(),
    render: () => h('p', list?.rows.join()),
  })
  const phone = await place(rows, {}, { as: 'collector' })
  await phone.sees('a coupon of theirs')
  // No new rows can push out the old ones now, so they go only if the change of person clears
  // them.
  load = () => Promise.reject(NO_ANSWER)
  user.loginByToken(phone.world.accounts.all[1].token)
  void list?.refresh()
  await phone.misses('a coupon of theirs')
})

test('what a late answer makes a covered page ask for comes once the person is back there, though it got lost', async () => {
  const found: unknown[] = []
  const follower = defineComponent({
    name: 'late-follower',
    setup: () => ({ life: useLife() }),
    async created() {
      await this.life.keep(request(question))
      found.push((await this.life.need({ url: api.goods.new_recommend })).code)
    },
    render: () => h('p'),
  })
  const phone = await place(follower, {}, { pages: [emptyPage('/elsewhere')], behaves: { 'goods.new_recommend': 'lost' } })
  const release = phone.holds('goods.attr')
  await device.pages.open('/elsewhere')
  release()
  // The follow-up is asked for and lost while the page is still covered. Only then do the servers
  // recover, so the 0 in `found` comes from a later try.
  await phone.until(() => phone.asked('goods.new_recommend').length)
  phone.recovers('goods.new_recommend')
  await phone.back()
  await phone.until(() => found.length)
  expect(found).toEqual([0])
})

test.each([
  ['told where the list is', false, '暂停查询'],
  ['nothing for the page that somebody has gone back to', true, undefined],
])('why a list is refused is %s', async (_, leaves, told) => {
  const phone = await place(taps, {})
  const release = phone.holds('integral_mall.log')
  phone.refuses('integral_mall.log', '暂停查询')
  await device.pages.open('/pages/user-center/integral-detail/integral-detail')
  await phone.until(() => phone.asked('integral_mall.log').length)
  // Going back before the release makes the refusal arrive for a page that has been left; no toast
  // may show then.
  if (leaves) await phone.back()
  release()
  await phone.settles()
  await phone.until(() => layers.toast?.title === told)
})
