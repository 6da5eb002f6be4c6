import { computed, ref, type WritableComputedRef } from 'vue'

import { findReadMark } from './readMark'

interface Bell {
  refetch: () => unknown
  /** The notifications shown while the bell is open. */
  listShown: () => readonly { createdOnUtc: string }[]
  markAsRead: (until: string) => void
}

/** The bell's open state. Opening reloads the list; closing marks the shown notifications as read. */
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
