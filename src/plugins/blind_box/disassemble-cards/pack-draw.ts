import { reactive } from 'vue'
import { useDraw } from '@/composables/draw'
import { useLife } from '@/composables/page/life'
import { isCalm } from '@/kit/motion'

/** From the first tremble of a pack until its cards have risen out of it. */
const OPENING = 1900

/** The draw machine of packs, which are torn open before their cards are turned over. */
export function usePackDraw() {
  const life = useLife()
  const opening = reactive({
    /** How many are being opened. */
    packs: 0,
    skip: () => {},
  })

  const draw = useDraw({
    packs: true,
    async beforeResult({ count }) {
      if (isCalm()) return
      opening.packs = Math.max(1, count)
      await new Promise<void>((resolve) => {
        opening.skip = resolve
        life.after(OPENING, resolve)
      })
      opening.packs = 0
    },
  })
  return { draw, opening }
}
