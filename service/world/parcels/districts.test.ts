/*
 * Tries the readers of pasted address text on the real list of districts: first the regions alone,
 * then a whole recipient. Each row holds a text and the expected parts joined into one string.
 */
import { expect, test } from 'vitest'
import { readRecipient, readRegions } from '../../../src/domain/parcels/address-text'
import { districts } from './districts'

// Endings such as 省 may be missing, and a municipality counts as both province and city, hence 上海市
// twice.
test.each([
  ['广东省深圳市南山区科技园1号', '广东省 深圳市 南山区 科技园1号'],
  ['广东 深圳 南山区 科技园 1号', '广东省 深圳市 南山区 科技园 1号'],
  ['上海市浦东新区世纪大道100号', '上海市 上海市 浦东新区 世纪大道100号'],
  ['吉林市船营区解放中路', '吉林省 吉林市 船营区 解放中路'],
  ['广西桂林市秀峰区中山路', '广西壮族自治区 桂林市 秀峰区 中山路'],
  // Several cities have a district of this name.
  ['南山区科技园1号', undefined],
  ['广东省深圳市科技园1号', undefined],
  ['', undefined],
])('the regions in "%s"', (text, expected) => {
  const found = readRegions(districts, text)
  // Without a match the result stays undefined and is compared as such.
  expect(found && [found.province.name, found.city.name, found.district.name, found.detail].join(' ')).toBe(expected)
})

// The order is name, mobile, district, detail. A landline number is dropped and leaves the mobile
// empty.
test.each([
  ['林小满 13800000001 浙江省杭州市西湖区文三路478号', '林小满|13800000001|西湖区|文三路478号'],
  ['浙江省杭州市西湖区文三路478号 A座 林小满 138-0000-0001', '林小满|13800000001|西湖区|文三路478号 A座'],
  ['收货人: 王伟，手机号码: +86 13800000001，所在地区: 北京市朝阳区，详细地址: 三里屯', '王伟|13800000001|朝阳区|三里屯'],
  ['北京 朝阳区 建国路1号 王伟', '王伟||朝阳区|建国路1号'],
  ['王伟 0571-88886666 浙江省杭州市西湖区文三路478号', '王伟||西湖区|文三路478号'],
  ['林小满 13800000001 (021)88886666 上海市徐汇区漕溪北路88号', '林小满|13800000001|徐汇区|漕溪北路88号'],
  // Without the district the person has to choose it.
  ['王伟 科技园1号', '王伟|||科技园1号'],
  ['浙江省杭州市西湖区文三路478号', '||西湖区|文三路478号'],
  ['   ', '|||'],
])('the recipient in "%s"', (text, expected) => {
  const { name, mobile, regions, detail } = readRecipient(districts, text)
  // join() writes undefined as nothing, so a missing district shows as an empty place between two
  // bars.
  expect([name, mobile, regions?.district.name, detail].join('|')).toBe(expected)
})
