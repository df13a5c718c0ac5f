import type { Series } from './draws/series'
import type { Category } from './goods/catalogues'
import type { Goods, GoodsStyle } from './goods/goods'

/** What the merchant can end, or make something else of, while other things hang on it. */
interface Things {
  series: Series
  /**
   * What people can draw of a series changes: so much is left for what was sold in advance, last pieces aside, and so much of that is as
   * it was sold. With nothing said there is enough, and nothing as it was.
   */
  draws: { series: Series; left?: number; asSold?: number }
  category: Category
  goods: Goods
  option: GoodsStyle
}

/** Refuses, in words that name what hangs on the thing, or gives what is to be done for that before the thing ends. */
type Keeper<Thing> = (thing: Thing) => void | (() => void)

/** What ends asks first what hangs on it. Whoever keeps something that does has a word to say here, once for every road on which it ends. */
export function createEndings() {
  const keepers: { [Kind in keyof Things]: Keeper<Things[Kind]>[] } = {
    series: [],
    draws: [],
    category: [],
    goods: [],
    option: [],
  }
  return {
    keep<Kind extends keyof Things>(kind: Kind, keeper: Keeper<Things[Kind]>): void {
      const all: Keeper<Things[Kind]>[] = keepers[kind]
      all.push(keeper)
    },
    /** Asks everybody, and changes nothing. Call what it gives once nothing else can refuse, and right before the thing ends. */
    ask<Kind extends keyof Things>(kind: Kind, thing: Things[Kind]): () => void {
      const all: Keeper<Things[Kind]>[] = keepers[kind]
      const settle = all.flatMap((keeper) => keeper(thing) ?? [])
      return () => settle.forEach((act) => act())
    },
  }
}

export type Endings = ReturnType<typeof createEndings>
