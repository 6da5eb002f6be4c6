import { computed, onScopeDispose, ref, watch, type WritableComputedRef } from 'vue'

import { useConnectivity } from '@/core/connectivity'
import { deviceValues } from '@/core/webStorage'
import { useAuthStore } from '@/identity/authStore'

import { findReadMark } from './readMark'

interface Bell {
  refetch: () => unknown
  /** The notifications shown while the bell is open. */
  listShown: () => readonly { createdOnUtc: string }[]
}

/** The bell's open state. Opening reloads the list; closing marks the shown notifications as read. */
export function useBell(
  markAsRead: (until: string) => Promise<unknown>,
  getBell: () => Bell,
): WritableComputedRef<boolean> {
  const auth = useAuthStore()
  const isOpen = ref(false)
  /** Null until it is known whose notifications these are. */
  const key = computed(() => {
    const scope = auth.durableAuthorizationScopeId
    return scope && `palvano-read-until:${scope}`
  })

  /**
   * Kept on the device until the service has it: a page that is left during an outage can't send it. Not in
   * the outbox, where it could hold up a workout.
   */
  async function markLastingly(until: string): Promise<void> {
    const place = key.value
    if (place) deviceValues.write(place, until)
    try {
      await markAsRead(until)
    } catch {
      return // nobody waits for it, and the next page or connection tries again
    }
    if (place && deviceValues.read(place) === until) deviceValues.remove(place)
  }

  function markLeft(): void {
    const left = key.value && deviceValues.read(key.value)
    if (left) void markLastingly(left)
  }
  watch(key, markLeft, { immediate: true })
  onScopeDispose(useConnectivity().onReconnect(markLeft))

  return computed({
    get: () => isOpen.value,
    set(opens) {
      if (opens === isOpen.value) return
      isOpen.value = opens
      const { refetch, listShown } = getBell()
      if (opens) return void refetch()
      const until = findReadMark(listShown())
      if (until) void markLastingly(until)
    },
  })
}
