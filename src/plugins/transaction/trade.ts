/** `late` is a refusal that nobody has chosen. */
export const decisions = { accept: 1, refuse: 2, late: 0 } as const

export interface Party {
  id: number
  nickname: string
  avatar: string
}

/** Points that one person offers another for 岚豆. */
export interface PointsTrade {
  id: number
  status: number
  from_user_id: number
  to_user_id: number
  fromUser: Party
  toUser: Party
  created_at: string
  integral: number
  balance: number
  /** Seconds until it is refused by itself. */
  overdue_time: number
}

/** Who stands on the other side of a trade, and whether the person has offered it. */
export function partiesOf({ from_user_id, fromUser, toUser }: PointsTrade, userId: number | string) {
  const isMine = String(from_user_id) === String(userId)
  return { isMine, other: isMine ? toUser : fromUser }
}

export const nameOf = ({ nickname, id }: Party): string => `${nickname}(${id})`
