import { usePagedList, type PagedList, type PagedListOptions } from '@/composables/asking/paged-list'
import { api } from '@/core/asking/api'
import { obtain } from '@/core/asking/request'
import type { Endpoint } from '@/domain/answers'

/** Somebody's place in the quiz, and what it brings. */
export interface QuizRankEntry {
  rank: number | string
  avatar: string
  nickname: string
  award: string
  num: number | string
}

export interface QuizActivity {
  id: number | string
  /** 1: each question has one right answer. */
  type: number | string
  num: number | string
  /** Minutes for one attempt. */
  limit_time: number | string
  times_per_day: number | string
  /** Attempts made today. */
  joined_num: number | string
  start_date: string
  end_date: string
}

interface Ranks {
  mine: QuizRankEntry[]
  rank: QuizRankEntry[]
  /** Comes with today's ranking. */
  info?: QuizActivity
}

interface Standing {
  mine?: QuizRankEntry
  info?: QuizActivity
}

export const boards = [
  { id: 'qaActivity_preRank', name: '上期排行' },
  { id: 'qaActivity_index', name: '今日排行' },
  { id: 'qaActivity_rank', name: '本期排行' },
] as const
export type Board = (typeof boards)[number]['id']
export const TODAY = 1

export type QuizRanking = PagedList<QuizRankEntry, Board, Standing>

/** How many attempts are left today. */
export const attemptsLeft = ({ times_per_day, joined_num }: QuizActivity): number =>
  Number(times_per_day) - Number(joined_num) || 0

/** A ranking of the quiz, page by page. */
export function useQuizRanking(options?: PagedListOptions<QuizRankEntry>): QuizRanking {
  return usePagedList<QuizRankEntry, Board, Standing>(
    async (page, board) => {
      const url: Endpoint<Ranks, unknown, { page: number; limit: string }> = api.new_integral[board]
      const { data } = await obtain({
        url,
        data: { page, limit: '10' },
        shape: { mine: [], rank: [] },
      })
      return { rows: data.rank, last: !data.rank.length, beside: { mine: data.mine[0], info: data.info } }
    },
    { refusal: 'toast', ...options },
  )
}
