import { computed } from 'vue'

import { deviceParts, sweepParts, toDraftPrefix, useDraftParts } from '@/core/drafts'
import { deviceValues } from '@/core/webStorage'

import { useAuthStore } from './authStore'

/** Unsent input, stored on the device under its author and kept the same in all tabs. */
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
    /** The draft's key on the device; undefined while nobody is signed in. */
    place: key.value ?? undefined,
    /** Call this when the draft was sent or discarded. */
    clear(): void {
      forget()
      if (key.value) deviceValues.remove(key.value)
    },
  }
}

export type PersonalDraft = ReturnType<typeof usePersonalDraft>
