import { fieldsOf, type Fields } from '../fields'
import { readData } from '../request-data'
import type { World } from '../world/index'
import { escape, htmlPage } from './html'

/** The order as a payment form carries it: the text of a bill, or a record as JSON. */
function orderOf(data: Fields) {
  const content = data.text('biz_content')
  const isRecord = content.startsWith('{')
  const { text } = !content
    ? data
    : isRecord
      ? data.record('biz_content')
      : fieldsOf(Object.fromEntries(new URLSearchParams(content)))
  return { out_trade_no: text('out_trade_no'), subject: text('subject'), total_amount: text('total_amount') }
}

const LATE = 8000

const STYLE = `body{font:16px/1.6 system-ui;text-align:center;padding:48px 24px;color:#333}strong{display:block;font-size:36px}
button{height:48px;margin:0 8px;border:0;background:none;color:#656565;font-size:14px}
button:first-of-type{width:100%;margin:32px 0 24px;border-radius:10px;background:#1677ff;color:#fff;font-size:17px}form p{color:#999;font-size:13px}`

/** How a payment can end, as the sheets of the phone's other apps offer it. */
const choices = { pay: '确认付款', fail: '付款失败', silent: '付款后无回应', late: '付款后回应很慢' }

/** The bank's web page for one order, on which the person pays it. */
export async function webCashier(world: World, request: Request): Promise<Response> {
  const data = await readData(request)
  const order = orderOf(data)
  const number = order.out_trade_no
  const bill = new URLSearchParams({ out_trade_no: number }).toString()
  // A bill costs what the bank knows, whatever the form says; only orders for trying things speak for themselves.
  const { subject, amount } = world.bank.knows(number)
    ? world.bank.describe(bill)
    : { subject: order.subject, amount: order.total_amount }

  const pay = request.method === 'POST' && data.text('pay')
  if (pay === 'late') world.agenda.at(world.now() + LATE, () => void world.bank.pay(bill))
  else if (pay && pay !== 'fail') world.bank.pay(bill)

  const [main, ...others] = Object.entries(choices).map(
    ([value, label]) => `<button name="pay" value="${value}">${label}</button>`,
  )
  const form = `<form method="post" action="/phone/cashier"><input type="hidden" name="biz_content" value="${escape(JSON.stringify(order))}">${main}<p>或者试试：</p>${others.join('')}</form>`
  function state(): string {
    if (pay === 'silent' || pay === 'late') return '<h1>处理中…</h1>'
    if (world.bank.isPaid(number)) return '<h1>支付成功</h1>'
    if (!pay) return form
    return world.bank.knows(number) ? `<h1>支付失败</h1><p>余额不足</p>${form}` : '<h1>支付失败</h1><p>订单不存在</p>'
  }
  return htmlPage(
    '收银台',
    STYLE,
    `<p>${escape(subject)}</p><strong>¥ ${escape(amount)}</strong>
${state()}`,
  )
}
