/*
 * Loads the payment trial page in a frame and waits until the cashier shows its order.
 */
import { expect, test, vi } from 'vitest'

test('the page for trying payments hands its order to the cashier by itself', async () => {
  const frame = Object.assign(document.createElement('iframe'), { src: '/punchout.html?x=1&data=%E5%A5%BD' })
  document.body.append(frame)
  await vi.waitFor(() => expect(frame.contentDocument?.body?.innerText).toMatch(/测试订单\s+¥ 0\.01\s+确认付款/), 5000)
  frame.remove()
})
