/*
 * Visits the page of cash applications as the shop's owner and checks refusing, paying and
 * searching. Decisions of a colleague are played by changing the world's records behind the open
 * page. The states that appear are 1 for agreed, 2 for paid and 3 for refused.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../../tests/visit'

const PAGE = '/pages/app_admin/cash/cash'

test('an application is refused for a reason, or agreed to and paid once, also when the answer is lost', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  const [first, second, third] = phone.world.cashOuts.all().filter(({ kind }) => kind === 'blind_box')
  await phone.sees(first.person.nickname)
  await phone.tap('拒绝')
  await phone.tap('确认')
  await phone.sees('请填写拒绝理由')
  // A refusal without a reason stops on the phone, before anything is sent.
  expect(phone.asked('app_admin.cash_save')).toHaveLength(0)
  // With the other two declined, the first is the only one left to pay, so the tap on 打款 cannot
  // hit another.
  phone.world.cashOuts.agree(first)
  phone.world.cashOuts.decline(second, '重复申请')
  phone.world.cashOuts.decline(third, '重复申请')
  await phone.tap('取消')
  await phone.tap('待打款')
  await phone.misses(second.person.nickname)
  // The answer to the payment is lost, yet the record must be paid and the list empty.
  phone.behaves('app_admin.cash_apply', 'lost')
  await phone.tap('打款')
  await phone.picture('ways to pay out')
  await phone.tap('确认')
  await phone.sees('没有任何申请哦~')
  expect(first.state).toBe(2)
  const sent = { id: first.id, type: 3, model: 'blind_box', refund_price: '196.00' }
  expect(phone.asked('app_admin.cash_apply')[0]).toMatchObject(sent)
})

test('a name that is typed and left is searched for', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  const names = phone.world.cashOuts.all().flatMap(({ kind, person }) => (kind === 'blind_box' ? [person.nickname] : []))
  // A second name is needed to see a row disappear by the search.
  const other = names.find((name) => name !== names[0])!
  await phone.sees(other)
  const field = phone.element.querySelector('input')!
  field.focus()
  await phone.type('请输入昵称搜索', names[0])
  // Nothing is tapped to search; leaving the field has to start it.
  field.blur()
  await phone.misses(other)
  await phone.sees(names[0])
})

test('a no that comes after a colleague’s yes is told, and takes nothing back: the money may be on its way', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  const { cashOuts } = phone.world
  const [first, ...others] = cashOuts.all().filter(({ kind }) => kind === 'blind_box')
  for (const other of others) cashOuts.decline(other, '重复申请')
  await phone.tap('待审核')
  await phone.misses(others[0].person.nickname)
  await phone.tap('拒绝')
  await phone.type('请填写拒绝理由', '信息不符')
  // The yes falls between typing the reason and confirming, so the page still shows the
  // application as undecided.
  cashOuts.agree(first)
  await phone.tap('确认')
  await phone.sees('该申请已被处理，请刷新列表')
  expect(first.state).toBe(1)
  await phone.misses('拒绝申请')
  // Whoever sees the yes can still take it back.
  await phone.tap('待打款')
  await phone.tap('拒绝')
  await phone.tap('确认')
  // No reason is typed this time. As an empty one would be stopped, the text from the failed
  // attempt must have been kept.
  await phone.until(() => first.state === 3)
  expect(first.reason).toBe('信息不符')
})
