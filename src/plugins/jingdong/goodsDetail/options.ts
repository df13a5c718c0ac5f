import { computed, reactive, ref, shallowRef } from 'vue'
import { tell } from '@/composables/asking/action'
import type { PartnerDimension, PartnerGoods } from '@/domain/goods/partner-goods'
import {
  carriedLabels,
  choiceOf,
  chosenLabels,
  labelKey,
  leadsTo,
  skusOf,
  type PartnerChoice,
} from '@/domain/goods/partner-options'
import { partnerPicture } from '@/siteinfo'

/** A label as the sheet draws it. */
export interface ShownLabel {
  key: string
  name: string
  chosen: boolean
  /** Beside what else is chosen there is none. */
  out: boolean
}

export interface OptionChoice {
  /** Goods that exist and can't be had: sold out, or not brought to the person's area. */
  missing: string[]
  /** How many; while somebody types, the last count that counted. */
  selectionNum: number
  readonly groups: { option: PartnerDimension; labels: ShownLabel[] }[]
  /** "2件/红/XL" */
  readonly chosenText: string
  /** "红/XL" */
  readonly chosenLabels: string
  picture: string
  /** Every goods that one more tap can lead to, and the present one. */
  readonly within: string[]
  /** As many as at first, before goods are asked for. */
  beginCount(): void
  /** Shows a goods that has been loaded. The count that somebody has chosen since it was asked for stays. */
  take(goods: PartnerGoods, sku: string): void
  /** Chooses a label; gives the goods that this leads to, or an empty text, or several. */
  select(option: PartnerDimension, key: string): string
  decreaseNum(): void
  addNum(): void
  inputNum(text: string): void
}

/** What somebody chooses of one of the partner's goods. The choice holds at once; its goods may still be on the way. */
export function useOptionChoice(): OptionChoice {
  const options = shallowRef<PartnerDimension[]>([])
  const choice = shallowRef<PartnerChoice>({})
  const least = ref(1)

  const family = computed(() => carriedLabels(options.value))
  const leads = computed(() => leadsTo(family.value, choice.value))
  const chosen = computed(() => chosenLabels(options.value, choice.value))
  const groups = computed(() => {
    const missing = new Set(state.missing)
    return options.value.map((option) => ({
      option,
      labels: Object.entries(option.saleLabelMap)
        .filter(([, { labelName }]) => labelName)
        .map(([key, { labelName: name }]) => ({
          key,
          name,
          chosen: choice.value[option.dim] === key,
          out: (leads.value.get(labelKey(option.dim, key)) ?? []).every((sku) => missing.has(sku)),
        })),
    }))
  })
  function count(wanted: number, complaint = '') {
    state.selectionNum = wanted
    tell(complaint)
  }
  function choose(wanted: PartnerChoice) {
    choice.value = wanted
    const path = chosen.value.findLast(({ imagePath }) => imagePath)?.imagePath
    if (path) state.picture = partnerPicture(path)
  }

  const state: OptionChoice = reactive({
    missing: [],
    selectionNum: 1,
    picture: '',
    get groups() {
      return groups.value
    },
    get within() {
      return [...new Set([...leads.value.values()].flat())]
    },
    get chosenText() {
      return [`${state.selectionNum}件`, state.chosenLabels].filter(Boolean).join('/')
    },
    get chosenLabels() {
      return chosen.value.map(({ labelName }) => labelName).join('/')
    },
    beginCount() {
      state.selectionNum = least.value
    },
    take({ similar, detail }: PartnerGoods, sku: string) {
      options.value = similar ?? []
      choose(choiceOf(options.value, sku))
      const isFirst = state.selectionNum === least.value
      least.value = Math.max(1, Number(detail.lowestBuy) || 1)
      state.selectionNum = isFirst ? least.value : Math.max(least.value, state.selectionNum)
      state.picture ||= partnerPicture(detail.defaultImagePath ?? '')
    },
    select(option: PartnerDimension, key: string) {
      choose({ ...choice.value, [option.dim]: key })
      return skusOf(options.value, choice.value).join()
    },
    decreaseNum() {
      if (state.selectionNum > least.value) count(state.selectionNum - 1)
      else count(least.value, '该商品不能再减少了哟~')
    },
    addNum() {
      count(state.selectionNum + 1)
    },
    inputNum(text: string) {
      const typed = Number(text)
      if (!Number.isInteger(typed) || typed < 1) count(least.value, '该商品数量必须为正整数~')
      else if (typed < least.value) count(least.value, `该商品起购件数不低于${least.value}~`)
      else count(typed)
    },
  })
  return state
}
