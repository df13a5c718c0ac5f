import { ImagePreview, type ImagePreviewInstance } from 'vant'
import 'vant/es/image-preview/style'
import { createApp, h, nextTick, ref } from 'vue'
import { listen, topPage } from './stack'
import { restTaps } from './taps'

/** Pictures over the page on top. A back press closes them first; arrow keys go from one to the next. */
export function showPictures(images: string[], startPosition: number): void {
  const page = topPage()
  const layers = page?.layers
  const show = ref(false)
  const preview = ref<ImagePreviewInstance>()
  const close = () => {
    show.value = false
    layers?.delete(close)
    stay?.()
    restTaps()
  }
  const act = ({ key }: KeyboardEvent) => {
    if (key === 'ArrowLeft') preview.value?.prev()
    if (key === 'ArrowRight') preview.value?.next()
    if (key === 'Enter' || key === ' ') close()
  }
  const app = createApp({
    render: () =>
      h(ImagePreview, {
        ref: preview,
        show: show.value,
        images,
        startPosition,
        closeable: true,
        closeOnPopstate: false,
        // Below whatever the phone tells or asks meanwhile.
        zIndex: 9,
        teleport: document.querySelector('.phone-screen') ?? 'body',
        'aria-modal': true,
        'aria-label': '查看图片',
        onKeydown: act,
        onClosed: () => app.unmount(),
        'onUpdate:show': close,
      }),
  })
  app.mount(document.createElement('div'))
  const stay = page && listen(page, 'unload', close)
  layers?.add(close)
  restTaps()
  show.value = true
  void nextTick(() => {
    // To the library it is a picture that can be tapped.
    const cross = [...document.querySelectorAll('.van-image-preview [role=button]')].at(-1)
    cross?.setAttribute('aria-label', '关闭')
    cross?.setAttribute('tabindex', '0')
  })
}
