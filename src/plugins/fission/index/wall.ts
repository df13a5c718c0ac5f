/*
 * Keeps the state of one person's red packet wall and the requests that change it. `open` fetches
 * the settings and then the wall; `claim` opens the first packet and `unite` collects a reward. A
 * refusal of either action loads the wall again, so the page returns to what the servers know.
 * `load` also stores the ids that later requests send, and passes messages on through `onNotice`.
 */
import { reactive } from 'vue'
import { useAction } from '@/composables/asking/action'
import { useRecord } from '@/composables/asking/record'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { request } from '@/core/asking/request'
import type { DataOf } from '@/domain/answers'
import type { ApiResponse } from '@/domain/api-response'
import { shortAmount, type FissionReward, type FissionRewardLog, type Invitee } from '@/domain/campaigns/red-packet'
import type { Flag } from '@/domain/flags'
import { phone } from '@/kit'

export type FissionSetting = DataOf<'fission.setting'>

export interface FissionActivity {
  id: number | string
  name: string
  start_time: string
  end_time: string
  /** Places on a wall, the person's own among them. */
  number: number | string
  /** 1: with rewards on the way. */
  style: Flag
  limit_money: number | string
  expire_time: number | string
  rule_title: string
  app_share_title: string
  app_share_pic: string
}

interface FissionWall {
  activity: FissionActivity
  activity_log_id: Flag
  first_rewards: FissionReward
  invite_user?: { avatar: string; nickname: string }
  child_user: Invitee[]
  rewards: FissionReward[]
}

interface WallQuery {
  activity_id: number | string
  invite_user_id: number | string
}

/**
 * The message of an ordinary success. `load` shows any other message that comes with a successful
 * answer, and keeps this one to itself.
 */
const GOOD = '获取成功'
/** With it the servers say that there is no such campaign any more. */
const GONE = 1
const PLAIN = 2

/** One person's wall: its campaign, who has come, and what they have unlocked. */
export function useWall(query: WallQuery, { onNotice }: { onNotice: () => void }) {
  const life = useLife()
  const settings = useRecord<FissionSetting>({ mask: '加载中...' })
  const action = useAction()
  const state = reactive({
    /** Why nothing can be done here, in the servers' words. It stays. */
    msg: '',
    hidesName: false,
    activity_log_id: 0,
    /** Their first packet is open. */
    hasJoined: false,
    contactIndex: 0,
  })
  // Refusals are silent here because `load` reports them itself through `tell`, which also keeps
  // the words in `state.msg`.
  const wall = useRecord<FissionWall>({ refusal: 'silent' })

  function tell(message: string): void {
    state.msg = message
    onNotice()
  }

  async function load(mask?: string): Promise<void> {
    const lower = life.own(phone.feedback.showLoading({ title: mask, mask: true }))
    // `wall.take` hands back only the data, but the code and the message of the answer are needed
    // afterwards, so the whole answer is kept beside it.
    let told: Partial<ApiResponse> = {}
    const question = async () => {
      const asked = request({
        url: api.fission.activity,
        method: 'POST',
        data: query,
        shape: { activity: { id: 0 }, first_rewards: {}, rewards: [{ people_number: 0 }], child_user: [{}] },
      })
      // `finally` lowers the mask whether the request succeeds or fails. Without it a failed
      // request would leave the page covered.
      const answer = await asked.finally(lower)
      told = answer
      return answer
    }
    const found = await wall.take(question)
    if (!found) {
      // No data and no refusal means that the servers have said nothing to pass on, so the state
      // stays as it was.
      if (!wall.refusal) return
      state.hidesName = told.code === GONE
      // A wall loaded earlier stays on the page after a refusal, but loses the style that
      // announces rewards on the way.
      if (wall.value) wall.value.activity.style = PLAIN
      return tell(wall.refusal)
    }
    // This writes into the caller's object. Later loads and claims thus name the campaign that the
    // servers answered with, even if the page was opened with another id or none.
    query.activity_id = found.activity.id
    // Text such as '12' becomes 12; a missing or unreadable id becomes 0, which counts as not
    // joined.
    state.activity_log_id = Number(found.activity_log_id) || 0
    state.hasJoined = state.activity_log_id > 0
    // The amounts are replaced inside the record, each kind by its own rule, so whoever reads the
    // wall gets the shortened form and not the servers' figure.
    found.first_rewards.real_reward = shortAmount.first(found.first_rewards.real_reward)
    for (const friend of found.child_user ?? []) friend.real_reward = shortAmount.friend(friend.real_reward)
    for (const reward of found.rewards) reward.real_reward = shortAmount.tier(reward.real_reward)
    if (told.msg && told.msg !== GOOD) tell(told.msg)
  }

  return {
    state,
    settings,
    wall,
    busy: action.state,
    load,
    // The wall is asked for only once the settings are there; if they fail, `load` never runs.
    async open(): Promise<void> {
      const asked = request({ url: api.fission.setting, shape: { contact_list: [{ name: '' }] } })
      const found = await settings.take(asked)
      if (!found) return
      // Picks one contact at random: with three contacts the index is 0, 1 or 2. An empty list
      // gives 0, which points at no contact.
      state.contactIndex = Math.floor(Math.random() * found.contact_list.length)
      await load('加载中...')
    },

    /** Takes part. Gives what was in the first packet. */
    async claim(): Promise<FissionReward | undefined> {
      // `is_open` is all that sets this request apart from the one in `load`; without it the wall
      // would be fetched and no packet opened.
      const data = { ...query, is_open: 1 }
      const shape = { activity: { id: 0 }, first_rewards: {} } as const
      const answer = await action.send(
        { url: api.fission.activity, method: 'POST', data, shape },
        { mask: '领取中...', onRefused: () => load() },
      )
      if (!answer) return undefined
      state.hasJoined = true
      const { activity, first_rewards, invite_user } = answer.data
      // Only these two parts are taken over. `activity_log_id` is not, so a `load` has to follow
      // before `unite` can send the right one.
      if (wall.value) Object.assign(wall.value, { activity, invite_user })
      return { ...first_rewards, real_reward: shortAmount.claimed(first_rewards.real_reward) }
    },

    async unite({ reward_id }: Pick<FissionReward, 'reward_id'>): Promise<FissionRewardLog | undefined> {
      const data = { activity_log_id: state.activity_log_id, reward_id }
      const answer = await action.send(
        { url: api.fission.unite, method: 'POST', data, shape: { reward: {} } },
        { mask: '领取中...', onRefused: () => load() },
      )
      return answer?.data
    },
  }
}
