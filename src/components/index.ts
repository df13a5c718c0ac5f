/*
 * Registers the components that templates can use by tag without importing them, and tells the
 * type checker about some of them. The table maps tags to components, and `registerComponents`
 * hands each entry to the Vue app. It has to run before a page that uses these tags is drawn,
 * because Vue looks them up while rendering.
 */
import { type App } from 'vue'
import { late } from '@/kit/code'
import AppButton from './basic-component/app-button.vue'
import AppImage from './basic-component/app-image.vue'
import AppLayout from './basic-component/frame/app-layout.vue'
import AppModal from './basic-component/layers/app-modal.vue'
import AppFormId from './basic-component/lists/app-form-id.vue'
import AppLoadText from './basic-component/lists/app-load-text.vue'
import Empty from './basic-component/lists/empty.vue'

/**
 * Components imported at the top are loaded together with this module. The ones in `late` are
 * given as a function with a dynamic import, so their code can be fetched when it is needed.
 */
const globalComponents = {
  'app-button': AppButton,
  'app-goods-detail': late(() => import('./page-component/goods/app-goods-detail.vue')),
  'app-form-id': AppFormId,
  'app-layout': AppLayout,
  'app-input': late(() => import('./basic-component/form/app-input.vue')),
  'app-jump-button': late(() => import('./basic-component/app-jump-button.vue')),
  'app-load-text': AppLoadText,
  'app-image': AppImage,
  'app-cart-image': late(() => import('./page-component/goods/app-cart-image.vue')),
  'app-css-icon': late(() => import('./basic-component/app-css-icon.vue')),
  'app-member-price': late(() => import('./page-component/goods/app-member-price.vue')),
  'app-sup-vip': late(() => import('./page-component/goods/app-sup-vip.vue')),
  'app-modal': AppModal,
  empty: Empty,
}

/** The components that any page may place without declaring them. */
export function registerComponents(app: App): void {
  for (const [tag, component] of Object.entries(globalComponents)) app.component(tag, component)
}

declare module 'vue' {
  // This is for types only: a name added here still needs its tag in `globalComponents` to be
  // found at run time. The seven names are the components imported directly above.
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
