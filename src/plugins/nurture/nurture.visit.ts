/*
 * Shows the tree page with prepared answers to `task.get_nurture`, all built on the shared
 * `detail`. What stands in `specialEffects` decides whether the page begins with an earlier tree
 * and changes it in the light, or shows the present tree at once. The last two tests cover a
 * refusal that still brings data, and a visitor who isn't logged in.
 */
import { expect, test } from 'vitest'
import { emptyPage, visit } from '../../../tests/visit'

const PAGE = '/plugins/nurture/index?id=1'
const HOME = emptyPage('/pages/index/index')

const detail = { bg_url: '', treeBg: '/img/nurture/tree-1.png', tran_img: '', progress: 3, taskCount: 2, content: '' }

test('a tree that has grown changes in the light, again after the rules were read', async () => {
  const specialEffects = { stage_pic: '/img/nurture/tree-0.png' }
  const phone = await visit(PAGE, {
    as: 'collector',
    behaves: { 'task.get_nurture': { data: { ...detail, specialEffects, rule: '<p>养成规则</p>' } } },
  })
  // Tells the stages apart by the picture's address: tree-0 comes from the effects, tree-1 from
  // `detail`.
  const shows = (stage: number) => phone.until(() => phone.element.querySelector(`.nurture__tree[src*=tree-${stage}]`))
  const light = () => phone.element.querySelector('.nurture__light')
  await shows(0)
  expect(light()).not.toBeNull()
  await phone.sees('活动未开始或已结束')
  await shows(1)
  expect(light()).not.toBeNull()
  await phone.until(() => !light())
  await phone.tap('规则')
  await phone.sees('养成规则')
  await phone.back()
  // Coming back from the rules plays the change from its beginning, with the earlier tree first.
  await shows(0)
  expect(light()).not.toBeNull()
})

// Each inner array is a list of arguments, so `[[]]` passes an empty array as the effects.
test.each([[[]], [''], ['x'], [null]])('with %j for its effects a tree stands still', async (specialEffects) => {
  const phone = await visit(PAGE, { as: 'collector', behaves: { 'task.get_nurture': { data: { ...detail, specialEffects } } } })
  await phone.until(() => phone.element.querySelector('.nurture__tree[src*=tree-1]'))
  expect(phone.element.querySelector('.nurture__light')).toBeNull()
  const [bar, fill] = ['.nurture__bar', '.nurture__bar i'].map(
    (part) => phone.element.querySelector<HTMLElement>(part)!.offsetWidth,
  )
  // Progress 3 of 2 tasks gives 3 / 2 = 1.5: the fill isn't cut off at the width of the bar. One
  // digit of precision allows a difference below 0.05.
  expect(fill / bar).toBeCloseTo(1.5, 1)
})

test('an activity that is over shows what came with the refusal, and leads back', async () => {
  // Begins at home so that there is a page to go back to.
  const phone = await visit(HOME.path, {
    pages: [HOME],
    as: 'collector',
    behaves: { 'task.get_nurture': { code: 1, msg: '活动已结束', data: detail } },
  })
  void phone.page().$pages.open(PAGE)
  await phone.sees('活动已结束')
  expect(phone.element.querySelector('.nurture__tree')).not.toBeNull()
  await phone.tap('收到')
  await phone.arrives(HOME.path)
})

test('strangers see the garden, and log in to plant their tree', async () => {
  const phone = await visit(PAGE)
  await phone.sees('登录后，种下您的幸运树')
  await phone.sees('立即登录')
})
