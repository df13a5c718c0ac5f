import type { PropType } from 'vue'
import type { BoxSeries } from '@/domain/draws/series'

/** What every list hands to its series cards; the cards show the series alone. */
export const cardProps = {
  ip: { type: Object as PropType<BoxSeries>, default: () => ({}) },
  size: { type: String as PropType<'large' | 'small'>, default: 'large' },
  template_message: { type: [Array, String], default: () => [] },
  type: { type: String, default: '' },
  pageHide: { type: Boolean, default: false },
  showRealNameModal: { type: Boolean, default: false },
}
