import type { PosterPart } from '../../../src/domain/poster'
import type { Account } from '../people/accounts'
import { keepLatest } from '../people/limits'
import { newSecret } from '../secrets'

interface Poster {
  by?: Account
  parts: PosterPart[]
}

/** Somebody looks at one, and perhaps goes back to another; strangers share theirs. */
const MOST_OF_ONE = 20
const MOST_OF_STRANGERS = 1000
const MOST_DRAWN = 20

/** Posters that were asked for, by the address of their picture. */
export class Posters extends Map<string, Poster> {
  private readonly drawn = new Map<string, Promise<string>>()

  add(poster: Poster): string {
    const address = `/img/poster/${newSecret()}.png`
    this.set(address, poster)
    keepLatest(this, poster.by ? MOST_OF_ONE : MOST_OF_STRANGERS, ({ by }) => by === poster.by)
    return address
  }

  forget(person: Account): void {
    for (const [address, { by }] of this) if (by === person) this.delete(address)
  }

  /** Drawn once, however many look at it. */
  picture(address: string, draw: (parts: PosterPart[]) => Promise<string>): Promise<string> | undefined {
    const poster = this.get(address)
    if (!poster) return undefined
    const picture = this.drawn.get(address) ?? draw(poster.parts)
    this.drawn.set(address, picture)
    keepLatest(this.drawn, MOST_DRAWN)
    return picture
  }

  override delete(address: string): boolean {
    this.drawn.delete(address)
    return super.delete(address)
  }
}
