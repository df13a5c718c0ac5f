/*
 * Runs the tutorial for new users from its first step to its end, and checks which steps are told
 * for which props and where the highlighted spot stands. The tutorial is left through its own
 * buttons and reports its end by an event, which the tests use as the sign to stop.
 */
import { expect, test } from 'vitest'
import { defineComponent, h } from 'vue'
import { place } from '../../../../tests/visit'
import NewUserTips from './new-user-tips.vue'

/**
 * One word for each step; the first of them found in the page's text names the step being shown.
 */
const ORDER = /欢迎来抽赏|规则|换一箱|记录|开抽|图片/

test.for([
  [{ manyStepsVisible: 6 }, ['欢迎来抽赏', '规则', '换一箱', '记录', '开抽', '图片']],
  [{ manyStepsVisible: 6, infinite: true }, ['欢迎来抽赏', '规则', '记录', '开抽', '图片']],
  [{ manyStepsVisible: 1 }, ['图片']],
] as const)('with %o the tutorial tells %o and ends', async ([props, told]) => {
  const phone = await place(NewUserTips, { tipsVisible: true, ...props })
  const seen = []
  // The step is noted before the tap that leads on. The first event ends the loop, so the last
  // step is noted too, and its button may have another label.
  while (!phone.events.length) {
    seen.push(phone.text().match(ORDER)?.[0])
    await phone.tap(/下一步|开始抽赏/)
  }
  expect(seen).toEqual(told)
  phone.props.tipsVisible = false
  await phone.misses('跳过教程')
})

test('a step stands at the control that the page has marked, and the tutorial can be skipped at once', async () => {
  const page = defineComponent({
    name: 'draw-page',
    props: { tipsVisible: Boolean },
    emits: ['exit'],
    render() {
      // With 1500 px above and below, the marked button starts outside the screen and has to be
      // scrolled to.
      return [
        h('div', { style: 'height: 1500px' }),
        h('button', { 'data-tip': 'rules' }, '本箱规则'),
        h('div', { style: 'height: 1500px' }),
        h(NewUserTips, { tipsVisible: this.tipsVisible, manyStepsVisible: 5, onExit: () => this.$emit('exit') }),
      ]
    },
  })
  const phone = await place(page, { tipsVisible: true })
  // Both rectangles are measured against the viewport, so they can be compared without knowing how
  // far the page has scrolled.
  const spot = await phone.until(() => phone.element.querySelector('.new-user-tips__spot')?.getBoundingClientRect())
  const control = phone.element.querySelector('[data-tip]')?.getBoundingClientRect()
  expect([spot.top, spot.height]).toEqual([control?.top, control?.height])
  await phone.picture('tips')
  await phone.tap('跳过教程')
  expect(phone.events).toEqual([['exit']])
})
