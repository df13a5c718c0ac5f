import { showImagePreview } from 'vant'
import 'vant/es/image-preview/style'
import { listen, topPage } from './stack'
import { restTaps } from './taps'

/** Pictures over the page on top. A back press closes them first. */
export function showPictures(images: string[], startPosition: number): void {
  const page = topPage()
  const layers = page?.layers
  const close = () => preview.close()
  const onClose = () => {
    layers?.delete(close)
    stay?.()
    restTaps()
  }
  const preview = showImagePreview({
    images,
    startPosition,
    closeable: true,
    closeOnPopstate: false,
    onClose,
    teleport: document.querySelector('.phone-screen') ?? 'body',
  })
  layers?.add(close)
  const stay = page && listen(page, 'unload', close)
  restTaps()
}
