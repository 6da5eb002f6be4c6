import { computed, ref, type WritableComputedRef } from 'vue'

import { findReadMark } from './readMark'

interface Bell {
  refetch: () => unknown
  /** The news on screen while the bell is open. */
  listShown: () => readonly { createdOnUtc: string }[]
  markAsRead: (until: string) => void
}

/** Opening the bell shows what is new; closing it marks as read what was on screen. */
export function useBell(getBell: () => Bell): WritableComputedRef<boolean> {
  const isOpen = ref(false)

  return computed({
    get: () => isOpen.value,
    set(opens) {
      if (opens === isOpen.value) return
      isOpen.value = opens
      const { refetch, listShown, markAsRead } = getBell()
      if (opens) return void refetch()
      const until = findReadMark(listShown())
      if (until) markAsRead(until)
    },
  })
}
