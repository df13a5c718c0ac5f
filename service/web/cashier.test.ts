/*
 * Runs the cashier page through the service's own fetch, with a bill of 1250 cents whose callback
 * counts the payments, and checks what is shown before, on and after paying.
 */
import { expect, test } from 'vitest'
import { createService } from '../index'

test('an order can be paid on the web page of the cashier, once', async () => {
  const service = createService()
  let paid = 0
  const bill = service.world.bank.bill({ number: 'N1', subject: '<b>礼盒</b>', cents: 1250, onPaid: () => void paid++ })
  const open = async (fields: Record<string, string>, method = 'POST') => {
    const query = new URLSearchParams(fields)
    const address = 'http://shop/phone/cashier'
    const request = method === 'GET' ? new Request(`${address}?${query}`) : new Request(address, { method, body: query })
    return (await service.fetch(request))?.text()
  }
  expect(await open({ out_trade_no: 'N1' }, 'GET')).toMatch(/&#60;b&#62;礼盒.*12\.50.*确认付款/s)
  // The form claims 0.01, yet the page shows 12.50: the amount comes from the bank's bill for N1.
  expect(await open({ biz_content: JSON.stringify({ out_trade_no: 'N1', total_amount: '0.01' }) })).toContain('12.50')
  expect(await open({ out_trade_no: 'N2', pay: '1' })).toContain('支付失败')
  expect(paid).toBe(0)
  // Paying again still shows success, but the callback has run only once.
  for (let time = 0; time < 2; time++) expect(await open({ biz_content: bill, pay: '1' })).toContain('支付成功')
  expect(paid).toBe(1)
  expect(await open({ biz_content: bill })).not.toContain('确认付款')
})
