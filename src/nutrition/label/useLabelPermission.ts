/*
 * Computes whether the user holds both scanner rights; having just one of them gives false.
 */
import { computed, type ComputedRef } from 'vue'

import { useAuthStore } from '@/identity/authStore'

/** Scanning labels needs two permissions. */
export function useLabelPermission(): ComputedRef<boolean> {
  const { hasPermission } = useAuthStore()
  return computed(() =>
    ['use', 'publish'].every((right) => hasPermission(`food:nutrition-scanner:${right}`)),
  )
}
