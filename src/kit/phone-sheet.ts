import { markRaw, reactive, type Component } from 'vue'
import { fetchCode } from './code'
import { perRun } from './run'
import { topPage } from './stack'

/** A sheet of another app on the phone: a payment, a login, a share. The person decides how it ends. */
export interface PhoneSheetOptions<Value extends string = string> {
  /** Whose sheet it is: "支付宝", "微信", "Apple". */
  app: string
  title: string
  lines?: string[]
  amount?: string
  picture?: string
  terms?: PhoneTerms
  /** The last one that is not quiet is the way out: a back press takes it. */
  choices: readonly PhoneChoice<Value>[]
}

/** What a person agrees to, with links to the texts. */
export interface PhoneTerms {
  checked: boolean
  prefix: string
  items: { title: string; url: string }[]
  suffix: string
}

export interface PhoneChoice<Value extends string = string> {
  label: string
  value: Value
  /** "quiet" ones let a person try what happens when the other app misbehaves. */
  kind?: 'main' | 'plain' | 'quiet'
}

export const phoneSheet = perRun(() =>
  reactive({
    shown: undefined as (PhoneSheetOptions & { choose: (value: string) => void }) | undefined,
    view: undefined as Component | undefined,
  }),
)

/** Shows a sheet that stays, and may be answered again, until it is closed. Whoever has gone from the page meanwhile wants none. */
export async function openPhoneSheet(options: PhoneSheetOptions, choose: (value: string) => void): Promise<void> {
  const page = topPage()
  phoneSheet.view ??= markRaw((await fetchCode(() => import('./PhoneSheet.vue'))).default)
  phoneSheet.shown = { ...options, choose }
  if (page !== topPage()) dismissPhoneSheet()
}

export function closePhoneSheet() {
  phoneSheet.shown = undefined
}

/** False when none is shown. */
export function dismissPhoneSheet(): boolean {
  const { shown } = phoneSheet
  const wayOut = shown?.choices.findLast((choice) => choice.kind !== 'quiet')
  if (wayOut) shown?.choose(wayOut.value)
  return Boolean(shown)
}

/** Shows a sheet until it is answered once. */
export function askPhone<Value extends string>(options: PhoneSheetOptions<Value>): Promise<Value> {
  return new Promise((resolve, reject) => {
    openPhoneSheet(options, (value) => {
      closePhoneSheet()
      resolve(value as Value)
    }).catch(reject)
  })
}
