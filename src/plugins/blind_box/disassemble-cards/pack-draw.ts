import { reactive } from 'vue'
import { bestOf, rankOf } from '@/components/page-component/lottery-result-modal/reveal'
import { useDraw } from '@/composables/draw'
import { useLife } from '@/composables/life'
import { glowColour } from '@/domain/tier'

/** From the first tremble of a pack until its cards have risen out of it. */
const OPENING = 1900

/** The draw machine of packs, which are torn open before their cards are turned over. */
export function usePackDraw() {
  const life = useLife()
  const opening = reactive({
    /** How many are being opened. */
    packs: 0,
    light: undefined as string | undefined,
    skip: () => {},
  })

  const draw = useDraw({
    packs: true,
    async beforeResult({ count }) {
      if (matchMedia('(prefers-reduced-motion: reduce)').matches) return
      const { resultList } = draw.result
      const best = resultList[bestOf(resultList)]
      opening.light = best && rankOf(best) ? glowColour(best.boxShadow) : undefined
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
