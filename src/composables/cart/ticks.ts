import { computed, ref } from 'vue'
import { inYuan, toCents } from '@/domain/money'

/** What every cart knows of its lines, in whichever words its servers use. */
export interface CartItem {
  id: string
  picture: string
  name: string
  /** The chosen options, in words. */
  style?: string
  price: number | string
  count: number
}

export interface Ticks<Line> {
  isTicked(line: Line): boolean
  readonly ticked: Line[]
  /** The mark of the whole cart. */
  readonly isAllTicked: boolean
  /** Of what is ticked: pieces, and their price in yuan. */
  readonly pieces: number
  readonly total: string
  /** Ticks a line or takes its tick back; the others stay as they are. */
  toggle(line: Line): void
  toggleAll(): void
  /** Several lines at once, such as those of one shop. */
  set(lines: Line[], on: boolean): void
  clear(): void
  /** The mark goes, the lines keep their ticks. */
  unmark(): void
}

/** Which lines of a cart are meant. `isWhole` says whether the cart has no further lines than these. */
export function useTicks<Line>(lines: () => Line[], read: (line: Line) => CartItem, isWhole = () => true): Ticks<Line> {
  const ids = ref(new Set<string>())
  const marked = ref(false)
  const isTicked = (line: Line) => ids.value.has(read(line).id)
  const ticked = computed(() => lines().filter(isTicked))
  // Lines may have come since.
  const isAllTicked = computed(() => marked.value && lines().every(isTicked))
  const items = computed(() => ticked.value.map(read).filter(({ count }) => count > 0))
  const set = (some: Line[], on: boolean) => {
    for (const line of some) {
      if (on) ids.value.add(read(line).id)
      else ids.value.delete(read(line).id)
    }
    marked.value = isWhole() && lines().length > 0 && lines().every(isTicked)
  }

  return {
    isTicked,
    get ticked() {
      return ticked.value
    },
    get isAllTicked() {
      return isAllTicked.value
    },
    get pieces() {
      return items.value.reduce((sum, { count }) => sum + count, 0)
    },
    get total() {
      return inYuan(items.value.reduce((sum, { price, count }) => sum + (toCents(price) || 0) * count, 0))
    },
    set,
    toggle: (line) => set([line], !isTicked(line)),
    toggleAll() {
      const on = !isAllTicked.value
      set(lines(), on)
      marked.value = on
    },
    clear() {
      ids.value.clear()
      marked.value = false
    },
    unmark() {
      marked.value = false
    },
  }
}
