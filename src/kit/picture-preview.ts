import { showImagePreview } from 'vant'
import 'vant/es/image-preview/style'
import { topPage } from './stack'

/** Pictures over the page on top. A back press closes them first. */
export function showPictures(images: string[], startPosition: number): void {
  const layers = topPage()?.layers
  const close = () => preview.close()
  const onClose = () => void layers?.delete(close)
  const preview = showImagePreview({ images, startPosition, closeable: true, closeOnPopstate: false, onClose })
  layers?.add(close)
}
