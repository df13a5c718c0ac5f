import { newSecret } from '../secrets'
import type { Account, createAccounts } from './accounts'
import { leaveRoom } from './limits'
import type { People } from './people'

type Accounts = Pick<ReturnType<typeof createAccounts>, 'all'>

interface Upload {
  by: Account
  file: Blob
  /** Width times height. */
  points: number
}

/** Of all together: of new phone numbers, too, there is no end. In bytes. */
const MOST_OF_ALL = 1024 ** 3

const bytesOf = (uploads: readonly Pick<Upload, 'file'>[]) => uploads.reduce((sum, { file }) => sum + file.size, 0)

/** Pictures that people have sent, by their address. */
export class Uploads extends Map<string, Upload> {
  readonly #people: People
  readonly #accounts: Accounts

  constructor(people: People, accounts: Accounts) {
    super()
    this.#people = people
    this.#accounts = accounts
  }

  /** The merchant's are what the shop lives on; everybody else's have an end, whichever account they come with. */
  #leaveRoom(by: Account, { size }: Blob): void {
    const people = this.#people
    const all = [...this.values()].filter((upload) => !upload.by.isAdmin)
    const own = all.filter((upload) => people.isSame(upload.by, by))
    leaveRoom('pictures', own.length)
    leaveRoom('pictureBytes', bytesOf(own), size)
    if (people.isKnown(by)) return
    const strangers = all.filter((upload) => !people.isKnown(upload.by))
    leaveRoom('pictureBytesOfStrangers', bytesOf(strangers), size)
  }

  /** Whoever has sent most loses their oldest, so that there is room for everybody else's. */
  #makeRoom(): void {
    const all = [...this].flatMap(([address, { by, file }]) => (by.isAdmin ? [] : { address, person: by, file }))
    if (bytesOf(all) <= MOST_OF_ALL) return
    const [heaviest] = this.#people.ofEach(all).sort((one, other) => bytesOf(other) - bytesOf(one))
    this.delete(heaviest[0].address)
    this.#makeRoom()
  }

  /** Gives the address at which the picture can be seen. */
  add(by: Account, file: Blob, points = 0): string {
    if (!by.isAdmin) this.#leaveRoom(by, file)
    const url = `/img/upload/${newSecret()}.${file.type.slice(6)}`
    this.set(url, { by, file, points })
    this.#makeRoom()
    return url
  }
  /** The pictures of the shop stay with whoever runs it now. */
  forget(person: Account): void {
    const heir = person.isAdmin && this.#accounts.all.find((other) => other.isAdmin && other !== person)
    for (const [address, upload] of this) {
      if (upload.by !== person) continue
      if (heir && address !== person.avatar) this.set(address, { ...upload, by: heir })
      else this.delete(address)
    }
  }
}
