import { reactive } from 'vue'
import { useHandIn, type Paper } from '@/composables/asking/hand-in'
import { usePictures } from '@/composables/pictures'
import type { PreparedRequest } from '@/core/asking/prepared'
import { ownClaimTypes, type OwnClaimForm } from '@/domain/sales/own-claim'

const MOST_PICTURES = 6

/** The pictures go with it when it is sent. */
export type ClaimForm = Omit<OwnClaimForm, 'image_list'>

const emptyForm = (): ClaimForm => ({
  type: ownClaimTypes.refund,
  goods_status: '',
  cause: '',
  refund_price: '',
  remark: '',
  mobile: '',
})

/** What somebody fills in who isn't happy with an order, or with a goods of it. */
export function useClaimForm() {
  const pictures = usePictures(MOST_PICTURES)
  const sending = useHandIn()
  const claim = reactive({
    pictures,
    sending: sending.state,
    form: emptyForm(),
    /** `ask` says what it is about. */
    submit: (
      ask: (form: OwnClaimForm) => PreparedRequest,
      missing: string | undefined,
      more: Pick<Paper, 'question' | 'onRefused'> = {},
    ) =>
      sending.submit({
        ...more,
        missing,
        pictures: [pictures],
        form: () => ask({ ...claim.form, image_list: pictures.urls }),
        mask: '提交中',
      }),
  })
  return claim
}
