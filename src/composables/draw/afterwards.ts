import { watch } from 'vue'

/** What would give a prize away, or pass unseen behind it, happens once the draw is over, in its order. */
export function useAfterwards(isDrawing: () => boolean) {
  const waiting: (() => void)[] = []
  const whenSeen = (act: () => void): void => {
    if (isDrawing()) waiting.push(act)
    else act()
  }
  watch(isDrawing, (drawing) => {
    if (!drawing) for (const act of waiting.splice(0)) act()
  })
  return { whenSeen, untilSeen: () => new Promise<void>(whenSeen) }
}
