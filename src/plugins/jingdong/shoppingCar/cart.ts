import { reactive } from 'vue'
import { tell, useAction } from '@/composables/asking/action'
import { useRecord, type AwaitedRecord } from '@/composables/asking/record'
import { useTicks, type CartItem, type Ticks } from '@/composables/cart/ticks'
import { api } from '@/core/asking/api'
import { json } from '@/core/asking/qs'
import { request } from '@/core/asking/request'
import { codes } from '@/domain/api-response'
import type { PartnerLine } from '@/domain/goods/partner-goods'

const TOO_FEW = '该商品不能再减少了哟~'

const read = ({ sku_id, sku_num, sellPrice, image, sku_name, lowestBuy, trouble }: PartnerLine): CartItem => ({
  id: String(sku_id),
  picture: image,
  name: sku_name,
  price: sellPrice,
  count: Number(sku_num) || 0,
  least: Math.max(1, Number(lowestBuy) || 1),
  trouble,
})

export interface PartnerCart {
  lines: AwaitedRecord<PartnerLine[]>
  ticks: Ticks<PartnerLine>
  read: typeof read
  load(): Promise<void>
  /** Sends what has changed since the last answer, after whatever is on its way. */
  save(): Promise<void>
  decreaseNum(line: PartnerLine): void
  addNum(line: PartnerLine): void
  inputNum(line: PartnerLine, text: string): void
  remove(gone: PartnerLine[]): Promise<void>
}

/** The partner's cart. A new count holds at once; the whole cart is then sent back. */
export function usePartnerCart(): PartnerCart {
  const record = useRecord<PartnerLine[]>({ refusal: 'silent' })
  const removing = useAction()
  const lines = () => record.value ?? []
  const ticks = useTicks(lines, read)
  /** Counts that the servers don't know yet. They leave alone what was changed from another phone. */
  const unsaved = new Map<string, number>()
  /** The same and those that were saved while the cart was on its way: what comes may be older. */
  let newer = new Map<string, number>()
  let saving: Promise<void> | undefined

  const whole = (kept: PartnerLine[], changed: Iterable<string>) => ({
    url: api.jd.car_edit,
    method: 'POST' as const,
    data: {
      sku_info: json(kept.map((line) => ({ ...line, isSelected: ticks.isTicked(line) }))),
      changed: [...changed].join(),
    },
  })

  /** Another count may be one that can be ordered, or no longer. */
  function learnTroubles(known: PartnerLine[] | null) {
    for (const line of lines()) line.trouble = known?.find((one) => read(one).id === read(line).id)?.trouble
  }

  async function sendAll() {
    // A cart that went with its login isn't empty.
    while (unsaved.size && record.value) {
      const sent = new Map(unsaved)
      const answer = await request(whole(lines(), sent.keys())).catch(() => undefined)
      const isNews = [...unsaved].some(([sku, count]) => sent.get(sku) !== count)
      if (answer?.code === codes.ok) {
        for (const [sku, count] of sent) if (unsaved.get(sku) === count) unsaved.delete(sku)
        learnTroubles(answer.data)
      }
      // What was not taken goes out with the next change.
      if (!isNews) return
    }
  }

  function setCount(line: PartnerLine, count: number) {
    line.sku_num = count
    unsaved.set(read(line).id, count)
    newer.set(read(line).id, count)
    void cart.save()
  }

  const cart: PartnerCart = reactive({
    lines: record,
    ticks,
    read,
    async load() {
      // What is ticked until the cart is there stays ticked.
      ticks.clear()
      await cart.save()
      newer = new Map(unsaved)
      const asked = request({ url: api.jd.cart_detail, shape: [{ sku_id: '' }] })
      if (!(await record.take(asked))) return
      for (const line of lines()) line.sku_num = newer.get(read(line).id) ?? line.sku_num
    },
    save() {
      saving ??= sendAll().finally(() => (saving = undefined))
      return saving
    },
    decreaseNum(line: PartnerLine) {
      const { count, least = 1 } = read(line)
      if (count <= least) tell(TOO_FEW)
      setCount(line, Math.max(least, count - 1))
    },
    addNum: (line: PartnerLine) => setCount(line, read(line).count + 1),
    inputNum(line: PartnerLine, text: string) {
      const typed = Number(text)
      const { least = 1 } = read(line)
      const isCount = Number.isInteger(typed) && typed > 0
      if (!isCount) tell(TOO_FEW)
      else if (typed < least) tell(`该商品起购件数不低于${least}~`)
      setCount(line, isCount ? Math.max(least, typed) : least)
    },
    async remove(gone: PartnerLine[]) {
      await saving
      // The cart may have come anew since they were chosen.
      const ids = new Set(gone.map((line) => read(line).id))
      const kept = lines().filter((line) => !ids.has(read(line).id))
      const answer = await removing.send(whole(kept, [...unsaved.keys(), ...ids]), { mask: '' })
      if (!answer) return
      unsaved.clear()
      await cart.load()
    },
  })
  return cart
}
