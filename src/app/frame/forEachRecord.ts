import { defineComponent, h, type Component } from 'vue'
import { useRoute } from 'vue-router'

import type { PageLoader } from '../lazyRoute'

/** Sets the path as key: otherwise Vue reuses a client's page, with its state, for the next client. */
const bindToAddress = (page: Component): Component =>
  defineComponent(() => {
    const route = useRoute()
    return () => h(page, { key: Object.values(route.params).join('/') })
  })

/** Wraps a page so that it is recreated when the URL names another record. */
export const forEachRecord =
  (load: PageLoader): PageLoader =>
  async () => ({ default: bindToAddress((await load()).default) })
