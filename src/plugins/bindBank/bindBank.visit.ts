/*
 * Drives the card binding page through a simulated phone and checks the messages it shows as well
 * as the requests it sends. The first test submits an incomplete form again and again, so that the
 * message after one field names the next gap and the order of the steps matters. It then leaves
 * the page during the request and taps once more after success. The second test lets the list of
 * places fail and then recover.
 */
import { expect, test, vi } from 'vitest'
import { phone as kit } from '@/kit'
import { visit } from '../../../tests/visit'

test('a card is bound once everything is there, and can then pay', async () => {
  const phone = await visit('/plugins/bindBank/bindBank', { as: 'collector' })
  const [me] = phone.world.accounts.all
  // Submits after typing and waits for the complaint about the next gap, which proves that this
  // field was accepted.
  const fill = async (field: string, text: string, next: string) => {
    await phone.type(field, text)
    await phone.tap('确定绑卡')
    await phone.sees(next)
  }
  const pick = async (field: string, next: string) => {
    await phone.tap(field)
    await phone.tap('确认')
    await phone.tap('确定绑卡')
    await phone.sees(next)
  }
  await phone.tap('确定绑卡')
  await phone.sees('请输入开户姓名')
  await fill('开户姓名', me.realName, '请输入身份证号')
  await fill('身份证号码', me.cardNo, '请输入身份证有效期的起始日期')
  await pick('请选择起始日期', '请输入身份证有效期的结束日期')
  await phone.tap('长期')
  await phone.misses('结束日期')
  await phone.tap('确定绑卡')
  await phone.sees('请输入银行卡号')
  await fill('银行卡号', '6217000010001234', '请输入银行卡绑定的手机号')
  // Seven digits pass here because the field is merely filled; the number itself is refused after
  // the agreement is ticked.
  await fill('手机号码', '1380000', '请选择地址')
  await pick('请选择开户地址', '请阅读并同意协议')
  await phone.sees('北京市,北京市 >')
  await phone.tap('同意服务协议')
  await phone.tap('确定绑卡')
  await phone.sees('请输入正确的手机号')
  await phone.type('手机号码', me.mobile)
  // The answer is held back so that the back button is pressed while the request is still under
  // way; success must be reported all the same.
  const release = phone.holds('card.createHuifuAccount')
  await phone.tap('确定绑卡')
  phone.page().$pages.pressBack()
  release()
  await phone.sees('绑卡成功')
  // Counted before the repeated tap, so that a second request would show up as a difference.
  const sent = phone.asked('card.createHuifuAccount').length
  const said = vi.spyOn(kit.feedback, 'showToast')
  await phone.tapsAgain(400)
  await phone.settles()
  expect(said).not.toHaveBeenCalled()
  expect(phone.asked('card.createHuifuAccount')).toHaveLength(sent)
  expect(phone.asked('card.createHuifuAccount').at(-1)).toMatchObject({
    cert_validity_type: '1',
    cert_end_date: '',
    prov_id: 2,
    area_id: 3,
  })
  expect(phone.world.bankCards.of(me).at(-1)).toMatchObject({ bank: '中国建设银行', tail: '1234' })
})

test('the places can be chosen as soon as they have come', async () => {
  const phone = await visit('/plugins/bindBank/bindBank', { as: 'collector', behaves: { 'card.getDougongCity': 'unreachable' } })
  await phone.tap('请选择开户地址')
  await phone.sees('网络')
  phone.recovers('card.getDougongCity')
  await phone.until(() => phone.page().provinces.length)
  await phone.tap('请选择开户地址')
  await phone.tap('确认')
  await phone.sees('北京市,北京市 >')
})
