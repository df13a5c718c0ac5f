/*
 * Follows what the shop does with an order, a purse or a comment to what the buyer reads
 * afterwards. Small builders such as brought, answered and moved each open a shop of their own,
 * act as the owner through the merchant's endpoints, and then ask as the buyer. Five tables map
 * the labels of the forms to these checks, and the last test compares them with the fields of the
 * forms. Time moves only through pass, which also lets the shop do what has fallen due.
 */
import { expect, test } from 'vitest'
import { claimFields, returnFields } from '../../src/composables/desk/claim-fields'
import { MINUTE } from '../../src/domain/dates'
import type { EndpointName } from '../../src/domain/endpoints'
import { addressFields } from '../../src/pages/app_admin/change-add/address-fields'
import { commentFields } from '../../src/pages/app_admin/comment-detail/comment-fields'
import { cityFields, parcelFields, ways } from '../../src/pages/app_admin/send/send-fields'
import { purseFields } from '../../src/pages/app_admin/user/purse-fields'
import { buy } from '../../tests/buy'
import { expectAll } from '../../tests/choices'
import { openShop } from '../test-shop'

type Form = Record<string, any>

/** Somebody has bought something, and the shop handles it. */
function openCounter() {
  const shop = openShop()
  const { ask, other: owner, time, world } = shop
  const desk = (key: string, data: object = {}, method?: string): Promise<Form> =>
    ask(`app_admin.${key}` as EndpointName, data, { as: owner, method })
  return {
    ...shop,
    desk,
    pass(minutes: number) {
      // The clock goes first, so that the agenda finds what the passed minutes have made due.
      time.now += minutes * MINUTE
      world.agenda.catchUp()
    },
  }
}

const sent = { is_express: ways.carrier, express: '星途快递', express_no: 'XT7654321' }

/** What a buyer reads of the way of their goods. */
const brought =
  (form: Form, expected: Form, words = '', isRidden = false) =>
  async () => {
    const { ask, desk, me, pass, world } = openCounter()
    // A courier needs an address within reach. For other parcels it stays undefined and the spread
    // below adds nothing, so the purchase names no address.
    const address = isRidden ? world.addresses.of(me.id, { type: 1 }).find(world.addresses.isInRange) : undefined
    const { id } = buy(world, { from: 'mall', ...(address && { address }) })
    expect((await desk('order_send', { id, ids: [1], ...form })).msg).toBe('发货成功')
    // Half an hour passes for parcels by courier. The others are read as soon as they are sent.
    if (isRidden) pass(30)
    const [parcel] = (await ask('new_order.detail', { id })).data.detail.detailExpress
    expect(parcel).toMatchObject(expected)
    // Looked up by the id of the parcel, because goods sent without a carrier have an empty
    // number.
    const { data } = await ask('order.fd_express', { express_no: parcel.id })
    expect(data.order.express_no).toBe(parcel.express_no)
    // The steps are joined into one text. Rows without words look for an empty text, which is
    // found in any.
    expect(data.express.list.map(({ status }: Form) => status).join()).toContain(words)
  }

/** Where a buyer reads that their goods go. */
const redirected = (changes: Form, expected: Form) => async () => {
  const { ask, desk, world } = openCounter()
  const { id } = buy(world)
  // The form is read first, so that a change of the name leaves the mobile and the address as they
  // were.
  const { detail } = (await desk('order_address', { id }, 'GET')).data
  expect((await desk('order_address', { ...detail, ...changes, id })).msg).toBe('修改成功')
  expect((await ask('new_order.detail', { id })).data.detail).toMatchObject(expected)
}

/** What a buyer reads who isn't happy with something, and how much comes back. */
const answered = (kind: 'return' | 'refund', decisions: Form[], expected: Form, back: number) => async () => {
  const { ask, desk, pass, world } = openCounter()
  buy(world)
  const order = buy(world)
  pass(30)
  // Read after both purchases and before the claim, so the difference at the end is just what was
  // paid back.
  const taken = world.bank.taken()
  // The claim may come to 2000 cents at most, and the merchant agrees to 12.50, which is 1250. The
  // buyer must get the agreed sum, not the most.
  const claim = world.claims.ask(order, order.lines, { kind, reason: '与描述不符', most: 2000 })
  for (const decision of decisions) {
    expect((await desk('order_refund', { id: claim.id, ...decision })).code).toBe(0)
    // When a decision leaves the claim agreed, the buyer sends the goods back, so the next
    // decision is about goods under way.
    if (claim.state === 'agreed') world.claims.sendBack(claim, { carrier: '云鹿速运', no: 'YL123456', mobile: '' })
  }
  pass(30)
  const [application] = (await ask('order.detail', { id: order.id })).data.detail.refund_list
  expect(application).toMatchObject(expected)
  expect(taken - world.bank.taken()).toBe(back)
}
const agreed = { status: 1, refund_price: '12.50' }
const paidBack = { refund_status_cn: '已退款', reality_refund_price: '12.50' }
/**
 * Serves at both stages: as the first answer, or after the goods were sent back. Either way
 * nothing is paid.
 */
const declined = { status: 2, content: '商品完好' }
const refused = { refund_status_cn: '商家已拒绝', seller_remark: '商品完好' }

