import { computed, type ComputedRef } from 'vue'

import { useAuthStore } from '@/identity/authStore'

/** Whether the person who is signed in may have labels read, which takes two rights. */
export function useLabelPermission(): ComputedRef<boolean> {
  const { hasPermission } = useAuthStore()
  return computed(() =>
    ['use', 'publish'].every((right) => hasPermission(`food:nutrition-scanner:${right}`)),
  )
}
