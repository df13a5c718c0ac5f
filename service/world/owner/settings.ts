/*
 * Puts together one MallConfig object: switches, picture paths, the tab bar, the user centre's
 * menu and the feature flags. The short lists and helper functions ahead of createSettings() are
 * mapped into it, so a new tier, play type or feature is added to a list and not to the object.
 * Nothing is kept between calls: each call builds new objects and arrays. The exception is
 * theme_color, which is the imported defaultTheme itself, so changing that in place would show in
 * every result.
 */
import { defaultTheme, type MallConfig } from '../../../src/domain/settings'
import { banner } from './banners'

/**
 * Callers pass a path without a leading slash or an ending: 'icon/home' becomes
 * /img/icon/home.png. Chinese file names go in as they are, without encoding. Nothing here checks
 * that the picture exists, so a renamed file has to be followed up in the strings of this module
 * by hand.
 */
const img = (path: string) => `/img/${path}.png`

/**
 * One icon name stands for two pictures: 'home' gives /img/icon/home.png and, for the chosen tab,
 * /img/icon/home-active.png, so a new tab needs both files. Colours and open_type are the same for
 * all tabs; the order of the tabs comes from the navs list.
 */
const tab = (url: string, text: string, icon: string) => ({
  url,
  text,
  icon: img(`icon/${icon}`),
  activeIcon: img(`icon/${icon}-active`),
  color: '#6e6e6e',
  activeColor: '#d71d1c',
  open_type: 'navigate',
})

/**
 * The icon must already carry its colour if it has one. menuEntries() adds it: 'calendar' in the
 * 'gold' group arrives here as 'calendar-gold' and becomes /img/icon/calendar-gold.png, so an icon
 * used in two groups needs a picture for each colour, as 'heart' does in pink and blue.
 * menuEntries() passes three arguments, which leaves its entries with 'navigate'; another
 * open_type takes a direct call with the fourth.
 */
export const menuEntry = (name: string, icon: string, link_url: string, open_type = 'navigate') => ({
  name,
  icon_url: img(`icon/${icon}`),
  link_url,
  open_type,
})
/** Entries about one subject share its colour. */
const menuEntries = (colour: string, entries: [name: string, icon: string, url: string][]) =>
  entries.map(([name, icon, url]) => menuEntry(name, `${icon}-${colour}`, url))

/**
 * Each name is both a key of commonImg.blindBox and a file name, capitals included: 'SP' leads to
 * /img/tier/SP.png. The tiers are spread into that object first, then the play types, then the
 * fixed keys, and a later key replaces an earlier one of the same name. A tier called 'top' or
 * 'empty' would therefore lose its picture to the fixed entry.
 */
const tiers = ['SP', 'A', 'B', 'C', 'D', 'First', 'Last', 'LastLast', 'Flast', 'LLast', 'Max', 'Happy', 'Safety', 'SSR', 'UR']

/** The words on the badge of a play type. */
const plays = {
  yifanshang: '一番赏',
  shuangsuiji: '双随机',
  vexobanshang: '排队赏',
  jifenshang: '积分赏',
  dansuiji: '倍开箱',
  sansuiji: '三随机',
  feiqiu: '飞球赏',
  suijibaotao: '随机包套',
  suijifeiqiu: '随机飞球',
  infinite: '无限赏',
  gashapon: '扭蛋机',
  dong: '洞洞乐',
  fanfanle: '翻翻乐',
}

/**
 * Each name becomes an entry of funcSetting with appStatus 1, in this order: 'guzi' turns into {
 * name: 'guzi', appStatus: 1 }. Taking a name out removes its entry altogether instead of setting
 * its status to 0.
 */
const features = [
  'newTrailer',
  'guzi',
  'cards',
  'calendar',
  'rollroom',
  'vexoShopping',
  'jd',
  'tianmaoAdvance',
  'advanceBuy',
  'jdJinjieCoupon',
  'bagDelivery',
  'advanced',
]

/**
 * Used both as contact_tel and as the number behind the phone button of the quick navigation, so
 * the two can't drift apart. It is text because of its hyphens.
 */
const HOTLINE = '400-800-2026'