/** What stands in somebody's purse, and in the list of what moved it. */
const moved =
  (purse: 'integral' | 'balance', type: 'add' | 'sub', words: string, num = '30') =>
  async () => {
    const { ask, desk, me } = openCounter()
    // Beans are held in hundredths and points as whole numbers. After division both compare with
    // the number typed into the form.
    const read = () => (purse === 'integral' ? me.purse.points : me.purse.beans / 100)
    const before = read()
    expect((await desk('user_recharge', { user_id: me.id, purse, type, num })).code).toBe(0)
    expect(read() - before).toBe(type === 'add' ? Number(num) : -Number(num))
    // The log of points is asked for by direction, the list of beans is not, and the first entry
    // is taken as the newest. Both name a fixed month, so the shop's clock must stand in it.
    const [entry] = (
      purse === 'integral'
        ? await ask('integral_mall.log', { type: type === 'add' ? 1 : 2, page: 1, date: '2026-10' })
        : await ask('new_recharge.balanceList', { page: 1, date: '2026-10' })
    ).data.list
    // Searches the whole entry, since the two lists needn't keep the words in the same field.
    expect(JSON.stringify(entry)).toContain(words)
  }

const commented =
  (changes: Form, ...expected: Form[]) =>
  async () => {
    const { ask, desk } = openCounter()
    const [{ id, goods, content }] = (await desk('comments', { page: 1 })).data.list
    const { detail } = (await desk('comment_edit', { id }, 'GET')).data
    await desk('comment_edit', { form: JSON.stringify({ ...detail, ...changes }) })
    const { list } = (await ask('order.appraise', { goods_id: goods.id, page: 1, limit: 100 }, { method: 'GET' })).data
    // Arrays must agree in length, too. With no expected entries the comment has to be gone from
    // the buyer's list, which is how hiding it is checked.
    expect(list.filter((one: Form) => one.content === content && one.id === id)).toMatchObject(expected)
  }

/** What a buyer meets of each choice. */
const sending: Record<string, () => Promise<void>> = {
  '选择发货方式: 快递配送': brought(sent, { send_type: 1, express_no: 'XT7654321' }, '星途快递'),
  '选择发货方式: 无需物流': brought(
    { is_express: ways.words, express_content: '店员送到楼下' },
    { express_no: '' },
    '店员送到楼下',
  ),
  快递公司: brought(sent, { express: '星途快递' }),
  // It is for the carrier alone.
  async 收件人邮编() {
    const { desk, world } = openCounter()
    // One parcel is tried twice. The four digits are refused without sending it, or the six digits
    // couldn't succeed afterwards.
    const parcel = { id: buy(world, { from: 'mall' }).id, ids: [1], ...sent }
    expect((await desk('order_send', { ...parcel, code: '2000' })).msg).toBe('请输入正确的邮编')
    expect((await desk('order_send', { ...parcel, code: '200030' })).msg).toBe('发货成功')
  },
  商家留言: brought({ ...sent, words: '易碎' }, { merchant_remark: '易碎' }, '商家留言：易碎'),
  物流内容: brought({ is_express: ways.words, express_content: '已放前台' }, { express_content: '已放前台' }, '已放前台'),
  '选择配送方式: 商家自己配送': brought({ is_express: ways.ownCourier, delivery: '陈师傅' }, { express: '商家配送' }, '', true),
  '选择配送方式: 第三方配送': brought({ is_express: ways.service }, { express: '同城骑士' }, '等待骑手接单', true),
  配送员: brought({ is_express: ways.ownCourier, delivery: '陈师傅' }, { send_type: 1 }, '陈师傅', true),
  选择配送: brought({ is_express: ways.service }, { express: '同城骑士' }, '', true),
}

const addresses: Record<string, () => Promise<void>> = {
  收货人: redirected({ name: '李乐' }, { name: '李乐' }),
  联系电话: redirected({ mobile: '13900000009' }, { mobile: '13900000009' }),
  详细地址: redirected({ detail: '新家1号' }, { address: expect.stringContaining('新家1号') }),
}

/**
 * In a return the money waits for the goods: agreeing and then confirming pays 1250, agreeing and
 * then declining pays nothing. A refund is paid on the agreement alone.
 */
const claims: Record<string, () => Promise<void>> = {
  同意: answered('refund', [agreed], paidBack, 1250),
  拒绝: answered('refund', [declined], refused, 0),
  退款金额: answered('refund', [agreed], paidBack, 1250),
  '给买家的留言，拒绝时必填': answered('refund', [{ ...agreed, content: '抱歉' }], { seller_remark: '抱歉' }, 1250),
  已收到: answered('return', [agreed, { status: 3 }], paidBack, 1250),
  未收到: answered('return', [agreed, declined], refused, 0),
}

/**
 * The last row takes away half of one, which only beans can do: 0.5 is 50 hundredths.
 */
const purses: Record<string, () => Promise<void>> = {
  '账户: 积分': moved('integral', 'add', '后台充值'),
  '账户: 岚豆': moved('balance', 'add', '后台充值'),
  '操作: 充值': moved('balance', 'add', '后台充值'),
  '操作: 扣除': moved('integral', 'sub', '后台扣除'),
  数量: moved('balance', 'sub', '后台扣除', '0.5'),
}

const comments: Record<string, () => Promise<void>> = {
  商家回复: commented({ reply_content: '谢谢喜欢' }, { reply_content: '谢谢喜欢' }),
  买家可见: commented({ is_show: '0' }),
}

// The tables are merged into one object, so a label may stand in only one of them. A second would
// silently replace the first.
test.each(Object.entries({ ...sending, ...addresses, ...claims, ...purses, ...comments }))('%s', (_, meet) => meet())

test('every choice of the forms is here', () => {
  // Empty lists give no options for carriers and couriers, whose names belong to the shop and not
  // to the form.
  const senders = { express: [], delivery: [], service: [] }
  expectAll(sending, [...parcelFields(senders), ...cityFields(senders)])
  expectAll(addresses, addressFields)
  expectAll(claims, [...claimFields(true), ...returnFields])
  expectAll(purses, purseFields)
  expectAll(comments, commentFields)
})
