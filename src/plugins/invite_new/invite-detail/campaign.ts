/*
 * Keeps one invitation campaign together with a person's results in it, and offers the calls that
 * fill them. The campaign goes into a record from which the rewards and the rebate flag are
 * computed, so these follow when it is loaded anew. Results stay undefined until their first good
 * answer, which lets a page tell unknown from zero. The calls don't wait for one another and can
 * be made in any order.
 */
import { computed, reactive } from 'vue'
import { useRecord } from '@/composables/asking/record'
import { api } from '@/core/asking/api'
import { request } from '@/core/asking/request'
import { need } from '@/core/asking/until-there'
import type { Endpoint } from '@/domain/answers'
import { codes, type ApiResponse } from '@/domain/api-response'
import {
  readReward,
  summaryOf,
  type InvitationReward,
  type InviteSummary,
  type InviteTheme,
  type RebateRecord,
} from '@/domain/campaigns/invitation'
import { is, type Flag } from '@/domain/flags'

interface InviteDetail {
  receive_type: Flag
  start_time: string
  end_time: string
  status: Flag
  new_reward: unknown
  new_eward_type: Flag
  recommend_reward: unknown
  recommend_eward_type: Flag
  /** 0: friends' draws bring points. */
  rebate_switch: Flag
  discount: number | string
  profit_time: number | string
}

export interface RebateAnswer {
  data: RebateRecord[]
  count: number | string
}

/** One invitation campaign, and what the person has got out of it. */
export function useCampaign() {
  const detail = useRecord<InviteDetail & { theme: Partial<InviteTheme> }>({ refusal: 'silent' })
  const own = reactive({
    /** Nothing until it is known. */
    summary: undefined as InviteSummary | undefined,
    rebates: undefined as RebateAnswer | undefined,
    pic_url: '',
  })

  /** Leaves what is shown as it is when the servers keep something back. */
  async function ask<Data, Beside>(
    url: Endpoint<Data, Beside, { invite_id: string }, 'POST'>,
    invite_id: string,
    keep: (answer: ApiResponse<Data, Beside>) => void,
  ): Promise<void> {
    // The refused answer is dropped without a word, so `keep` can rely on the code being ok.
    const answer = await need({ url, method: 'POST', data: { invite_id } })
    if (answer.code === codes.ok) keep(answer)
  }

  // hasRebate asks for a loaded campaign as well, so nothing is promised before the flag is known;
  // a flag of 0 is what switches rebates on.
  return reactive({
    detail,
    own,
    inviterReward: computed((): InvitationReward =>
      readReward(detail.value?.recommend_eward_type, detail.value?.recommend_reward),
    ),
    newcomerReward: computed((): InvitationReward => readReward(detail.value?.new_eward_type, detail.value?.new_reward)),
    hasRebate: computed(() => Boolean(detail.value) && is(detail.value?.rebate_switch, 0)),

    // The theme stands beside the data in the answer, so it is merged in here; without one it is
    // an empty object and can be read all the same.
    getInviteDetail: (invite_id: string) =>
      detail.take(
        request({
          url: api.invite_new.invite_detail,
          method: 'POST',
          data: { invite_id },
          shape: { start_time: '', end_time: '' },
        }),
        (answer) => ({ ...answer.data, theme: answer.bg_config ?? {} }),
      ),
    getInvitaData: (invite_id: string) =>
      ask(api.invite_new.invite_data, invite_id, ({ data }) => {
        // Something other than a list counts as no invitations. The summary is then known, unlike
        // the undefined of the beginning.
        own.summary = summaryOf(Array.isArray(data) ? data : [])
      }),
    // The count comes beside the data and is 0 when it is left out.
    getInviteProfitData: (invite_id: string) =>
      ask(api.invite_new.invite_profit_data, invite_id, ({ data, count = 0 }) => {
        own.rebates = { data: Array.isArray(data) ? data : [], count }
      }),
    /** Rejects when it got lost. */
    async loadPoster(invite_id: string, appid: string): Promise<void> {
      // Uses request() and not need() as the others here do, so that the page learns of a lost
      // answer and can offer another try. A refusal leaves the picture as it was, and an answer
      // without one empties it.
      const { code, data } = await request({ url: api.invite_new.invite_poster, method: 'POST', data: { invite_id, appid } })
      if (code === codes.ok) own.pic_url = data?.pic_url ?? ''
    },
  })
}
