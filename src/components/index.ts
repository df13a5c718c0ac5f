import { defineAsyncComponent, type App } from 'vue'
import AppButton from './basic-component/app-button.vue'
import AppFormId from './basic-component/app-form-id.vue'
import AppImage from './basic-component/app-image.vue'
import AppLoadText from './basic-component/app-load-text.vue'
import AppLayout from './basic-component/app-layout.vue'
import AppModal from './basic-component/app-modal.vue'
import Empty from './basic-component/empty.vue'

const globalComponents = {
  'app-button': AppButton,
  'app-goods-detail': defineAsyncComponent(() => import('./basic-component/app-goods-detail.vue')),
  'app-form-id': AppFormId,
  'app-layout': AppLayout,
  'app-input': defineAsyncComponent(() => import('./basic-component/app-input.vue')),
  'app-jump-button': defineAsyncComponent(() => import('./basic-component/app-jump-button.vue')),
  'app-load-text': AppLoadText,
  'app-image': AppImage,
  'app-cart-image': defineAsyncComponent(() => import('./basic-component/app-cart-image.vue')),
  'app-css-icon': defineAsyncComponent(() => import('./basic-component/app-css-icon.vue')),
  'app-member-price': defineAsyncComponent(() => import('./basic-component/app-member-price.vue')),
  'app-sup-vip': defineAsyncComponent(() => import('./basic-component/app-sup-vip.vue')),
  'app-modal': AppModal,
  empty: Empty,
}

/** The components that any page may place without declaring them. */
export function registerComponents(app: App): void {
  for (const [tag, component] of Object.entries(globalComponents)) app.component(tag, component)
}

declare module 'vue' {
  interface GlobalComponents {
    AppButton: typeof AppButton
    AppFormId: typeof AppFormId
    AppLayout: typeof AppLayout
    AppLoadText: typeof AppLoadText
    AppImage: typeof AppImage
    AppModal: typeof AppModal
    Empty: typeof Empty
  }
}
