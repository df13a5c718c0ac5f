/*
 * Checks a dialog that is opened by calls and answers through callbacks. `showModal` is called on
 * the placed component with the texts and callbacks of one opening; what the callbacks write down
 * shows which of them ran, and in what order. The second test follows where a confirmation leads
 * on different platforms.
 */
import { expect, test } from 'vitest'
import { emptyPage, place } from '../../../../tests/visit'
import AppModal, { type ModalOpening } from './app-modal.vue'

test('each opening says its own and calls back its own, after the dialog has closed', async () => {
  const phone = await place(AppModal)
  const modal = phone.placed()
  const calls: string[] = []
  const named = (name: string): ModalOpening => ({
    title: name,
    confirm: (input) => calls.push(`${name} confirm ${input}`),
    cancel: () => calls.push(`${name} cancel`),
    complete: () => calls.push(`${name} complete`),
  })

  modal.showModal({ ...named('一'), contentInfo: '不可撤销', inputModel: '5' })
  await phone.sees('不可撤销')
  await phone.tap('确定')
  // `splice(0)` hands over the calls and empties the list, so the next check sees only what its
  // own opening caused.
  expect(calls.splice(0)).toEqual(['一 confirm 5', '一 complete'])

  modal.showModal({ ...named('二'), cancelText: '再考虑一下', confirmText: '收到' })
  await phone.sees(/二.*再考虑一下.*收到/)
  expect(phone.text()).not.toContain('不可撤销')
  await phone.tap('再考虑一下')
  expect(calls.splice(0)).toEqual(['二 cancel', '二 complete'])

  modal.showModal(named('三'))
  await phone.sees('三')
  // A tap beside the dialog is neither a yes nor a no: just `complete` runs.
  await phone.tapBeside()
  expect(calls.splice(0)).toEqual(['三 complete'])

  modal.showModal(named('四'))
  // 五 takes the place of 四 at once, and no callback of 四 may run. 六 is opened from within a
  // confirmation and has to stay open, which works because callbacks run after the dialog has
  // closed.
  modal.showModal({ title: '五', confirm: () => modal.showModal({ title: '六' }) })
  await phone.sees('五')
  await phone.tap('确定')
  await phone.sees('六')
  await phone.tap('取消')
  await phone.misses('六')
  expect(calls).toEqual([])
})

// Only the row with both android and 'login' leads to the user page; changing either one stays on
// 'stage'.
test.each([
  ['android', 'login', 'pages/user-center/user-center'],
  ['ios', 'login', 'stage'],
  ['android', '', 'stage'],
] as const)('on %s a confirmation with "%s" ends on %s', async (platform, isNeedLogin, route) => {
  const pages = [emptyPage('/pages/user-center/user-center')]
  const phone = await place(AppModal, { isNeedLogin, isShowCancel: false }, { platform, pages })
  phone.placed().showModal({ title: '温馨提示' })
  await phone.sees('温馨提示')
  expect(phone.text()).not.toContain('取消')
  await phone.tap('确定')
  await phone.misses('温馨提示')
  await phone.arrives(route)
})
