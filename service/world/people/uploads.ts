import type { Account } from './accounts'
import { leaveRoom } from './limits'
import { newSecret } from '../secrets'

interface Upload {
  by: Account
  file: Blob
}

/** Pictures that people have sent, by their address. */
export class Uploads extends Map<string, Upload> {
  /** Gives the address at which the picture can be seen. */
  add(by: Account, file: Blob): string {
    // The merchant's are what the shop lives on.
    if (!by.isAdmin) {
      const own = [...this.values()].filter((upload) => upload.by === by)
      leaveRoom('pictures', own.length)
      leaveRoom(
        'pictureBytes',
        own.reduce((sum, upload) => sum + upload.file.size, 0),
        file.size,
      )
    }
    const url = `/img/upload/${newSecret()}.${file.type.slice(6)}`
    this.set(url, { by, file })
    return url
  }
}
