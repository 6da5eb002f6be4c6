import { computed, reactive } from 'vue'

import { deviceValues } from '@/core/webStorage'

const dismissed = reactive(new Set<string>())

const storageKey = (key: string): string => `notice:${key}`

/** A hint or banner that isn't shown again in this browser after it was dismissed. */
export function useDismissibleNotice(key: string) {
  if (deviceValues.read(storageKey(key)) === 'true') dismissed.add(key)
  return {
    shown: computed(() => !dismissed.has(key)),
    dismiss(): void {
      dismissed.add(key)
      deviceValues.write(storageKey(key), 'true')
    },
  }
}
