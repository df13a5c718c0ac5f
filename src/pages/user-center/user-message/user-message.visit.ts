/*
 * Checks the message pages against a prepared world: what is listed, what a tap opens, what counts
 * as read and who may see it. One test puts in its own answers instead of the world's, and the
 * last one calls messageTarget directly with a table of cases.
 */
import { expect, test } from 'vitest'
import { messageTarget, type UserMessage } from '@/domain/people/message'
import { phone } from '@/kit'
import { visit } from '../../../../tests/visit'

const MESSAGES = '/pages/user-center/user-message/user-message'
const MINUTE = 60_000

test('a parcel and a coupon that ends are told, and lead to what they are about', async () => {
  const app = await visit(MESSAGES, {
    as: 'collector',
    world({ accounts, addresses, goods, sales, coupons, agenda, now }) {
      const [person] = accounts.all
      const toy = goods.mall.goods[23]
      const pieces = [{ goods: toy, style: toy.styles[0], count: 1 }]
      const address = addresses.defaultOf(person.id)
      // The order is put on the agenda five minutes back and catchUp below runs what is due, so
      // the parcel has been sent when the page opens.
      agenda.at(now() - 5 * MINUTE, () => void sales.order(person, { seller: 'mall', pieces, address, purses: ['cash'] }))
      // Given six and a half days ago, so that the coupon is about to end when the page is
      // visited.
      coupons.give(person.id, 1, now() - 6.5 * 24 * 60 * MINUTE)
      agenda.catchUp()
    },
  })
  await app.tap('系统通知')
  await app.sees(/已由.*寄出/)
  const unread = () => app.element.querySelectorAll('article .user-message__new').length
  // Taken before the tap, since opening one message must lower the count by exactly one.
  const before = unread()
  await app.tap(/张优惠券即将过期/)
  await app.arrives('/pages/user-center/coupon-over/coupon-over')
  await app.sees('20 满99可用 抽赏满减券')
  await app.back()
  // What was opened counts as read, the rest waits.
  await app.until(() => unread() === before - 1)
  await app.tap('全部已读')
  await app.tap('确定')
  await app.until(() => !app.element.querySelector('.user-message__new'))
  await app.tap('官方通知')
  await app.sees('查看详情')
  await phone.pages.relaunch('/pages/user-center/user-center')
  await app.sees('通知中心')
  expect(app.element.querySelector('.user-center__icon--news')).toBeNull()
})

test('the page opens where something waits to be read', async () => {
  const app = await visit(MESSAGES, {
    as: 'newcomer',
    world: ({ accounts, messages }) =>
      messages.send(accounts.all[1], { board: 2, lead: 5, text: '给您的回复', link: '/pages/home/index' }),
  })
  await app.sees('给您的回复')
})

test('the bar is red, and the page without messages stays blank', async () => {
  const app = await visit(MESSAGES, { as: 'collector' })
  await app.tap('官方通知')
  await app.sees('查看详情')
  const bar = app.element.querySelector('.title-bar') as HTMLElement
  expect([bar.style.background, bar.style.color]).toEqual(['rgb(255, 0, 0)', 'white'])
  await phone.pages.open('/pages/user-center/message-detail/message-detail')
  // Longer than a page may be blank by mistake.
  await new Promise((done) => setTimeout(done, 900))
  expect(app.text()).not.toContain('加载失败')
})

test('nobody finds the messages of somebody else', async () => {
  const app = await visit(MESSAGES, {
    as: 'newcomer',
    world: ({ accounts, messages }) =>
      messages.send(accounts.all[0], { board: 1, lead: 5, text: '只给你看', link: '/pages/home/index' }),
  })
  await app.tap('活动通知')
  await app.sees('暂无数据')
  // The empty list only shows what the page displays, so the id is taken from the world and the
  // request to mark the message read is sent directly.
  const [{ id }] = app.world.messages.of(app.world.accounts.all[0], 1)
  const answer = await app.page().$request({ url: app.page().$api.new_integral.message_read, method: 'POST', data: { id } })
  expect(answer.code).toBe(1)
})

test('a series of the partner opens no page, and a refusal opens nothing', async () => {
  const message = { id: 1, status: 0, create_time: '', content: '新系列', type: 3, business_id: 3, play_id: 10 }
  // With unReadNum null the list has to load all the same, and no tab is marked as unread.
  const answer = (fields: object) => ({ data: { list: { data: [{ ...message, ...fields }], last_page: 1 }, unReadNum: null } })
  const app = await visit(MESSAGES, { as: 'collector', behaves: { 'new_integral.message_index': answer({ is_open_jump: 1 }) } })
  await app.tap('新系列')
  await app.sees('谷子专区')
  await app.tap('关闭')
  // The new answer shows once the tab is tapped below and the list is loaded again.
  app.behaves('new_integral.message_index', answer({ status: 1 }))
  app.refuses('new_integral.message_read', '消息已删除')
  await app.tap('活动通知')
  await app.tap('新系列')
  await app.sees('消息已删除')
  // One page in the stack means that the refused message opened nothing on top of this one.
  expect(app.stack()).toHaveLength(1)
  app.recovers('new_integral.message_read')
  app.behaves('new_integral.message_index', answer({ status: 0 }))
  await app.tap('活动通知')
  await app.tap('新系列')
  await app.arrives('/plugins/blind_box/lottery/lottery-wuxian')
})

// The type may come as a number or as text. In these cases a link_url without open_type leads
// nowhere, and for type 7 the id in the target is the message's own 9, not the business_id 3. No
// target is an empty string.
test.each([
  [{ type: 1, link_url: '/a' }, ''],
  [{ type: '1', link_url: '/a', open_type: 'navigate' }, '/a'],
  [{ type: 7, business_id: 3 }, '/pages/user-center/coupon-over/coupon-over?type=7&id=9'],
  [{ type: 15 }, '/pages/order/index/index?status=2&isActive=1'],
  [{ type: 99 }, ''],
])('%o leads to "%s"', (fields, target) => {
  expect(messageTarget({ id: 9, ...fields } as UserMessage)).toBe(target)
})
