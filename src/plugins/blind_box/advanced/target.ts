/*
 * Ties what is known about one target to the choosing and spending of bag pieces for it. The page
 * fills in the query and calls load, which fetches the target's detail and the materials. A choice
 * then goes out through exchange or deliver, which differ in the form they add and share one inner
 * function that encodes the pieces, sends them and reloads after success. The variant from the
 * detail decides the kind of goods, the objections and the daily limit.
 */
import { computed, reactive } from 'vue'
import type { DeliveryAddress } from '@/components/page-component/jd-dialog/detail.vue'
import { encodePieces, useAdvancement, type Choice } from '@/composables/advancement'
import { useRecord } from '@/composables/asking/record'
import { api } from '@/core/asking/api'
import { prepared } from '@/core/asking/prepared'
import { request } from '@/core/asking/request'
import type { SentTo } from '@/domain/answers'
import { advanceTypes, type AdvanceDetail, type AdvanceVariant } from '@/domain/goods/advancement'

type AdvancementForm = SentTo<'blind_box.advance_exchange'>

export interface TargetOptions {
  word?(detail?: AdvanceDetail): string
  /** What the servers want to read about a parcel. */
  remark: string
}

/** One target of an advancement, and the pieces that are turned into it. */
export function useTarget({ word = () => '进阶', remark }: TargetOptions) {
  const record = useRecord<AdvanceDetail>()
  // Read when a request is made, not when this is set up, so it may be filled in later but must be
  // complete before load.
  const query = reactive({ advancedId: '', detailId: '', isPartner: false })
  // Empty until the detail has arrived, so readers must cope with missing fields.
  const variant = computed<Partial<AdvanceVariant>>(() => record.value?.detail_data[0] ?? {})
  // Before the detail is there, or if it names no type, a partner's target already counts as one
  // and others get 0.
  const goodsType = computed(() => Number(variant.value.type ?? (query.isPartner ? advanceTypes.partner : 0)))

  const advancement = useAdvancement({
    materials: () =>
      prepared({
        url: api.disassemble_cards.get_advance_bag,
        data: { advance_id: query.advancedId, detail_id: query.isPartner ? variant.value.id : query.detailId },
      }),
    // For a red packet, more than 1.99 times the target is refused: with a target of 100, 199
    // passes and 200 does not. The stock objects at exactly 0; an unknown stock becomes NaN and
    // raises no objection.
    objections: (worth, target) => ({
      first:
        goodsType.value === advanceTypes.redPacket && worth * 100 > target * 199
          ? '支付宝红包每次最多进阶一个，请更换进阶材料'
          : undefined,
      then: Number(variant.value.stock) === 0 ? '该商品暂无库存， 请选择其他商品' : undefined,
    }),
    word: () => word(record.value),
    refresh: loadDetail,
    records: () => `/plugins/blind_box/advanced_recording/advanced_recording?kind=${goodsType.value}`,
  })

  async function loadDetail(): Promise<void> {
    const { advancedId: id, detailId: detail_id } = query
    const shape = { info: { detail_data: [{ id: '' }] } } as const
    // The shape demands a first variant with an id, which is what variant reads and a partner's
    // materials are asked for with.
    await record.take(request({ url: api.blind_box.advance_detail, data: { id, detail_id }, shape }), ({ data }) => data.info)
  }

  async function load(): Promise<void> {
    // The servers name the variant of a partner's goods first.
    if (query.isPartner) {
      // The materials request takes its detail_id from the variant, so it has to wait, and is left
      // out if there is no detail. Other targets have that id in the query and load both at once.
      await loadDetail()
      if (record.value) await advancement.load()
    } else await Promise.all([loadDetail(), advancement.load()])
  }

  async function exchange(choice: Choice, more: Omit<AdvancementForm, 'advance_id' | 'uuids'>) {
    const form = { advance_id: query.advancedId, uuids: encodePieces(choice.pieces), ...more }
    const outcome = await advancement.exchange(choice, prepared({ url: api.blind_box.advance_exchange, method: 'POST', form }))
    // Not awaited: the caller learns the outcome at once while stock, daily count and materials
    // are renewed behind it. Other outcomes do not reload from here.
    if (outcome === 'done') void load()
    return outcome
  }

  return reactive({
    query,
    record,
    variant,
    goodsType,
    advancement,
    load,
    /** "" where there is no limit. */
    leftToday: computed(() => {
      // Without a day_limit the default of -1 means no limit. With a limit of 3 and a count of 1
      // this gives "2/3"; a count of 5 gives "0/3", never a negative number.
      const { day_limit = -1, recharge_count = 0 } = variant.value
      return Number(day_limit) < 0 ? '' : `${Math.max(0, Number(day_limit) - Number(recharge_count))}/${day_limit}`
    }),

    // The call inside reaches the function above, not this property, which adds the variant's id
    // to the form.
    exchange: (choice: Choice, more: Pick<AdvancementForm, 'username' | 'account'> = {}) =>
      exchange(choice, { detail_id: query.detailId, ...more }),
    /** The same for goods that are sent to an address. */
    deliver: (choice: Choice, { provinceId, cityId, countyId, townId, address, name, mobile }: DeliveryAddress) =>
      exchange(choice, {
        province_id: provinceId,
        city_id: cityId,
        county_id: countyId,
        town_id: townId,
        consignee_address: address,
        consignee_name: name,
        consignee_mobile: mobile,
        remark,
      }),
  })
}

export type Target = ReturnType<typeof useTarget>
