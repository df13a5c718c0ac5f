export interface Sound {
  /** Music that goes on until it is ended. Where a phone waits for the first touch, so does the music. */
  loop(url: string): Music
}

export interface Music {
  play(): void
  pause(): void
  end(): void
}

export const sound: Sound = {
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
