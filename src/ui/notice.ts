import { useStorage } from '@vueuse/core'
import { computed } from 'vue'

/** A hint or a banner that stays away from this browser once it was dismissed. */
export function useDismissibleNotice(key: string) {
  const dismissed = useStorage(`notice:${key}`, false, undefined, {
    writeDefaults: false,
    flush: 'sync',
  })
  return {
    shown: computed(() => !dismissed.value),
    dismiss: () => {
      dismissed.value = true
    },
  }
}
