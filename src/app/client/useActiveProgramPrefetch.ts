import type { MaybeRefOrGetter } from 'vue'

import { useActiveProgramDays } from '@/workout/dayResults'

/** Caches the active program, since the client may need it without a network. */
export function useActiveProgramPrefetch({
  enabled = true,
}: { enabled?: MaybeRefOrGetter<boolean> } = {}): void {
  useActiveProgramDays(enabled, Infinity) // don't reload what the start page has just read
}
