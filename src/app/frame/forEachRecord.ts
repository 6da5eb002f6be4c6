import { defineComponent, h, type Component } from 'vue'
import { useRoute } from 'vue-router'

import type { PageLoader } from '../lazyRoute'

/** Without this, the router hands the page of one client over to the next, with all that it holds. */
const bindToAddress = (page: Component): Component =>
  defineComponent(() => {
    const route = useRoute()
    return () => h(page, { key: Object.values(route.params).join('/') })
  })

/** A page about the record that its address names is created anew for another one. */
export const forEachRecord =
  (load: PageLoader): PageLoader =>
  async () => ({ default: bindToAddress((await load()).default) })
