/** What stands on the banners that lead somewhere: a slogan, and a promise below it. */
export const bannerWords = new Map([
  ['redeem', ['兑好礼', '输入兑换码，惊喜到账']],
  ['codes', ['兑好礼', '有兑换码？来这里']],
  ['check-in', ['每日签到', '连续签到，积分天天涨']],
  ['tasks', ['做任务', '抽赏购物都有奖励']],
  ['nine-grid', ['幸运九宫格', '每天免费转一次']],
  ['quiz', ['答题挑战', '每天三次，积分等你赢']],
  ['turnover', ['流水抽奖', '今天逛一逛，明天有惊喜']],
  ['infinite-turnover', ['无限流水榜', '上榜就有机会，明天开奖']],
  ['tree', ['幸运树', '每天浇浇水，好礼陪你长大']],
  ['games', ['小游戏', '闲下来，玩一局']],
  ['anchor', ['好友邀请码', '填一填，礼券到手']],
  ['invitation', ['邀新有礼', '带上好友，一起领好礼']],
  ['flash-sale', ['限时抢购', '好价不等人，抢完恢复原价']],
  ['partner-advance', ['进阶换好物', '手里的赏品，换成生活好货']],
  ['partner-search', ['背包上新', '轻装出门，装得下所有喜欢']],
  ['red-packets', ['红包墙', '送你一个红包，快来拆']],
  ['spring', ['开盒有惊喜', '每一盒都值得期待']],
  ['newcomer', ['第一次抽赏', '从这一箱开始']],
  ['plush', ['毛绒玩偶', '把可爱带回家']],
  ['cards', ['新品预告', '抢先看看心动款']],
  ['party', ['欢乐模式', '换个地方逛一逛']],
  ['badges', ['谷子专区', '徽章立牌都在这里']],
  ['friends', ['喊上好友', '一起来开箱']],
  ['partner-home', ['品牌精选', '一个牌子，一种生活']],
  ['market-new', ['新品日历', '哪天上新，一看就知道']],
  ['market-gifts', ['送礼首选', '礼盒都替你挑好了']],
])

/** For whoever can't see the picture. */
export const bannerName = (banner: string) => bannerWords.get(banner)?.join(' ') ?? '活动'

/**
 * The name serves twice: as the file name of the picture and as the key to the words above. So
 * 'quiz' gives /img/banner/quiz.png and the name '答题挑战 每天三次，积分等你赢'. A banner without words there
 * still gets its picture address, and is called 活动. The page address is passed on as it is, and
 * opened with 'navigate' unless the caller says otherwise.
 */
export const banner = (name: string, page_url: string, open_type = 'navigate') => ({
  pic_url: `/img/banner/${name}.png`,
  open_type,
  page_url,
  name: bannerName(name),
})
