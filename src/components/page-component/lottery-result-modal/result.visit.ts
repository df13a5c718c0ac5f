/*
 * Visits the window that shows the outcome of a draw or an advancement. Prize cards turn over one
 * after the other until `seen` is true; a tap or back press before that shows them all, and after
 * it closes the window with `closeResultVisible`. "Once more" sends the same event together with
 * the count of the draw. An advancement instead leads on to the bag or the orders, depending on
 * the type of its goods.
 */
import { describe, expect, test, vi } from 'vitest'
import { tierGlow } from '@/domain/draws/tier'
import { taps } from '@/kit/taps'
import { place } from '../../../../tests/visit'
import LotteryResultModal from './index.vue'

/**
 * Name, picture and glow follow from `kinds`; `more` overrides whatever a test needs different.
 */
const prize = (kinds: string, more = {}) => ({
  kinds,
  kinds_name: '',
  num: 1,
  name: `${kinds}的手办`,
  cover_pic: `/img/figure/${kinds}.png`,
  can_delivery: '',
  sell_begin_time: '2026-12-31',
  boxShadow: tierGlow(kinds),
  ...more,
})

const show = (props: Record<string, unknown>) => place(LotteryResultModal, { lottreyResultVisible: true, ...props })

describe('the prizes of a draw', () => {
  test('turn over with tier, count and delivery, and close on a tap beside the pictures', async () => {
    const phone = await show({
      resultList: [prize('A', { num: 2 }), prize('Last', { can_delivery: '1', is_time: 1 })],
      onceMore: 0,
    })
    await phone.sees('2026-12-31 出荷 A赏X2 A的手办')
    await phone.sees(/已出荷 Last赏X1 Last的手办 倍投/)
    expect(phone.text()).not.toContain('再来一次')

    await phone.tap('查看大图 A的手办')
    // The large picture is looked for in the whole document, as it need not lie within the element
    // of the phone.
    await phone.until(() => document.querySelector('.van-image-preview img[src="/img/figure/A.png"]'))
    expect(phone.events).toEqual([])
    // Back has to close the picture alone. The empty events show that the result below it didn't
    // take the press for its own.
    await phone.back()
    await phone.until(() => !document.querySelector('.van-image-preview')?.checkVisibility())
    expect(phone.events).toEqual([])

    // A tap before the cards are seen would turn them over and not close, so the test waits for
    // this.
    await phone.until(() => phone.placed().$refs.prizes.seen)
    await phone.tapOn('.lottery-result-modal p')
    expect(phone.events).toEqual([['closeResultVisible']])
  })

  test('show themselves at an impatient tap, also a double one, or a back press, and close at the next', async () => {
    // They don't turn by themselves meanwhile.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    const phone = await show({ resultList: Array.from({ length: 12 }, (_, index) => prize('SP', { name: `第${index + 1}件` })) })
    await phone.tapOn('.lottery-result-modal h2')
    // The second half of a double tap comes when the cards are already shown, and still must not
    // close the window.
    await phone.tapsAgain()
    await phone.sees('第12件')
    expect(phone.events).toEqual([])
    await phone.tapOn('.lottery-result-modal h2')
    expect(phone.events).toEqual([['closeResultVisible']])

    const other = await show({ resultList: [prize('D'), prize('SP')] })
    await other.back()
    expect([other.events, other.placed().$refs.prizes.seen]).toEqual([[], true])
    await other.back()
    expect(other.events).toEqual([['closeResultVisible']])
  })

  test('turn in their order, and the best one in view, also where nothing may move', async () => {
    // The real function is kept before it is replaced, so questions other than the one about
    // reduced motion get their true answer.
    const media = window.matchMedia.bind(window)
    const calm = { matches: true } as MediaQueryList
    vi.spyOn(window, 'matchMedia').mockImplementation((query) => (query.includes('reduced-motion') ? calm : media(query)))
    const phone = await show({ resultList: [...Array.from({ length: 11 }, () => prize('D')), prize('Last')] })
    const last = () => phone.element.querySelector('.prize-card:last-child')!
    await phone.until(() => last().matches('.prize-card--down'))
    await phone.until(() => phone.placed().$refs.prizes.seen)
    // The twelfth card is the best one and starts below the others, so the list must have scrolled
    // for its lower edge to lie within.
    const [card, list] = [last(), last().parentElement!].map((element) => element.getBoundingClientRect())
    expect(card.bottom).toBeLessThanOrEqual(list.bottom)
  })

  test('are all there, however many', async () => {
    // With forty cards the last has to turn up within the patience of `sees`, however many come
    // before it.
    const phone = await show({ resultList: Array.from({ length: 40 }, (_, index) => prize('E', { name: `第${index + 1}件` })) })
    await phone.sees('第9件')
    await phone.sees('第40件')
  })

  test('an empty draw can be closed', async () => {
    const phone = await show({ resultList: [], onceMore: '1' })
    await phone.tap('收下')
    expect(phone.events).toEqual([['closeResultVisible']])
  })
})

