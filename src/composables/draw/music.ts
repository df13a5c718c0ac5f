import { reactive } from 'vue'
import { useLife } from '@/composables/page/life'
import { useShown } from '@/composables/page/shown'
import { phone } from '@/kit'
import { onPage } from '@/kit/page-hooks'
import type { Music } from '@/kit/sound'

/** The tune of a series. It rests while another page is in front, and ends with its own. */
export function useMusic() {
  const life = useLife()
  const shown = useShown()
  const state = reactive({
    /** The series has one. */
    openBgm: false,
    isDisplayAudio: true,
  })
  let player: Music | undefined

  life.own(() => player?.end())
  onPage('hide', () => player?.pause())

  return reactive({
    state,
    /** What a box answer says of it. */
    follow({ openBgm, voiceUrl }: { openBgm?: number; voiceUrl?: string }): void {
      state.openBgm = Number(openBgm) === 1 && Boolean(voiceUrl)
      if (!state.openBgm || !voiceUrl) return player?.pause()
      player ??= phone.sound.loop(voiceUrl)
      if (state.isDisplayAudio && shown.isShown()) player.play()
    },
    playAudio(): void {
      state.isDisplayAudio = !state.isDisplayAudio
      if (state.isDisplayAudio) player?.play()
      else player?.pause()
    },
  })
}
