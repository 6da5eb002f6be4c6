import { defineComponent, h, type Component } from 'vue'

import { useAuthStore } from '@/identity/authStore'

import type { PageLoader } from '../lazyRoute'

/**
 * Recreates an area for each authorization scope: clearing the query cache alone would leave the old data
 * on the screen. Renders nothing while there is no scope.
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
