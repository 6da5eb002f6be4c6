import { computed } from 'vue'

import { deviceParts, sweepParts, toDraftPrefix, useDraftParts } from '@/core/drafts'
import { deviceValues } from '@/core/webStorage'

import { useAuthStore } from './authStore'

/** What somebody has entered and not sent yet: on the device until it is sent, and the same in all tabs. */
export function usePersonalDraft(
  kind: string,
  id: string,
  onChangedElsewhere?: (name: string) => void,
) {
  const auth = useAuthStore()
  const key = computed(() => {
    const scope = auth.durableAuthorizationScopeId
    return scope && toDraftPrefix(kind, scope) + id
  })
  if (auth.durableAuthorizationScopeId) sweepParts(kind, auth.durableAuthorizationScopeId)
  const { parts, set, isKept, forget } = useDraftParts(key, deviceParts, onChangedElsewhere)

  return {
    parts,
    set,
    isKept,
    /** Names it among all drafts on the device. */
    place: key.value ?? undefined,
    /** It is sent, or nobody wants it. */
    clear(): void {
      forget()
      if (key.value) deviceValues.remove(key.value)
    },
  }
}

export type PersonalDraft = ReturnType<typeof usePersonalDraft>
