import { computed, ref, type Ref, type WritableComputedRef } from 'vue'

interface News {
  dataUpdatedAt: Ref<number>
  refetch: () => unknown
}

/** Opening the bell shows what is new; closing it marks as read what was there at that time. */
export function useBell(
  getNews: () => News,
  markAsRead: (until: string) => void,
): WritableComputedRef<boolean> {
  const openedAt = ref<number | null>(null)

  function open(): void {
    openedAt.value = Date.now()
    void getNews().refetch()
  }

  /** Nobody has seen what came after the list was read, be it that it could not be read anew. */
  function close(openedAt: number): void {
    const seenUntil = Math.min(openedAt, getNews().dataUpdatedAt.value)
    if (seenUntil > 0) markAsRead(new Date(seenUntil).toISOString())
  }

  return computed({
    get: () => openedAt.value !== null,
    set(isOpen) {
      const { value: opened } = openedAt
      if (isOpen === (opened !== null)) return
      if (opened === null) return open()
      openedAt.value = null
      close(opened)
    },
  })
}
