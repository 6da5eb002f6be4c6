import { defineComponent, h, ref, shallowRef, watch, type Component } from 'vue'

import { useConnectivity } from '@/core/connectivity'

import MissingPage from './MissingPage.vue'
import { hasNewerRelease, recoverFromMissingModule } from './recovery/missingModule'

/**
 * The router keeps what a route resolved to, so this stand-in turns into the page by itself: once the
 * connection is back, or when somebody comes again.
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
      if (await hasNewerRelease()) {
        recoverFromMissingModule(error, location.pathname + location.search)
      }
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
