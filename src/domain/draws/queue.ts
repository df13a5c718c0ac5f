/** How somebody stands in the queue of a box. */
export const standings = { none: -1, left: 0, turn: 1, waiting: 2 } as const

/** Somebody's place in the queue of a box; `time` are the seconds that are left of their turn. */
export interface QueuePlace {
  series_name: string
  play_id: number
  queue_id: number
  queue_status: number
  queue_num: number
  time: number
  /** 1: whoever had the box before may still pay for it. */
  is_paying: number
}

/** What comes of asking for one: the place, or where the person waits already. */
export type JoinedQueue =
  ({ user_is_exist_temp: 0 } & QueuePlace) | { user_is_exist_temp: 1; series_name: string; box_id: number }

/** Whether a box can be locked, and who has. */
export interface BoxLock {
  is_open_lock_box: number
  can_use_lock_box: number
  /** `is_locking` 1: the person who asks. */
  lock_user_current: { is_locking: number; time_current_remain: number } | ''
  lock_box_tips: string
}
