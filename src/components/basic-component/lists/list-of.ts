import type { VNode } from 'vue'

/** What a template learns of a component: its props, and what its slot is given. */
export type Drawn<Props, Scope> = VNode & { __ctx?: { props: Props; slots: { default(scope: Scope): unknown } } }

interface Items<Item> {
  items: readonly Item[]
}

/**
 * A list whose slot knows what its items are; a `.vue` file alone can't say so. On a page that has one, what a hook returns
 * needs its type written down: `onBackPress(): boolean`.
 */
export type ListOf<Options = {}> = <Item>(
  props: Options & Items<Item>,
  context?: any,
) => Drawn<Options & Items<Item>, { item: Item; index: number }>
