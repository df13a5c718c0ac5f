/*
 * Describes the merchant's settings form as data: titled groups whose fields carry a kind, the key
 * of their value and the title on screen. Runs of on/off fields are built by one helper, and the
 * sold-out picture alone depends on the values of other fields.
 */
import type { Field, Option } from '@/composables/desk/fields'

const contacts: Option[] = [
  { value: 1, label: '在线客服' },
  { value: 2, label: '网页客服' },
  { value: 3, label: '电话' },
]

/**
 * Keeps the order of its entries, so they can be spread between other fields. ['is_comment',
 * '商品评价'] becomes a field of kind "switch" with that key and title, and its note stays undefined.
 */
const switches = (...entries: [key: string, title: string, note?: string][]): Field[] =>
  entries.map(([key, title, note]) => ({ kind: 'switch', key, title, note }))

/** What the mall's pages are told by its merchant, part by part. */
export const settingGroups: { title: string; fields: Field[] }[] = [
  {
    title: '基本信息',
    fields: [
      { kind: 'text', key: 'name', title: '商城名称', required: true, most: 30 },
      { kind: 'text', key: 'contact_tel', title: '客服电话', required: true, most: 20 },
      { kind: 'wheel', key: 'show_contact_type', title: '客服方式', options: contacts },
      { kind: 'text', key: 'shareTitle', title: '分享标题', most: 50 },
      { kind: 'pictures', key: 'sharePic', title: '分享图片' },
    ],
  },
  {
    title: '登录与会员',
    fields: switches(
      ['isMustLogin', '提示登录'],
      ['isMobileAuth', '提示绑定手机号'],
      ['is_show_super_vip', 'S-VIP价对会员显示'],
      ['is_show_normal_vip', 'S-VIP价对其他用户显示'],
    ),
  },
  {
    title: '商品显示',
    fields: [
      ...switches(
        ['is_show_goods_name', '商品名称'],
        ['is_show_sales_num', '销量'],
        ['is_list_underline_price', '划线价'],
        ['is_show_cart', '列表加购按钮'],
        ['is_show_cart_fly', '悬浮购物车'],
        ['is_goods_video', '商品视频'],
        ['is_comment', '商品评价'],
        ['is_remind_sell_time', '开售提醒'],
        ['is_show_hot_goods', '搜索页热销商品'],
        ['is_show_score_top', '返回顶部'],
        ['is_show_stock', '已售罄标记'],
        ['is_use_stock', '使用默认售罄图'],
      ),
      {
        kind: 'pictures',
        key: 'sell_out_pic',
        title: '售罄图',
        // Flags may be text or numbers, hence Number(): '1' and 1 count alike. The picture is
        // wanted when the mark is on and the default picture is off, so 1 with 0 shows the field
        // and 1 with '1' hides it. A missing is_use_stock gives NaN, which counts as off.
        when: ({ is_show_stock, is_use_stock }) => Number(is_show_stock) === 1 && Number(is_use_stock) !== 1,
      },
    ],
  },
  {
    title: '功能开关',
    fields: switches(
      ['quick_navigation.navSwitch', '快捷导航'],
      ['funcSetting.newTrailer', '新品预告'],
      ['funcSetting.calendar', '发售日历'],
      ['funcSetting.rollroom', '福利时刻'],
      ['funcSetting.guzi', '拆谷机'],
      ['funcSetting.cards', '拆卡机'],
      ['funcSetting.vexoShopping', '潮物市场'],
      ['funcSetting.jd', '京东市场'],
      ['funcSetting.tianmaoAdvance', '天猫进阶'],
      ['funcSetting.bagDelivery', '赏袋发货'],
      ['funcSetting.advanced', '赏袋进阶'],
      ['funcSetting.advanceBuy', '进阶券购买'],
      ['funcSetting.jdJinjieCoupon', '京东、限时抢购、卡券订单使用优惠券'],
    ),
  },
]
