/*
 * Plays the red packet campaign from both sides: the friend who follows an invitation, and the
 * collector who sends it and unlocks rewards. Each test acts through the page's visible texts,
 * then checks the simulated world or the recorded requests. Some change the world directly, to put
 * the page in a state that it has not heard of yet.
 */
import { expect, test } from 'vitest'
import { letCrowdPlay } from '../../../../service/busy/campaigns'
import { visit } from '../../../../tests/visit'

const PAGE = '/plugins/fission/index/index'

test('a friend who has never been here logs in, comes back, and opens the packet that was sent', async () => {
  // Without `as` the visitor is not logged in, so the tap on the packet leads through the login.
  // The address carries the campaign and the inviter, and both must survive that detour.
  const phone = await visit(`${PAGE}?activity_id=1&invite_user_id=10001`)
  await phone.sees('盲盒收藏家 送你一个红包')
  await phone.tap(/送你一个红包/)
  await phone.tap('立即登录')
  await phone.tap('其他号码登录')
  await phone.tap('同意协议')
  await phone.type('请输入手机号', '13911112222')
  await phone.tap('获取验证码')
  await phone.type('请输入验证码', '123456')
  await phone.tap('立即登录/注册')
  await phone.arrives(PAGE)
  await phone.tap(/送你一个红包/)
  await phone.tapsAgain()
  await phone.sees('恭喜您获得盲盒收藏家 分享的红包')
  const { accounts, redPackets } = phone.world
  const friends = redPackets.friendsOf(accounts.all[0], redPackets.campaign(1))
  expect(friends.map(({ person }) => person.mobile)).toEqual(['13911112222'])
  // The same endpoint also loads the wall, so only requests with `is_open` count as opening the
  // packet. There must be one, although the packet was tapped before the login and again after it.
  expect(phone.asked('fission.activity').filter(({ is_open }) => is_open)).toHaveLength(1)
})

test('a card that is sent brings a friend, and the friend a packet', async () => {
  const phone = await visit(PAGE, { as: 'collector', world: letCrowdPlay })
  const [person] = phone.world.accounts.all
  await phone.tap(/有一个红包待领取/)
  await phone.sees('查看我的红包墙')
  // One answer of this endpoint is lost just before the wall is shown. The wall must still come up
  // with the packet marked as received.
  phone.behaves('fission.activity', 'lost', 1)
  await phone.tap('查看我的红包墙')
  await phone.sees('已领取')
  await phone.misses('红包待领取')
  await phone.tap('1人解锁')
  await phone.sees('——再邀请1人——')
  await phone.tap('发给好友')
  await phone.tap('发送')
  await phone.sees('已成功邀请1人')
  // The points are copied before the unlocking, because `person.purse` is live. The difference of
  // 100 then belongs to this reward alone, and the single `fission.unite` request shows that the
  // further tap paid nothing more.
  const { points } = person.purse
  await phone.tap('可解锁')
  await phone.tapsAgain()
  await phone.sees('获得100积分')
  expect([person.purse.points - points, phone.asked('fission.unite').length]).toEqual([100, 1])
  await phone.tap('去看看')
  await phone.arrives('/pages/user-center/integral-detail/integral-detail')
})

test('a packet that another phone has opened no longer waits', async () => {
  const phone = await visit(PAGE, { as: 'collector' })
  await phone.sees('你有一个红包待领取')
  const { accounts, redPackets } = phone.world
  // Joining in the world leaves the open page unaware, so it still offers the packet. The tap is
  // then refused, and the wall is shown as it now stands.
  redPackets.join(accounts.all[0], redPackets.campaign(1))
  await phone.tap(/有一个红包待领取/)
  await phone.sees('您已领取过该红包')
  await phone.misses('红包待领取')
  await phone.sees('商城岚豆')
})

test('who sends nothing after all stays where they are; a poster gives way to the sheet it came from', async () => {
  const phone = await visit(PAGE, { as: 'collector' })
  await phone.tap(/有一个红包待领取/)
  await phone.tap('查看我的红包墙')
  await phone.tap('去邀请')
  await phone.sees('限定款大号公仔')
  await phone.tap('发给好友')
  await phone.tap('取消')
  // Cancelling is a choice and no failure, so the message that sharing is impossible must not
  // appear.
  expect(phone.text()).not.toContain('暂时无法分享')
  await phone.tap('生成海报')
  await phone.sees('保存图片')
  await phone.tap('关闭')
  await phone.sees('——再邀请9人——')
})

test('a campaign that has ended says so at every tap, and one that is gone offers nothing', async () => {
  const ended = await visit(PAGE, {
    as: 'collector',
    world: ({ accounts, redPackets }) => {
      const campaign = redPackets.campaign(1)
      redPackets.join(accounts.all[0], campaign)
      // An end at moment 0 lies long in the past. The person joins first, so this is the case of
      // somebody who already has a wall.
      campaign.to = 0
    },
  })
  await ended.sees('温馨提示 活动已结束')
  expect(ended.text()).toContain('好友红包墙 活动已结束')
  await ended.tap('我知道了')

  const gone = await visit(`${PAGE}?activity_id=99`, { as: 'collector' })
  await gone.sees('活动不存在或已结束')
  expect(gone.text()).not.toContain('分享好友领红包')
})
