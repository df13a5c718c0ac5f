import { reactive } from 'vue'
import { useHandIn, type Paper } from '@/composables/asking/hand-in'
import { usePictures } from '@/composables/pictures'
import type { Endpoint } from '@/domain/answers'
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
    /** `about` names what it is about. */
    submit: <About extends object>(
      url: Endpoint<unknown, unknown, OwnClaimForm & About>,
      missing: string | undefined,
      about: NoInfer<About>,
      more: Pick<Paper, 'question' | 'onRefused'> = {},
    ) =>
      sending.submit({
        ...more,
        url,
        missing,
        pictures: [pictures],
        form: () => ({ ...claim.form, ...about, image_list: pictures.urls }),
        mask: '提交中',
      }),
  })
  return claim
}
