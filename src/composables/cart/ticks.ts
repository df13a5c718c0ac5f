import { computed, ref } from 'vue'
import { inYuan, toCents } from '@/domain/money/money'

/** What every cart knows of its lines, in whichever words its servers use. */
export interface CartItem {
  id: string
  picture: string
  name: string
  /** The chosen options, in words. */
  style?: string
  price: number | string
  count: number
  /** Fewer can't be ordered. */
  least?: number
  /** Why it can't be ordered as it stands. */
  trouble?: string
}

export interface Ticks<Line> {
  /** Lines are being removed: then everything can be ticked, otherwise only what can be ordered. */
  editing: boolean
  isOpen(line: Line): boolean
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
  const editing = ref(false)
  const isOpen = (line: Line) => editing.value || !read(line).trouble
  const isTicked = (line: Line) => ids.value.has(read(line).id) && isOpen(line)
  const ticked = computed(() => lines().filter(isTicked))
  const isWholeTicked = () => ticked.value.length > 0 && ticked.value.length === lines().filter(isOpen).length
  // Lines may have come since.
  const isAllTicked = computed(() => marked.value && isWholeTicked())
  const items = computed(() => ticked.value.map(read).filter(({ count }) => count > 0))
  const set = (some: Line[], on: boolean) => {
    for (const line of some) {
      if (!on) ids.value.delete(read(line).id)
      else if (isOpen(line)) ids.value.add(read(line).id)
    }
    marked.value = isWhole() && isWholeTicked()
  }

  return {
    get editing() {
      return editing.value
    },
    set editing(on) {
      editing.value = on
    },
    isOpen,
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
