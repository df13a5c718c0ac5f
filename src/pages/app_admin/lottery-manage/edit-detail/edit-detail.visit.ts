/*
 * Walks through the page that edits a series, as an owner would, against a simulated world of
 * servers. Each test opens the page afresh, taps and types by visible labels, and then checks what
 * the screen says, what was sent, or what the world now holds. `phone.world` gives access to the
 * servers' side, `phone.asked` to the requests, and `behaves` and `recovers` make one address fail
 * and work again. The steps within a test build on each other, so their order matters.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../../../tests/visit'

const PAGE = '/pages/app_admin/lottery-manage/edit-detail/index?id=1'

test('a series is changed, its pool next, its boxes made from it, and one of them set right', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  await phone.sees('系列名称')
  const [series] = phone.world.series
  // Remembered because saving the form with five boxes does not yet change the series' own count.
  // The five exist only after the pool step has made them.
  const before = series.boxes
  await phone.type('系列名称', '')
  await phone.tap('仅保存')
  await phone.sees('请填写必填项')
  await phone.type('系列名称', '云朵兔 雨天')
  await phone.type('总箱数', '5')
  await phone.tap('保存并到下一步')
  await phone.tap('确认')
  await phone.sees('常规池赏种配置')
  expect(series).toMatchObject({ name: '云朵兔 雨天', boxes: before })

  await phone.tap('编辑')
  await phone.type('总库存', '22')
  await phone.tap('保存并生成箱子列表')
  await phone.sees('该步骤会初始化所有箱子')
  await phone.tap('确认')
  await phone.sees('箱子ID')
  const { boxes } = phone.world.lottery
  // Making the boxes has put the typed count of 5 into effect, numbered from 1.
  expect(boxes.numbers(series)).toEqual([1, 2, 3, 4, 5])
  expect(boxes.boxOf(1, 1).size).toBe(100)

  await phone.tap('批量删除')
  await phone.tap('选择箱号2')
  await phone.tap('选择箱号4')
  await phone.tap('确认删除')
  await phone.tap('确认')
  await phone.sees('删除成功')
  // The boxes that are left keep their numbers; nothing moves up to fill 2 and 4.
  expect(boxes.numbers(series)).toEqual([1, 3, 5])

  await phone.tap('实时库存')
  await phone.sees('箱号：')
  await phone.tap('编辑')
  await phone.type('总库存', '1')
  await phone.tap('确认修改')
  await phone.sees('修改成功')
  // The box held 100, and the edited prize goes from 22 to 1. That takes 21 off, so 79 remain.
  expect(boxes.boxOf(1, 1).remain).toBe(79)
})

test('nobody throws all boxes away with another play type who has not read so', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  const [series] = phone.world.series
  const { boxes } = phone.world.lottery
  // A box of the old set, to tell later whether that set was thrown away.
  const before = boxes.boxOf(1, 2)
  await phone.tap(/^一番赏/)
  // Places count from 0 in the order of `playTabList`, where place 9 is play type 10.
  await phone.tapOn('.van-picker-column__item', 9)
  await phone.tap('确定')
  // Declines the notes of the new play type, not the change itself.
  await phone.tap('取消')
  await phone.tap('仅保存')
  await phone.sees('该步骤会初始化所有箱子')
  await phone.picture('all boxes anew')
  await phone.tap('取消')
  // Cancelling the warning has to leave both the play type and the old boxes as they were.
  expect([series.playId, boxes.has(before)]).toEqual([1, true])
  await phone.tap('仅保存')
  await phone.tap('确认')
  await phone.sees('保存成功')
  // After the warning is accepted, the series starts again with a single box.
  expect([series.playId, boxes.numbers(series)]).toEqual([10, [1]])
  await phone.tap('生成箱子')
  await phone.until(() => phone.element.querySelectorAll('.edit-kinds__stock').length === 1)
})

test('nobody gives draws away with a number whose meaning they have not read', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  const [series] = phone.world.series
  await phone.tap('消消乐')
  await phone.sees('返还1抽的概率')
  await phone.tap('固定模式')
  await phone.sees('每次返还')
  await phone.picture('what comes back')
  // More draws back than were bought: 5 for 3 is refused outright. 3 for 3 gives everything back
  // and needs a confirmation, and 1 for 3 passes without a question.
  await phone.type('3抽', '5')
  await phone.tap('仅保存')
  await phone.sees('“3抽”最多返还3抽')
  await phone.type('3抽', '3')
  await phone.tap('仅保存')
  await phone.sees('一次抽3发会全额返还')
  await phone.tap('取消')
  // Neither the refusal nor the cancelled question may have saved anything.
  expect(series.bonus).toBeUndefined()
  await phone.type('3抽', '1')
  await phone.tap('仅保存')
  await phone.sees('保存成功')
  expect(series.bonus).toMatchObject({ sure: true, of: { 3: 1 } })
})

test('a series that is to be paid with points is priced anew', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  const [series] = phone.world.series
  await phone.tap('岚豆')
  await phone.tap('积分')
  // Changing the currency has emptied the price, so this save stops at the required field.
  await phone.tap('仅保存')
  await phone.sees('请填写必填项')
  await phone.type('单价', '5900')
  await phone.tap('仅保存')
  await phone.sees('保存成功')
  // The world counts in hundredths: 5900 typed is 590000 here.
  expect(series).toMatchObject({ inPoints: true, price: 5900_00 })
})

test('weekdays, people and hours are chosen, and go back as the servers want them', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  await phone.tap('是否开启显示权限')
  await phone.type('系列专属用户', 'a1')
  await phone.tap('添加')
  await phone.sees('请输入正确的id')
  // A number with a bare point at its end passes the check of ids, and is sent just as it was
  // typed.
  await phone.type('系列专属用户', '8.')
  await phone.tap('添加')
  await phone.tap('定时预告')
  await phone.tap('自定义时间')
  // Sunday, Wednesday and Monday, tapped in that order. They are sent as 1, 3, 0, in the order of
  // the weekday list and not of the taps.
  for (const day of [6, 2, 0]) {
    await phone.tap('选择自定义时间')
    await phone.tapOn('.van-picker-column__item', day)
    await phone.tap('确定')
  }
  await phone.tap('+增加时间段')
  await phone.tap('仅保存')
  await phone.sees('时间段的开始和结束不能相同')
  // The request went out although the save was refused, so its fields can be read from it.
  const sent = phone.asked('app_admin.series_edit').at(-1)!
  expect(sent).toMatchObject({
    'series_info[permission_user_list]': '["8."]',
    'series_info[week_open][0]': '1',
    'series_info[week_open][1]': '3',
    'series_info[week_open][2]': '0',
    'series_info[end_time]': '',
  })
  // Hours are sent with seconds, which are zero.
  expect(sent['series_info[time_quantum][0][0]']).toMatch(/^\d\d:\d\d:00$/)
})

// The hours come beside the series in the answer. If the form did not read them in, saving only a
// new name would send none and wipe them.
test('a series keeps its weekdays when something else of it is saved', async () => {
  const hours = { days: [1, 3], times: [['09:00', '21:00']] as [string, string][] }
  const phone = await visit(PAGE, { as: 'owner', world: ({ series }) => void (series[0].hours = hours) })
  await phone.type('系列名称', '改了名字')
  await phone.tap('仅保存')
  await phone.sees('保存成功')
  expect(phone.asked('app_admin.series_edit').at(-1)).toMatchObject({ 'series_info[week_open][1]': '3' })
  expect(phone.world.series[0].hours).toEqual(hours)
})

test('pictures are sent as they are chosen, and a lost one changes nothing', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  phone.hasPhotos(300)
  // With the cover gone, the required check shows whether a failed upload has left anything in the
  // field.
  await phone.tap('删除主图')
  phone.behaves('upload.file', 'unreachable')
  await phone.tap('添加主图')
  await phone.sees('上传图片失败')
  await phone.tap('仅保存')
  await phone.sees('请填写必填项')
  phone.recovers('upload.file')
  await phone.tap('添加主图')
  // The button to delete comes back only with a picture, so saving waits for the upload.
  await phone.until(() => phone.element.querySelector('[aria-label="删除主图"]'))
  await phone.tap('仅保存')
  await phone.sees('保存成功')
  expect(phone.world.uploads.has(phone.world.series[0].pictures.cover)).toBe(true)
})

test('boxes whose list got lost after new ones were made are asked for again', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  // Left unsaved on purpose: it has to outlast both reloads that follow.
  await phone.type('系列名称', '还没保存')
  await phone.tap('生成箱子')
  await phone.tap('新增箱子')
  // Only reading the series fails. Boxes are made through another address, so they do exist while
  // their list is lost.
  phone.behaves('app_admin.series_edit', 'unreachable')
  await phone.tap('确认')
  await phone.sees('加载失败，点击重试')
  phone.recovers('app_admin.series_edit')
  await phone.scrollDown()
  await phone.misses('加载失败')
  await phone.sees('实时库存')
  // A second round, this time with an answer that arrives, since a reload that succeeds is what
  // could overwrite the typed name.
  await phone.tap('新增箱子')
  await phone.tap('确认')
  await phone.misses('加载中')
  await phone.tap('系列信息')
  await phone.until(() => phone.element.querySelector<HTMLInputElement>('[aria-label="系列名称"]')?.value === '还没保存')
})

test('what was changed in one pool outlasts the save of another, and the boxes made from that', async () => {
  const phone = await visit('/pages/app_admin/lottery-manage/edit-detail/index?id=14', { as: 'owner' })
  // Looks the field up anew at each call, because switching pools can replace the element.
  const total = () => phone.element.querySelector<HTMLInputElement>('[aria-label="总库存"]')?.value
  await phone.tap('赢池')
  await phone.tap('编辑')
  // Typed in one pool and not saved; the save below belongs to another.
  await phone.type('总库存', '7')
  await phone.tap('绑定赏种')
  await phone.tap('保存并生成箱子列表')
  await phone.tap('确认')
  await phone.sees('箱子ID')
  await phone.misses('加载中')
  await phone.tap('赢池')
  await phone.tap('编辑')
  await phone.until(() => total() === '7')
  // The 7 must still count as a change, not merely be shown, or the page would close without
  // asking.
  await phone.back()
  await phone.sees('修改还没有保存')
})

test('boxes that somebody else has deleted leave the list, and the others stay chosen', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  const { boxes, pools } = phone.world.lottery
  const [series] = phone.world.series
  await phone.tap('生成箱子')
  await phone.tap('批量删除')
  await phone.tap('选择箱号2')
  await phone.tap('选择箱号3')
  // Taken away behind the page's back, so its list still shows box 2 when the deletion is
  // confirmed.
  pools.remove([boxes.boxOf(series.id, 2)])
  await phone.tap('确认删除')
  await phone.tap('确认')
  await phone.sees('有的已被删除')
  await phone.until(() => !phone.element.querySelector('[aria-label="选择箱号2"]'))
  await phone.until(() => phone.element.querySelector('[aria-label="选择箱号3"][aria-checked="true"]'))
  // Box 3 is still chosen, so the second attempt needs no new choice.
  await phone.tap('确认删除')
  await phone.tap('确认')
  await phone.sees('删除成功')
  expect(boxes.numbers(series)).not.toContain(3)
})

test('the play type brings its notes along, if they are wanted', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  const change = async (place: number, answer: string) => {
    // Matches whichever play type is shown at the moment, as the field's text changes with each
    // choice.
    await phone.tap(/^(一番赏|双随机|自组赏)/)
    await phone.tapOn('.van-picker-column__item', place)
    await phone.tap('确定')
    await phone.tap(answer)
  }
  await change(2, '取消')
  await phone.sees('双随机')
  // Declining keeps the new play type but must not even ask for its notes.
  expect(phone.asked('app_admin.get_explan')).toEqual([])
  // Place 4 is play type 3, the one with queue fields.
  await change(4, '确认')
  await phone.sees('排队抽数')
  await phone.until(() => (phone.element.querySelector('textarea') as HTMLTextAreaElement).value.includes('开启排队'))
})