test('"once more" asks for the same count, at most once a second', async () => {
  const phone = await show({ resultList: [prize('E')], payCount: 5, onceMore: '1' })
  const clock = vi.spyOn(Date, 'now')
  const tapAt = async (time: number) => {
    clock.mockReturnValue(time)
    await phone.tapOn('footer button', 1)
    return phone.events.length
  }
  // The tap at 10,500 comes half a second after the first and is dropped. The one at 11,300
  // counts, being 1,300 ms after the first, though just 800 ms after the dropped one: a dropped
  // tap doesn't prolong the pause.
  expect([await tapAt(10_000), await tapAt(10_500), await tapAt(11_300)]).toEqual([1, 1, 2])
  expect(phone.events[0]).toEqual(['closeResultVisible', 5])
  clock.mockRestore()
})

test('a result that was put away draws nothing more, however slowly it goes', async () => {
  const phone = await show({ resultList: [prize('E')], payCount: 5, onceMore: '1' })
  const again = await phone.until(() => phone.element.querySelectorAll<HTMLElement>('footer button')[1])
  // Tells which element a finger would meet at the middle of the button, whatever is drawn there.
  const under = () => {
    const { left, top, width, height } = again.getBoundingClientRect()
    return again.ownerDocument.elementFromPoint(left + width / 2, top + height / 2)
  }
  await phone.until(() => under() === again)
  // The slow transition keeps the closing window on the page long enough to try its button.
  phone.element.querySelector<HTMLElement>('.lottery-result-modal')!.style.transitionDuration = '9s'
  phone.props.lottreyResultVisible = false
  await phone.until(() => !taps.resting && under() !== again)
  // The button is still in the document, so it was out of reach because taps no longer meet it,
  // not because it had been removed.
  expect(again.isConnected).toBe(true)
})

// The goods type comes as a number or as text. Types 1 and 8 lead to the bag, 8 with a `type` in
// the query; 2 and 6 lead to the orders, each with its own tab.
test.each([
  [1, 'plugins/blind_box/bag/bag', {}],
  ['8', 'plugins/blind_box/bag/bag', { type: 'rice' }],
  [2, 'pages/order/index/index', { isActive: '2', status: '0' }],
  [6, 'pages/order/index/index', { isActive: '7' }],
])('an advancement into goods of type %s leads to %s', async (goodsType, route, query) => {
  const phone = await show({ advanced_type: 'x', advandedName: '大号公仔', advancedNum: 2, material: 3, goodsType })
  await phone.sees('大号公仔 x 2 消耗的材料 x 3')
  const pages = phone.page().$pages
  const go = vi.fn(async () => true)
  // The bag has to be reached by `relaunch` and the orders by `redirect`. Just the expected one is
  // replaced, so the other way would leave `go` without a call and the address undefined.
  const opened = vi.spyOn(pages, route.includes('bag') ? 'relaunch' : 'redirect').mockImplementation(go)
  await phone.tapOn('footer button', 1)
  const [address] = (go.mock.calls[0] ?? []) as unknown as string[]
  expect(address.split('?')[0]).toBe(`/${route}`)
  // The whole query is compared, so a parameter too many fails as well as a missing one.
  expect(Object.fromEntries(new URLSearchParams(address.split('?')[1]))).toEqual(query)
  expect(phone.events).toEqual([])
  opened.mockRestore()
})
