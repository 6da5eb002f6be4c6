/*
 * Builds a route component that shows the offline fallback until the real page can be loaded.
 */
import { defineComponent, h, shallowRef, watch, type Component } from 'vue'

import { useConnectivity } from '@/core/connectivity'

import OfflineRouteFallback from './OfflineRouteFallback.vue'
import { recoverFromMissingModule } from './recovery/missingModule'

/** The router keeps what a route resolved to, so this stand-in turns into the page by itself. */
export function createOfflinePage(loadPage: () => Promise<Component>): Component {
  const page = shallowRef<Component>(OfflineRouteFallback)
  let isLoading = false

  async function replaceFallback(): Promise<void> {
    // `page` lives outside `setup`, so a loaded page survives remounting and isn't loaded twice.
    if (isLoading || page.value !== OfflineRouteFallback) return
    isLoading = true
    try {
      page.value = await loadPage()
    } catch (error) {
      // The fallback stays in place, so the next change to 'online' or the next mount tries again.
      recoverFromMissingModule(error, location.pathname + location.search)
    } finally {
      isLoading = false
    }
  }

  return defineComponent({
    name: 'OfflinePage',
    setup() {
      const { status } = useConnectivity()
      watch(status, (now) => now === 'online' && replaceFallback(), { immediate: true })
      return () => h(page.value)
    },
  })
}
