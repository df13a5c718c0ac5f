/*
 * Answers the partner's shop page: a POST places an order or takes up an unpaid one, and any other
 * method shows recent orders and goods. The account is looked up from `user_code` on each request,
 * and every form carries that code on in a hidden field, so the page needs no session of its own.
 * Both kinds of POST end in a script that posts the order number to the parent window.
 */
import { inYuan } from '../../src/domain/money/money'
import { readData } from '../request-data'
import type { World } from '../world/index'
import type { Account } from '../world/people/accounts'
import { Refusal } from '../world/refusal'
import type { Order } from '../world/sales/order'
import { escape, htmlPage } from './html'

/*
 * The partner's shop on the web, as far as the app has to do with it: it knows people by their access token, takes their
 * orders, and has the app collect the money.
 */

const SHOWN = 24

/**
 * Typed by the order's own states, so a state added there without a label here fails to compile.
 */
const states: Record<Order['state'], string> = {
  unpaid: '待付款',
  paid: '待发货',
  sent: '已发货',
  done: '已完成',
  closed: '已关闭',
}

const STYLE = `body{margin:0;padding:16px;background:#f5f5f5;color:#333;font:14px/1.5 system-ui}h1{font-size:19px;margin:0 0 12px}
ul{display:grid;grid-template-columns:1fr 1fr;gap:10px;margin:0;padding:0;list-style:none}li{background:#fff;border-radius:10px;overflow:hidden}
img{display:block;width:100%;aspect-ratio:1}p{margin:8px 10px 0;height:42px;overflow:hidden}li b{margin-left:10px;color:#c2261a;font-size:17px}
button{display:block;width:calc(100% - 20px);height:40px;margin:10px;border:0;border-radius:20px;background:#c2261a;color:#fff;font-size:14px}
section{margin:0 0 14px;padding:6px 14px;border-radius:10px;background:#fff}section div{display:flex;align-items:center;justify-content:space-between;gap:10px;min-height:44px}
section button{width:84px;height:40px;margin:0}`

const page = (content: string) => htmlPage('天猫好店', STYLE, content)

/** The app opens its checkout for an order whose number it hears. */
const handOver = ({ no }: Order) =>
  `<script>parent.postMessage({ order_no: ${JSON.stringify(no)} }, '*')</script><h1>订单已提交，请在App内完成支付</h1>`

function shop({ goods, sales }: World, me: Account, code: string): string {
  const token = `<input type="hidden" name="user_code" value="${escape(code)}">`
  // The button itself carries the field: its name tells `partnerShop` whether an order or a
  // product was chosen.
  const form = (name: string, value: unknown, label: string) =>
    `<form method="post" action="/site/partner/order">${token}<button name="${name}" value="${escape(value)}">${label}</button></form>`
  const orders = sales.of(me, 'tmall').slice(0, 5)
  const own = orders.map(
    (order) =>
      `<div><span>${escape(order.lines[0].name)}<br>￥${inYuan(order.lines[0].price)} ${states[order.state]}</span>${order.state === 'unpaid' ? form('order_no', order.no, '去支付') : ''}</div>`,
  )
  const tiles = goods.mall.goods
    .filter(
      ({ stock, negotiable, delivery, limit, least }) => stock && !negotiable && delivery === 'express' && !limit && least === 1,
    )
    .slice(0, SHOWN)
    .map(
      ({ id, name, cover, styles: [{ price }] }) =>
        `<li><img src="${cover}" alt=""><p>${escape(name)}</p><b>￥${inYuan(price)}</b>${form('goods', id, '立即购买')}</li>`,
    )
  return `<h1>天猫好店</h1>${own.length ? `<section>${own.join('')}</section>` : ''}<ul>${tiles.join('')}</ul>`
}

export async function partnerShop(world: World, request: Request): Promise<Response> {
  const { number, text } = await readData(request)
  const code = text('user_code')
  const me = world.accounts.byToken(code)
  // Without an account nothing below can run, for both the list and the orders belong to `me`.
  if (!me) return page('<h1>请先在App内登录</h1>')
  if (request.method !== 'POST') return page(shop(world, me, code))
  try {
    // An order number goes before goods: it leads an existing order to payment instead of placing
    // a new one.
    if (text('order_no')) return page(handOver(world.sales.own(me, text('order_no'))))
    const goods = world.goods.mall.byId(number('goods'))
    // The form names no style, so the first one in stock is taken. An unknown id and goods without
    // stock both end at the sold-out page.
    const style = goods?.styles.find(({ stock }) => stock > 0)
    if (!goods || !style) return page('<h1>该商品已售罄</h1>')
    const pieces = [{ goods, style, count: 1 }]
    return page(handOver(world.sales.order(me, { seller: 'tmall', pieces, outside: true })))
  } catch (refusal) {
    // A refusal is an answer for the person and becomes a page with its message; any other error
    // is passed on.
    if (!(refusal instanceof Refusal)) throw refusal
    return page(`<h1>${escape(refusal.message)}</h1>`)
  }
}
