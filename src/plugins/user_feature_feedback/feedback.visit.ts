/*
 * Goes through the feedback form, its history and the help pages as a person would, mostly along
 * the ways that go wrong. Pictures are uploaded on their own before the form is sent, so many
 * tests hold, fail or reorder uploads and then look at the `img_url` that the form sends. Others
 * end the login or lose the answer, to show that nothing written is lost or stored twice.
 */
import { expect, test, vi } from 'vitest'
import { codes } from '@/domain/api-response'
import { phone as device } from '@/kit'
import { visit } from '../../../tests/visit'

const PLACE = '/plugins/user_feature_feedback'
const HELP = `${PLACE}/feedback_and_help/feedback_and_help`
const FORM = `${PLACE}/user_feature_feedback`

/**
 * The types of the files as they arrived, after the page has worked on them.
 */
const sentTypes = (phone: Awaited<ReturnType<typeof visit>>) => [...phone.world.uploads.values()].map(({ file }) => file.type)

test('feedback is checked, sent once with its pictures, and found again', async () => {
  const phone = await visit(HELP, { as: 'collector' })
  await phone.tap('Hi,请输入你对Vexo的反馈或建议吧~')
  await phone.arrives(FORM)
  await phone.tap('商品问题')
  // Spaces and line breaks don't count, which leaves five characters, one too few.
  await phone.type('问题描述', ' 五 个 字 了 \n 吗 ')
  await phone.sees('5/300')
  await phone.tap('提交反馈')
  await phone.sees('请输入6个字以上的问题描述')
  // Exactly six without the spaces, the least that passes.
  await phone.type('问题描述', '刚好 六个 字了')
  await phone.type('手机号', '12800000000')
  await phone.tap('提交反馈')
  await phone.sees('手机号校验失败')
  // The number may be left out, but one that is given has to be valid.
  await phone.type('手机号', '')

  // Only what is higher than 200 px is made smaller.
  phone.hasPhotos(200, 900, 900, 900, 900)
  await phone.tap('添加图片')
  // Five photos were offered and the form has room for four.
  await phone.until(() => phone.world.uploads.size === 4)
  // The sorted types show that one picture kept its format while the three high ones became JPEGs.
  expect(sentTypes(phone).sort()).toEqual(['image/jpeg', 'image/jpeg', 'image/jpeg', 'image/png'])
  expect(phone.element.querySelector('[aria-label=添加图片]')).toBeNull()
  await phone.tap('删除图片2')

  await phone.tap('提交反馈')
  await phone.tap('确定')
  await phone.tapsAgain()
  await phone.arrives(HELP)
  await phone.sees('提交成功')
  const [{ content, img_url, mobile }, ...more] = phone.asked('question.submit')
  // Text goes without its spaces, three pictures are left of four, and an empty `more` proves that
  // the repeated tap sent nothing.
  expect([content, img_url.split(',').length, mobile, more]).toEqual(['刚好六个字了', 3, '', []])

  await phone.tap('反馈历史')
  await phone.tap('刚好六个字了')
  await phone.sees('反馈类型：商品问题')
  await phone.until(() => phone.element.querySelectorAll('.picture-row button').length === 3)
  // No number was given, so the entry has no line for one.
  await phone.misses('联系方式')
})

test('a picture that fails keeps the form back until it is tried again, and nothing of it is lost', async () => {
  const phone = await visit(FORM, { as: 'collector', behaves: { 'upload.file': 'unreachable' } })
  await phone.type('问题描述', '图片传不上去了')
  phone.hasPhotos(300)
  await phone.tap('添加图片')
  await phone.sees('上传图片失败')
  await phone.tap('提交反馈')
  await phone.tap('确定')
  await phone.sees('有图片上传失败')

  phone.recovers('upload.file')
  // Holds the retried upload halfway, so that the form can be sent while it still runs.
  const release = phone.holds('upload.file')
  await phone.tap('点击重试')
  await phone.sees('50%')
  await phone.tap('提交反馈')
  await phone.tap('确定')
  await phone.sees('图片上传中')
  expect(phone.asked('question.submit')).toHaveLength(0)
  // Nobody taps again after this: the form that was waiting goes out by itself.
  release()
  await phone.sees('提交成功')
  expect(phone.asked('question.submit')[0].img_url).toMatch(/^\/img\/upload\/\w+\.jpeg$/)
})

