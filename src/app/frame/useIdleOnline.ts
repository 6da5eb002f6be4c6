/*
 * Combines an idle signal, requested once on mounting, with the live connection status. The signal
 * stays true once set; from then on only the connection changes the result.
 */
import { computed, onMounted, onUnmounted, ref, type ComputedRef } from 'vue'

import { useConnectivity } from '@/core/connectivity'

const IDLE_TIMEOUT = 3000
const WAIT_WITHOUT_IDLE_CALLBACKS = 1500

/**
 * Returns a function that cancels the request. With idle callbacks, the timeout makes the action
 * run even if the browser stays busy.
 */
function requestIdle(action: () => void): () => void {
  if (window.requestIdleCallback) {
    const request = window.requestIdleCallback(action, { timeout: IDLE_TIMEOUT })
    return () => window.cancelIdleCallback(request)
  }
  const timer = setTimeout(action, WAIT_WITHOUT_IDLE_CALLBACKS)
  return () => clearTimeout(timer)
}

/** True when data may be prefetched: the area's first page has loaded and the service is reachable. */
export function useIdleOnline(): ComputedRef<boolean> {
  const { status } = useConnectivity()
  const wasIdle = ref(false)
  let cancel: (() => void) | undefined
  onMounted(() => {
    cancel = requestIdle(() => (wasIdle.value = true))
  })
  onUnmounted(() => cancel?.())
  return computed(() => wasIdle.value && status.value === 'online')
}
