/*
 * Walks through the page where an owner manages series: first the filters, then the three ways to
 * refill a series. Each test acts on a simulated phone, then looks at the words on the screen and
 * at the requests that were sent. The world behind the phone supplies the starting data, such as
 * the number of boxes.
 */
import { expect, test } from 'vitest'
import { visit } from '../../../../../tests/visit'

const PAGE = '/pages/app_admin/lottery-manage/manage/index'

test('series are found by their state, their play and their name', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  await phone.sees('云朵兔 云端下午茶')
  await phone.tap('筛选条件')
  await phone.tap('预告')
  await phone.tap('确认')
  await phone.sees('复古电台 午夜频道')
  await phone.misses('云朵兔')
  await phone.tap('无限池')
  await phone.sees('夏日金鱼 烟火大会')
  await phone.misses('复古电台')
  await phone.type('搜索', '青蛙')
  await phone.tap('搜索')
  await phone.sees('没有找到系列')
  // The filters travel as one JSON string. The last request holds all three, so the state chosen
  // at the start outlasts the later choice of a play.
  const { status } = phone.asked('app_admin.admin_series_index').at(-1)!
  expect(JSON.parse(status)).toMatchObject({ seriesStatus: '4', playId: '10', keyword: '青蛙' })

  // What was typed counts, whatever is tapped next.
  await phone.type('搜索', '复古电台')
  // The first tab also replaces 无限池, under which this series was hidden.
  await phone.tapOn('.tab-strip button', 0)
  await phone.sees('复古电台 午夜频道')
})

test('a series is refilled now, once, or every day', async () => {
  const phone = await visit(PAGE, { as: 'owner' })
  await phone.sees('云朵兔 云端下午茶')
  const [{ boxes }] = phone.world.series
  const refill = async (how: string) => {
    await phone.tap('更多操作：云朵兔 云端下午茶')
    await phone.tap('补箱')
    await phone.tap(how)
  }
  await refill('立即补箱')
  await phone.type('补箱数量', '0')
  await phone.tap('确认')
  await phone.sees('请输入正确的数字')
  await phone.type('补箱数量', '20')
  phone.refuses('app_admin.load_boxes', '箱子正在生成，请稍后再试')
  await phone.tap('确认')
  await phone.sees('箱子正在生成')
  phone.recovers('app_admin.load_boxes')
  await phone.tap('确认')
  await phone.sees(`箱数：${boxes + 20}`)
  await refill('预补箱')
  // The suggested moment is the current minute at zero seconds, so it has already come when it is
  // sent.
  await phone.tap('确认')
  await phone.sees('补箱时间已到')
  await refill('每日补箱')
  await phone.tap('确认')
  await phone.sees('已设置每日补箱')
  // The two equal requests are the refused one and its repetition; the count of 0 was stopped in
  // the form and never sent.
  expect(phone.asked('app_admin.load_boxes')).toEqual([20, 20].map((add_boxes_num) => ({ id: 1, add_boxes_num })))
  const [once, daily] = phone.asked('app_admin.load_boxes_fore')
  expect(once).toMatchObject({ add_boxes_num: 1, type: 1 })
  expect(once.foreshow_time).toMatch(/^\d{4}-\d{1,2}-\d{1,2} \d\d:\d\d:00$/)
  expect(daily).toMatchObject({ type: 2 })
  expect(daily.foreshow_time).toMatch(/^\d\d:\d\d$/)
})
