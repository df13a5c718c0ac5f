import { readData } from './request-data'
import type { World } from './world/index'

const escape = (text: unknown) => String(text ?? '').replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** The order as a payment form carries it: the text of a bill, or a record as JSON. */
function orderOf({ biz_content, out_trade_no }: Record<string, unknown>): Record<string, string> {
  if (typeof biz_content !== 'string') return { out_trade_no: String(out_trade_no ?? '') }
  try {
    return JSON.parse(biz_content)
  } catch {
    return Object.fromEntries(new URLSearchParams(biz_content))
  }
}

/** The bank's web page for one order, on which the person pays it. */
export async function webCashier(world: World, request: Request): Promise<Response> {
  const data = await readData(request)
  const order = orderOf(data)
  const number = order.out_trade_no ?? ''
  const bill = new URLSearchParams({ out_trade_no: number }).toString()
  // A bill costs what the bank knows, whatever the form says; only orders for trying things speak for themselves.
  const { subject, amount } = world.bank.knows(number)
    ? world.bank.describe(bill)
    : { subject: order.subject, amount: order.total_amount }
  if (data.pay) world.bank.pay(bill)
  const confirm = `<form method="post" action="/phone/cashier"><input type="hidden" name="biz_content" value="${escape(JSON.stringify(order))}"><button name="pay" value="1">确认付款</button></form>`
  const unpaid = data.pay ? '<h1>支付失败</h1><p>订单不存在</p>' : confirm
  const page = `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>收银台</title>
<style>body{font:16px/1.6 system-ui;text-align:center;padding:48px 24px;color:#333}strong{display:block;font-size:36px}
button{width:100%;height:48px;margin-top:32px;border:0;border-radius:10px;background:#1677ff;color:#fff;font-size:17px}</style>
<p>${escape(subject)}</p><strong>¥ ${escape(amount)}</strong>
${world.bank.isPaid(number) ? '<h1>支付成功</h1>' : unpaid}`
  return new Response(page, { headers: { 'Content-Type': 'text/html; charset=utf-8' } })
}
