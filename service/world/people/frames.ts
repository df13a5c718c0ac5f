import { refuse } from '../refusal'
import type { Account } from './accounts'

/** A picture to be worn around the avatar. */
export interface Frame {
  id: number
  picture: string
}

/** What the frames show, as the pictures know them. */
export type FrameLook = 'blossom' | 'clouds' | 'stars' | 'ears' | 'crown' | 'flame'

export const framePicture = (look: FrameLook): string => `/img/frame/${look}.png`

/** The frames that people own. Everybody sees the one that is worn. */
export function createFrames(collector: Account) {
  const owned = new Map<Account, Frame[]>()
  let lastId = 0
  const of = (person: Account): readonly Frame[] => owned.get(person) ?? []

  /** Nobody has one twice. */
  function give(person: Account, look: FrameLook): void {
    const picture = framePicture(look)
    if (!of(person).some((frame) => frame.picture === picture)) owned.set(person, [...of(person), { id: ++lastId, picture }])
  }
  give(collector, 'blossom')
  give(collector, 'ears')

  return {
    of,
    give,
    /** One at a time: the old one comes off. */
    wear(person: Account, id: number): void {
      person.headFrame = (of(person).find((frame) => frame.id === id) ?? refuse('您还没有该头像挂件')).picture
    },
    takeOff(person: Account, id: number): void {
      if (of(person).some((frame) => frame.id === id && frame.picture === person.headFrame)) person.headFrame = ''
    },
    forget: (person: Account): void => void owned.delete(person),
  }
}

export type Frames = ReturnType<typeof createFrames>