test('a picture leaves without what the camera has written into it', async () => {
  const phone = await visit(FORM, { as: 'collector' })
  const canvas = Object.assign(document.createElement('canvas'), { width: 40, height: 40 })
  const photo = await new Promise<Blob>((done) => canvas.toBlob((blob) => done(blob!), 'image/jpeg'))
  const note = 'taken at home'
  // A JPEG opens with a marker of two bytes, and a comment segment may follow it directly. Its
  // length field counts its own two bytes too: 13 characters make 15. Passing `photo` as the
  // options hands on its type.
  const withNote = new Blob([photo.slice(0, 2), Uint8Array.of(0xff, 0xfe, 0, note.length + 2), note, photo.slice(2)], photo)
  vi.spyOn(device.files, 'chooseImage').mockResolvedValue([device.files.keep(withNote)])
  await phone.tap('添加图片')
  await phone.until(() => phone.world.uploads.size)
  const [{ file }] = phone.world.uploads.values()
  // The first value makes sure that the note really was in the file that was chosen; otherwise its
  // absence later would prove nothing.
  expect([await withNote.text(), await file.text()].map((text) => text.includes(note))).toEqual([true, false])
})

test('a long screenshot of a chat can still be read', async () => {
  const phone = await visit(FORM, { as: 'collector' })
  const canvas = Object.assign(document.createElement('canvas'), { width: 1170, height: 8000 })
  canvas.getContext('2d')!.fillRect(0, 0, 1, 1)
  const screenshot = await new Promise<Blob>((done) => canvas.toBlob((blob) => done(blob!), 'image/png'))
  vi.spyOn(device.files, 'chooseImage').mockResolvedValue([device.files.keep(screenshot)])
  await phone.tap('添加图片')
  await phone.until(() => phone.world.uploads.size)
  const [{ file }] = phone.world.uploads.values()
  // Making it smaller by its height would squeeze the width as well, and the writing with it.
  expect((await createImageBitmap(file)).width).toBe(1170)
})

test('the servers take no GIFs, so one goes there as its first picture', async () => {
  const phone = await visit(FORM, { as: 'collector' })
  const gif = Uint8Array.from(atob('R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7'), (letter) => letter.charCodeAt(0))
  vi.spyOn(device.files, 'chooseImage').mockResolvedValue([device.files.keep(new Blob([gif], { type: 'image/gif' }))])
  await phone.tap('添加图片')
  await phone.until(() => phone.world.uploads.size)
  expect(sentTypes(phone)).toEqual(['image/png'])
})

test('a file that is no picture says so, and holds nothing up', async () => {
  const phone = await visit(FORM, { as: 'collector' })
  // The type claims a JPEG, so only opening the file shows that it is none.
  vi.spyOn(device.files, 'chooseImage').mockResolvedValue([device.files.keep(new Blob(['no picture'], { type: 'image/jpeg' }))])
  await phone.tap('添加图片')
  await phone.sees('上传图片失败：这张图片打不开，请换一张')
  // Trying again can't help with such a file, so the button isn't offered.
  await phone.misses('点击重试')
  // It doesn't use up one of the four places either.
  await phone.sees('0/4')
})

test('a picture that is taken out on its way holds nothing up', async () => {
  const phone = await visit(FORM, { as: 'collector' })
  await phone.type('问题描述', '图片太慢，不要了')
  // Never released: the form can only get through if it stops waiting for a picture that was taken
  // out.
  phone.holds('upload.file')
  phone.hasPhotos(300)
  await phone.tap('添加图片')
  await phone.sees('50%')
  await phone.tap('删除图片1')
  await phone.tap('提交反馈')
  await phone.tap('确定')
  await phone.sees('提交成功')
  expect(phone.asked('question.submit')[0].img_url).toBe('')
})

test('pictures go in the order in which they were chosen, whichever is there first', async () => {
  const phone = await visit(FORM, { as: 'collector' })
  await phone.type('问题描述', '先后顺序不要乱')
  phone.hasPhotos(300)
  // Holds the first upload alone, so the second picture overtakes it.
  const release = phone.holds('upload.file', 1)
  await phone.tap('添加图片')
  await phone.sees('50%')
  await phone.tap('添加图片')
  await phone.until(() => phone.world.uploads.size)
  release()
  await phone.until(() => phone.world.uploads.size === 2)
  await phone.tap('提交反馈')
  await phone.tap('确定')
  await phone.sees('提交成功')
  // A Map keeps its keys in the order of insertion, here that of arrival: second, then first.
  // Reversed, it is the order of choice.
  const arrived = [...phone.world.uploads.keys()]
  expect(phone.asked('question.submit')[0].img_url).toBe(arrived.reverse().join())
})

