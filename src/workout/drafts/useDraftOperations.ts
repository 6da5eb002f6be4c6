import { useEventListener } from '@vueuse/core'
import { computed, shallowRef } from 'vue'

import { DRAFT_CHANGED_EVENT } from './changes'
import {
  readOperations,
  retireOperations,
  writeOperation,
  type AdHocSubstitutionOperation,
} from './operations'

/** The pending library picks of a workout, read from storage so that all tabs agree. */
export function useDraftOperations(getDraftKey: () => string | null) {
  const open = shallowRef<ReturnType<typeof readOperations>>({})

  function follow(): void {
    const draftKey = getDraftKey()
    const now = draftKey ? readOperations(draftKey) : {}
    if (JSON.stringify(now) !== JSON.stringify(open.value)) open.value = now
  }
  useEventListener(window, ['storage', DRAFT_CHANGED_EVENT], follow)

  return {
    /** The pending picks by exercise entry id. */
    open: computed(() => open.value),
    follow,
    /** False when the operation can't be stored. */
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
