import { defineComponent, h, type Component } from 'vue'

import { useAuthStore } from '@/identity/authStore'

import type { PageLoader } from '../lazyRoute'

/**
 * Everything in an area belongs to one authorization scope and is created anew for another: emptying
 * the query cache would leave it on the screen with the old data. In between there is nothing to show.
 */
const bindToScope = (layout: Component): Component =>
  defineComponent(() => {
    const auth = useAuthStore()
    return () => {
      const key = auth.authorizationScopeId ?? (auth.authMode === 'offline' ? 'offline' : null)
      return key && h(layout, { key })
    }
  })

export const scoped =
  (load: PageLoader): PageLoader =>
  async () => ({ default: bindToScope((await load()).default) })