test('a login that ends while somebody fills the form in leads back to what they have written', async () => {
  const phone = await visit(FORM, { as: 'collector' })
  // Ends on the form again, which is what the login has to lead back to.
  const logsInAgain = async () => {
    await phone.tap('立即登录')
    await phone.tap('同意协议')
    await phone.tap('本机号码登录')
    await phone.tap('本机号码一键登录')
    await phone.arrives(FORM)
  }
  const ended = { code: -1, msg: '请先登录' }
  await phone.type('问题描述', '写到一半要登录')
  phone.hasPhotos(300)
  // Only one upload meets the ended login, so the retry after logging in goes through.
  phone.behaves('upload.file', ended, 1)
  await phone.tap('添加图片')
  await logsInAgain()
  await phone.tap('点击重试')
  phone.behaves('question.submit', ended, 1)
  await phone.tap('提交反馈')
  await phone.tap('确定')
  await logsInAgain()
  await phone.tap('提交反馈')
  await phone.tap('确定')
  await phone.sees('提交成功')
  // The last request is the one that counts, as the one before it was turned away for the login.
  expect(phone.asked('question.submit').at(-1)).toMatchObject({
    content: '写到一半要登录',
    img_url: expect.stringContaining('/img/upload/'),
  })
})

test('feedback whose answer got lost is not sent a second time', async () => {
  const phone = await visit(FORM, { as: 'collector' })
  phone.timeFlies()
  phone.behaves('question.submit', 'lost')
  await phone.type('问题描述', '这条只应该出现一次')
  await phone.tap('提交反馈')
  await phone.tap('确定')
  await phone.sees('反馈结果确认中')
  phone.recovers('question.submit')
  // Changed wording must not turn the second sending into new feedback while the fate of the first
  // is open.
  await phone.type('问题描述', '这条只应该出现一次，改过了')
  await phone.tap('提交反馈')
  await phone.tap('确定')
  await phone.sees('提交成功')
  // The first try was stored although its answer never came, so two entries here would mean a
  // duplicate.
  expect(phone.world.feedback.of(phone.world.accounts.all[0])).toHaveLength(1)
})

test('whoever comes back after days to feedback whose answer got lost hears that nobody knows what became of it', async () => {
  const phone = await visit(FORM, { as: 'collector' })
  phone.timeFlies()
  phone.behaves('question.submit', 'lost')
  await phone.type('问题描述', '这条只应该出现一次')
  await phone.tap('提交反馈')
  await phone.tap('确定')
  await phone.sees('反馈结果确认中')
  // Stands for servers that no longer remember the first try and so can't say how it ended.
  phone.behaves('question.submit', { code: codes.forgotten, msg: '之前提交的结果已无法确认' })
  await phone.tap('提交反馈')
  await phone.tap('确定')
  await phone.sees('之前提交的结果已无法确认')
  await phone.tap('知道了')
  // Hearing this must not have sent the feedback anew; the one entry is from the first try.
  expect(phone.world.feedback.of(phone.world.accounts.all[0])).toHaveLength(1)

  phone.recovers('question.submit')
  // Once the person has been told, sending again is their own choice and is possible.
  await phone.tap('提交反馈')
  await phone.tap('确定')
  await phone.sees('提交成功')
})

test('questions stand in their category, page by page, and are answered on their own page', async () => {
  const phone = await visit(HELP)
  await phone.sees('概率在哪里看？')
  await phone.misses('优惠券为什么不能用？')
  await phone.scrollDown()
  await phone.sees('优惠券为什么不能用？')
  await phone.scrollDown()
  // The second scroll reached the end, so it must not ask for a third page.
  expect(phone.asked('question.list').map(({ page }) => page)).toEqual(['1', '2'])

  // The answer for the first category arrives after the second has been opened, and must not
  // replace its questions.
  const release = phone.holds('question.list', 1)
  await phone.tap('赏袋与发货')
  await phone.tap('账号与安全')
  await phone.sees('收不到验证码怎么办？')
  release()
  await phone.misses('运费怎么算？')
  await phone.tap('收不到验证码怎么办？')
  await phone.sees('请检查号码是否正确')
})
