/*
 * Makes four components that draw GoodsPoster in a fixed layout. Each spreads the given form into
 * a new one and sets its own style last, so it wins over the chosen style and the caller's form
 * stays as it was.
 */
import { h, type FunctionalComponent } from 'vue'
import type { PosterForm, PosterInfo } from '@/domain/poster'
import GoodsPoster from './goods-poster.vue'

interface LayoutProps {
  info: PosterInfo
  form: PosterForm
  multiple?: number
}

function layout(style: number): FunctionalComponent<LayoutProps> {
  const component: FunctionalComponent<LayoutProps> = (props) => h(GoodsPoster, { ...props, form: { ...props.form, style } })
  component.props = ['info', 'form', 'multiple']
  return component
}

/** The poster in one of its layouts, whatever the chosen one. */
export const AppGoodsPosterOne = layout(1)
export const AppGoodsPosterTwo = layout(2)
export const AppGoodsPosterThree = layout(3)
export const AppGoodsPosterFour = layout(4)
