import { defineComponent, h, ref, shallowRef, watch, type Component } from 'vue'

import { useConnectivity } from '@/core/connectivity'

import MissingPage from './MissingPage.vue'
import { recoverFromMissingModule } from './recovery/missingModule'

/**
 * Stands in for a page that couldn't be loaded. The router caches a route's component, so this one loads
 * and renders the real page itself: when the connection is back, or when the route is opened again.
 */
export function createStandInPage(
  loadPage: () => Promise<Component>,
  hasJustFailed = false,
): Component {
  const page = shallowRef<Component>()
  const isLoading = ref(false)

  async function load(): Promise<void> {
    if (isLoading.value || page.value) return
    isLoading.value = true
    try {
      page.value = await loadPage()
    } catch (error) {
      // A newer release has removed the file, or the browser won't request a failed one again: older versions
      // of Chromium do so only after a reload.
      recoverFromMissingModule(error, location.pathname + location.search)
    } finally {
      isLoading.value = false
    }
  }

  return defineComponent({
    name: 'StandInPage',
    setup() {
      const { status } = useConnectivity()
      watch(status, (now) => now === 'online' && load(), { immediate: !hasJustFailed })
      hasJustFailed = false
      return () =>
        page.value
          ? h(page.value)
          : h(MissingPage, {
              isOffline: status.value !== 'online',
              isLoading: isLoading.value,
              onRetry: load,
            })
    },
  })
}
