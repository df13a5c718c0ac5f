/*
 * Drives the lucky tree through the answers of `task.get_nurture` and through check-ins noted
 * straight in the journal, with the clock moved by hand. Looking is not passive: the first look
 * plants the tree, and later ones record which stage was seen. Looks, waterings and jumps in time
 * therefore have to keep their order.
 */
import { expect, test } from 'vitest'
import { openShop } from '../../test-shop'

const MINUTE = 60_000

test('what somebody does waters the tree, each stage gives its reward once, and the growth is told for a while', async () => {
  const { ask, me, world, time } = openShop()
  const tree = async () => (await ask('task.get_nurture', { id: 1 })).data
  expect(await tree()).toMatchObject({ progress: 0, taskCount: 2, specialEffects: '', treeBg: expect.stringContaining('tree-0') })

  const water = () => world.journal.note(me, 'checkIn', null)
  const before = me.purse.points
  water()
  expect((await tree()).progress).toBe(1)
  water()
  expect(me.purse.points).toBe(before + 50)
  const grown = { treeBg: expect.stringContaining('tree-1'), specialEffects: { stage_pic: expect.stringContaining('tree-0') } }
  expect(await tree()).toMatchObject(grown)
  // The look that finds new growth stores its time, so another within three minutes still tells of
  // stage 0 turning into 1.
  expect(await tree()).toMatchObject(grown)
  time.now += 5 * MINUTE
  expect(await tree()).toMatchObject({ specialEffects: '', progress: 2, taskCount: 6 })

  // With the same mobile this account has its own tree but shares the round, so its text no longer
  // promises the 50 points.
  const as = world.accounts.register({ nickname: '小号', mobile: me.mobile })
  const { content } = (await ask('task.get_nurture', { id: 1 }, { as })).data
  expect(content).toBe('再签到或领取任务奖励2次，小树就会发芽')

  const prizes = world.lottery.bag.lying(me.id).length
  // From 2 waterings to 62, past the last stage at 40: 200 points join the earlier 50, and the
  // surplus brings nothing while the next tree is not due.
  for (let count = 0; count < 60; count++) water()
  expect([me.purse.points - before, world.lottery.bag.lying(me.id).length - prizes]).toEqual([250, 1])
  expect(await tree()).toMatchObject({ progress: 1, taskCount: 1, treeBg: expect.stringContaining('tree-5') })
  expect(world.messages.of(me, 1).filter(({ text }) => text.includes('幸运树'))).toHaveLength(5)
  // Then there is another tree, on the day that was told.
  expect((await tree()).content).toContain('2026-11-30起自动种下新的小树')
  time.now += 60 * 24 * 60 * MINUTE
  expect(await tree()).toMatchObject({ progress: 0, taskCount: 2, treeBg: expect.stringContaining('tree-0') })
  for (const _ of ['once', 'twice']) water()
  expect(me.purse.points).toBe(before + 300)
})

test('a tree waits for its owner until it has borne fruit; the next one is there at once, whoever looks', async () => {
  const { ask, me, world, time } = openShop()
  const tree = async () => (await ask('task.get_nurture', { id: 1 })).data
  await tree()
  const before = me.purse.points
  for (let watered = 0; watered < 39; watered++) {
    // This takes 195 days, yet a tree without fruit has no date for its successor.
    time.now += 5 * 24 * 60 * MINUTE
    world.journal.note(me, 'checkIn', null)
  }
  expect(await tree()).toMatchObject({ progress: 39, taskCount: 40 })
  // The 40th ripens the tree, and with the 60 days long over the next one is planted at once; the
  // other two make it sprout for 50 more points.
  for (const _ of ['the last', 'two for the next one', 'which nobody has seen']) world.journal.note(me, 'checkIn', null)
  expect(me.purse.points).toBe(before + 250 + 50)
  expect(await tree()).toMatchObject({ progress: 2, specialEffects: { stage_pic: expect.stringContaining('tree-5') } })
})
