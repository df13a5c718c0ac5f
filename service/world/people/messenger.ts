/** What people send to each other outside the app. */
export function createMessenger() {
  const listeners = new Set<(link: string) => void>()
  return {
    /** A page of the app goes to friends. */
    send(link: string): void {
      for (const tell of listeners) tell(link)
    },
    onSent: (listener: (link: string) => void) => void listeners.add(listener),
  }
}
