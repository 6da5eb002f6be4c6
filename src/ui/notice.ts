import { computed, reactive } from 'vue'

const dismissed = reactive(new Set<string>())

const storageKey = (key: string): string => `notice:${key}`

function wasDismissed(key: string): boolean {
  try {
    return localStorage.getItem(storageKey(key)) === 'true'
  } catch {
    return false
  }
}

/** A hint or a banner that stays away from this browser once it was dismissed. */
export function useDismissibleNotice(key: string) {
  if (wasDismissed(key)) dismissed.add(key)
  return {
    shown: computed(() => !dismissed.has(key)),
    dismiss(): void {
      dismissed.add(key)
      try {
        localStorage.setItem(storageKey(key), 'true')
      } catch {
        // It then stays away as long as the page.
      }
    },
  }
}
