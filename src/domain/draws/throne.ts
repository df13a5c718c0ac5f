/** How long somebody has held the box, and what it has brought them. */
export interface Reign {
  user_id?: number
  avatar: string
  nickname: string
  /** In minutes. */
  time: number
  award_amount: number | string
  /** Not 0: they hold it now. */
  be_single_status?: number
  rank: number
}

/** Who holds a box now, an empty list when nobody does, and all who have held it. */
export interface Throne {
  currentBeData: Reign | []
  allBeUser: Reign[]
}
