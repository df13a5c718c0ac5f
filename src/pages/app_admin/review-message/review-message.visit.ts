/*
 * Decides applications as the owner: a merchant is accepted with a rate, another application is
 * settled elsewhere meanwhile, and an agent's region is altered before it is accepted. Each
 * outcome is read from the application in the world as well as from the screen. The region's test
 * relies on the lower lines being emptied when a higher one changes.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../../tests/visit'

const PAGE = '/pages/app_admin/review-message/review-message'

test('a merchant is let in with a rate that the shop keeps, once, and is told', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  const { applications, messages } = phone.world
  // Takes the first and the fifth application; the commas skip the three between.
  const [wish, , , , other] = applications.all()
  await phone.tap('去审核')
  await phone.sees('知夏的玩具橱窗')
  await phone.tap('通过')
  await phone.tap('确认')
  await phone.sees('请填写正确的手续费')
  for (const typed of ['1000', '1500']) {
    await phone.type('手续费', typed)
    // 1000 is the most that the field holds: it stays as typed, while 1500 is brought back to it.
    await phone.until(() => phone.element.querySelector<HTMLInputElement>('[aria-label=手续费]')?.value === '1000')
  }
  await phone.type('手续费', '60')
  await phone.tap('确认')
  await phone.arrives(PAGE)
  await phone.misses('陈知夏')
  expect(wish).toMatchObject({ state: 1, rate: 60 })
  // The applicant is told through a message of their own.
  expect(messages.of(wish.person, 2)[0].text).toBe('您的商家入驻申请已通过')

  await phone.tap('全部申请')
  await phone.tapOn('.van-picker-column__item', 1)
  await phone.tap('确定')
  await phone.misses('区域代理')
  await phone.tap('去审核')
  await phone.sees('周楷')
  await phone.misses('店铺名称')
  await phone.tap('拒绝')
  // The application is decided behind the open form, so the confirmation that follows comes too
  // late and has to say so.
  applications.decide(other, 2, {})
  await phone.tap('确认')
  await phone.sees('该申请已被处理')
})

test('an agent may get another region than they wished for', async () => {
  const phone = await visit('/pages/app_admin/region-detail/region-detail?id=800002', { as: 'owner' })
  const wish = phone.world.applications.find(800_002)
  await phone.sees('代理区域 黄浦区/徐汇区')
  await phone.tap('修改申请信息')
  await phone.tap('区/县代理')
  await phone.tapOn('.van-picker-column__item', 1)
  await phone.tap('确定')
  await phone.tap('确认修改')
  await phone.until(() => phone.asked('app_admin.review_detail').length === 2)
  await phone.tap('上海市')
  await phone.tapOn('.van-picker-column__item', 10)
  await phone.tap('确定')
  // The prompt is back because a new province has emptied the cities.
  await phone.tap('请选择市')
  await phone.tap('宁波市')
  await phone.tap('杭州市')
  await phone.tap('确定')
  // 宁波市 was tapped first, yet the names stand in the order of the options and not of the taps.
  await phone.sees('归属市 杭州市/宁波市')
  await phone.tap('确认修改')
  await phone.sees('修改成功')
  await phone.tap('通过')
  await phone.tap('确认')
  await phone.until(() => wish.state === 1)
  // A city agent has no districts, so those from the application, 黄浦区 and 徐汇区, are gone.
  expect(wish).toMatchObject({
    region: { level: 2, province: { name: '浙江省' }, city: [{ name: '杭州市' }, { name: '宁波市' }], district: [] },
  })
})
