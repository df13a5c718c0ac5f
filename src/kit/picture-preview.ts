import { showImagePreview } from 'vant'
import 'vant/es/image-preview/style'

export const showPictures = (images: string[], startPosition: number) =>
  showImagePreview({ images, startPosition, closeable: true })
