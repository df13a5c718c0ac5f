import { reactive } from 'vue'
import { api } from '@/core/asking/api'
import { need } from '@/core/asking/until-there'
import { visitMiniProgram } from '@/core/mini-program'
import { codes } from '@/domain/api-response'
import { phone } from '@/kit'
import { miniPrograms } from '@/siteinfo'

export interface ModeJump {
  /** The servers let people change over. */
  isShowMode: boolean
  /** The offer to change over is open. */
  isJump: boolean
  /** The offer of the goods program is open, for a series or for its home. */
  isJumpGoods: boolean
  jumpSeriesId: number | string
  playId: number | string
  askMode(): Promise<void>
  /** Opens or closes the offer; who wants to see no more of it changes over at once in place of opening it. */
  jumpShopping(open: boolean): void
  openGoods(series?: { jump_series_id?: number | string; play_id?: number | string }): void
  closeGoods(): void
  /** Takes both offers back. */
  closeAll(): void
}

/** The ways from a page into the other mini programs; `mode-dialogs` shows their offers. */
export function useModeJump(): ModeJump {
  const jump: ModeJump = reactive({
    isShowMode: false,
    isJump: false,
    isJumpGoods: false,
    jumpSeriesId: '',
    playId: '',
    async askMode() {
      jump.isShowMode = (await need({ url: api.index.mode })).code === codes.ok
    },
    jumpShopping(open: boolean) {
      if (open && phone.storage.get('modeAgain')) void visitMiniProgram(miniPrograms.mode, 'pages/index/index')
      else jump.isJump = open
    },
    openGoods({ jump_series_id = '', play_id = '' } = {}) {
      Object.assign(jump, { isJumpGoods: true, jumpSeriesId: jump_series_id, playId: play_id })
    },
    closeGoods() {
      jump.isJumpGoods = false
    },
    closeAll() {
      Object.assign(jump, { isJump: false, isJumpGoods: false, jumpSeriesId: '', playId: '' })
    },
  })
  return jump
}
