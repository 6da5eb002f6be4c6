import { computed, ref } from 'vue'

/** Opening the bell shows what is new; closing it marks as read what was there at that time. */
export function useBell(markAsRead: (openedAt: string) => void) {
  const openedAt = ref<string | null>(null)
  return computed({
    get: () => openedAt.value !== null,
    set(isOpen) {
      const seenUntil = openedAt.value
      if (isOpen === (seenUntil !== null)) return
      openedAt.value = isOpen ? new Date().toISOString() : null
      if (seenUntil) markAsRead(seenUntil)
    },
  })
}
