import { useEventListener } from '@vueuse/core'
import { computed, shallowRef } from 'vue'

import { DRAFT_CHANGED_EVENT } from './changes'
import {
  readOperations,
  retireOperations,
  writeOperation,
  type AdHocSubstitutionOperation,
} from './operations'

/** The open free substitutions of a workout. What the device has of them counts, whoever wrote it. */
export function useDraftOperations(getDraftKey: () => string | null) {
  const open = shallowRef<ReturnType<typeof readOperations>>({})

  function follow(): void {
    const draftKey = getDraftKey()
    const now = draftKey ? readOperations(draftKey) : {}
    if (JSON.stringify(now) !== JSON.stringify(open.value)) open.value = now
  }
  useEventListener(window, ['storage', DRAFT_CHANGED_EVENT], follow)

  return {
    /** By exercise. */
    open: computed(() => open.value),
    follow,
    /** False when it can't be kept. */
    keep(operation: AdHocSubstitutionOperation): boolean {
      const draftKey = getDraftKey()
      return draftKey !== null && writeOperation(draftKey, operation)
    },
    retire(entryId: string): void {
      const draftKey = getDraftKey()
      if (draftKey) retireOperations(draftKey, entryId)
    },
  }
}
