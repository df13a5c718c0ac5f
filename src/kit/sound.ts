export interface Sound {
  /** Plays a sound once; a phone that does not let the app play stays silent. */
  play(url: string): void
  stop(): void
  /** Music that goes on until it is ended. Where a phone waits for the first touch, so does the music. */
  loop(url: string): Music
}

export interface Music {
  play(): void
  pause(): void
  end(): void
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
  loop(url) {
    const player = Object.assign(new Audio(url), { loop: true })
    const play = () => void player.play().catch(({ name }) => name === 'NotAllowedError' && waitForTouch())
    const waitForTouch = () => addEventListener('pointerup', play, { once: true })
    const pause = () => {
      removeEventListener('pointerup', play)
      player.pause()
    }
    return {
      play,
      pause,
      end() {
        pause()
        player.removeAttribute('src')
        player.load()
      },
    }
  },
}
