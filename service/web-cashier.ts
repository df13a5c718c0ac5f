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
  const known = world.bank.describe(bill)
  if (data.pay) world.bank.pay(bill)
  const paid = Boolean(data.pay) || world.bank.isPaid(number)
  const page = `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>收银台</title>
<style>body{font:16px/1.6 system-ui;text-align:center;padding:48px 24px;color:#333}strong{display:block;font-size:36px}
button{width:100%;height:48px;margin-top:32px;border:0;border-radius:10px;background:#1677ff;color:#fff;font-size:17px}</style>
<p>${escape(order.subject ?? known.subject)}</p><strong>¥ ${escape(order.total_amount ?? known.amount)}</strong>
${paid ? '<h1>支付成功</h1>' : `<form method="post" action="/phone/cashier"><input type="hidden" name="biz_content" value="${escape(JSON.stringify(order))}"><button name="pay" value="1">确认付款</button></form>`}`
  return new Response(page, { headers: { 'Content-Type': 'text/html; charset=utf-8' } })
}