/** What the mall's owner has set up. */
export function createSettings(): MallConfig {
  // Several values stand here under two spellings, such as is_use_stock and isUseStock,
  // sell_out_pic and sellOutPic, or plugins_out and pluginsOut; change both together, or readers
  // of one key will disagree with readers of the other. Flags are partly numbers and partly text
  // ('1'), which matters to a strict comparison. invite_banner is a JSON text, not a list, and has
  // to be parsed before use. The score pictures come from flatMap, which gives two pairs for each
  // grade: grade 2 yields score_2 and score_2_active.
  return {
    mallSetting: {
      name: 'vexo购',
      shareTitle: '一起来开盒，看看谁的手气好',
      sharePic: img('banner/share'),
      isMustLogin: '1',
      isMobileAuth: 1,
      contact_tel: HOTLINE,
      good_negotiable: ['contact_tel', 'contact_web'],
      is_comment: 1,
      is_remind_sell_time: 1,
      is_show_goods_name: 1,
      is_show_sales_num: 1,
      is_use_stock: 1,
      isUseStock: 1,
      sell_out_pic: img('stamp/已售罄'),
      sellOutPic: img('stamp/已售罄'),
      show_contact_type: 2,
      is_show_stock: 1,
      isShowStock: 1,
      is_show_cart: 1,
      is_show_cart_fly: 1,
      is_show_hot_goods: 1,
      is_show_score_top: 1,
      is_goods_video: 0,
      is_list_underline_price: 1,
      is_show_super_vip: '1',
      is_show_normal_vip: '1',
      web_service_url: 'https://kefu.vexo.example/chat?visiter_id=&visiter_name=&avatar=',
      quick_navigation: {
        navSwitch: 1,
        navStyle: 1,
        openedPicUrl: img('icon/menu-round'),
        closedPicUrl: img('icon/close-round'),
        home: { opened: 1, name: '首页', picUrl: img('icon/home-round'), open_type: 'reLaunch', link_url: '/pages/home/index' },
        customerService: {
          opened: 1,
          name: '客服',
          picUrl: img('icon/service-round'),
          open_type: 'navigate',
          link_url: '/pages/customer/index',
        },
        tel: { opened: 1, name: '电话', picUrl: img('icon/phone-round'), open_type: 'tel', number: HOTLINE },
      },
      webSocketUrl: '/live',
      webApiUrl: '/api/',
    },
    commonImg: {
      blindBox: {
        ...Object.fromEntries(tiers.map((tier) => [tier, img(`tier/${tier}`)])),
        ...Object.fromEntries(Object.entries(plays).map(([play, words]) => [play, img(`badge/${words}`)])),
        emptyLoad: img('blind-box/load'),
        empty: img('empty/box'),
        addNew: img('blind-box/new'),
        top: img('new-home/stage'),
        top1: img('medal/1'),
        top2: img('medal/2'),
        top3: img('medal/3'),
        emptyPage: img('empty/box'),
        newProductTop: img('banner/forecast-16'),
        newBox: img('tab/新品上架'),
        newBoxOn: img('tab/新品上架-active'),
        dailyAddBox: img('tab/每日加箱'),
        dailyAddBoxOn: img('tab/每日加箱-active'),
        replenishmentBox: img('tab/补箱预告'),
        replenishmentBoxOn: img('tab/补箱预告-active'),
      },
      common: { userDefaultAvatar: img('avatar/guest') },
      mall: {
        binding: img('prompt/phone'),
        order: { statusBar: img('order/status-bar') },
        order_pay_success: img('order/paid'),
        ...Object.fromEntries(
          [1, 2, 3].flatMap((grade) => [
            [`score_${grade}`, img(`order/score-${grade}`)],
            [`score_${grade}_active`, img(`order/score-${grade}-active`)],
          ]),
        ),
        plugins_out: img('stamp/已售罄'),
        pluginsOut: img('stamp/已售罄'),
        book_out: img('stamp/已订完'),
      },
      cats: { cats: img('icon/cart-light') },
      goods: {},
      coupon: {
        couponEnabled: img('coupon/on'),
        couponDisabled: img('coupon/off'),
        getCouponTitle: img('prompt/gains'),
        getCouponShare: img('prompt/gains'),
        getCouponReceive: img('prompt/gains'),
        getCouponAward: img('prompt/gains'),
      },
      poster: {},
      sph: { loading: img('prompt/waiting') },
      loading: img('prompt/waiting'),
      vip_card: {},
      app_admin: {
        bg: img('desk/head'),
        detail_bg: img('desk/head'),
        line: img('desk/line'),
        order: img('icon/order-round'),
        cash: img('icon/wallet-round'),
        user: img('icon/mine-round'),
        refund: img('icon/refresh-round'),
        review: img('icon/edit-round'),
        comment: img('icon/message-round'),
        no_order: img('empty/order'),
        no_goods: img('empty/cart'),
        no_message: img('empty/box'),
      },
      orderSubmit: { couponBg: img('coupon/on'), couponBgDisable: img('coupon/off') },
    },
    navbar: {
      navs: [
        tab('/pages/home/index', '首页', 'home'),
        tab('/pages/cats/cats', '商城', 'mall'),
        tab('/pages/index/index', '抽赏', 'draw-round'),
        tab('/plugins/blind_box/bag/bag?type=XH', '赏袋', 'bag'),
        tab('/pages/user-center/user-center', '我的', 'mine'),
      ],
    },
    theme_color: defaultTheme,
    authPage: {
      picUrl: img('prompt/login'),
      hotspot: { left: 85, top: 500, width: 480, height: 90 },
      hotspotCancel: { left: 225, top: 600, width: 200, height: 80 },
    },
    cat_style: { cat_style: '10' },
    plugin: { vip_card: { setting: { background: '#f7f7f7' } }, integral_mall: {}, pond: { appImage: {} } },
    user_center: {
      is_menu_status: 1,
      menu_style: '2',
      menus: [
        // What changes every day comes first, what is needed once in a while last.
        ...menuEntries('gold', [
          ['每日签到', 'calendar', '/plugins/check_in/index/index'],
          ['每日任务', 'edit', '/plugins/daily_tasks/index'],
          ['福利时刻', 'gift', '/plugins/roll-room/index/index'],
          ['九宫格抽奖', 'draw', '/plugins/pond/index/index?activity_id=1'],
          ['答题挑战', 'bulb', '/plugins/daily_tasks/answers-challenge/answers-challenge'],
          ['养成活动', 'sprout', '/plugins/nurture/index?id=1'],
          ['小游戏', 'joystick', '/plugins/roll-room/web-games/web-games'],
          ['流水抽奖', 'chart', '/plugins/rollover/todayRollover/todayRollover'],
        ]),
        ...menuEntries('violet', [
          ['赏袋', 'bag', '/plugins/blind_box/bag/bag?type=XH'],
          ['抽赏记录', 'record', '/plugins/blind_box/lottery/record'],
          ['合成器', 'flask', '/plugins/synthesizer/index'],
          ['箱子收藏', 'star', '/plugins/blind_box/collect/collect_content'],
          ['新品预告', 'camera', '/plugins/blind_box/new-product/new-product-forecast?type=0'],
          ['排行榜', 'trophy', '/plugins/blind_box/top/top?name=欧皇抽赏榜&AccumulatedPlay=1&play_time=2026-01-01,2099-12-31'],
        ]),
        ...menuEntries('pink', [
          ['我的优惠券', 'coupon', '/pages/coupon/couponCards/couponCards'],
          ['会员卡包', 'card', '/pages/coupon/vipCards/vipCards'],
          ['权益中心', 'heart', '/plugins/benefitCenter/index/index'],
          ['升级会员', 'crown', '/pages/member/upgrade/upgrade'],
          ['亏损补偿', 'shield', '/pages/user-center/claims-compensation/claims-compensation'],
        ]),
        ...menuEntries('green', [
          ['邀请好友', 'share', '/plugins/invite_new/index'],
          ['红包墙', 'packet', '/plugins/fission/index/index'],
          ['邀请码', 'hash', '/plugins/anchor_invite/index'],
        ]),
        ...menuEntries('blue', [
          ['我的收藏', 'heart', '/plugins/jingdong/vexo-shopping-collection/vexo-shopping-collection'],
          ['退款售后', 'refresh', '/pages/order/refund/index'],
          ['收货地址', 'address', '/pages/address/address'],
          ['附近门店', 'mall', '/pages/store/store'],
          ['通知中心', 'bell', '/pages/user-center/user-message/user-message'],
          ['公告', 'horn', '/pages/article/article-list/article-list'],
          ['帮助与反馈', 'help', '/plugins/user_feature_feedback/feedback_and_help/feedback_and_help'],
          ['购买协议', 'rules', '/plugins/blind_box/user-rule/user-rule'],
          ['更多设置', 'settings', '/pages/user-center/settings/settings'],
        ]),
      ],
      invite_banner: JSON.stringify([
        banner('invitation', '/plugins/invite_new/index'),
        banner('friends', '', 'share'),
        banner('newcomer', '/plugins/blind_box/lottery/lottery?series_id=1&box_id='),
      ]),
    },
    funcSetting: features.map((name) => ({ name, appStatus: 1 })),
  }
}
