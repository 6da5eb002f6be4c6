import type { MaybeRefOrGetter } from 'vue'

import { useActiveProgramDays } from '@/workout/dayResults'

/** Keeps the running program at hand: the client may want it where there is no network. */
export function useActiveProgramPrefetch({
  enabled = true,
}: { enabled?: MaybeRefOrGetter<boolean> } = {}): void {
  useActiveProgramDays(enabled, Infinity) // the start page may have just read it
}
