export interface Sound {
  /** Plays a sound once; a phone that does not let the app play stays silent. */
  play(url: string): void
  stop(): void
}

let playing: HTMLAudioElement | undefined

export const sound: Sound = {
  play(url) {
    sound.stop()
    playing = new Audio(url)
    playing.play().catch(() => {})
  },
  stop() {
    playing?.pause()
    playing = undefined
  },
}
