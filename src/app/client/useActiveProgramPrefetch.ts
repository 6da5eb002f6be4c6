import { computed, toValue, type ComputedRef, type MaybeRefOrGetter } from 'vue'

import { useMyProgramDetail, useMyPrograms, useProgramDaysStatus } from '@/workout/queries'

/** Keeps the running program at hand: the client may want it where there is no network. */
export function useActiveProgramPrefetch({
  enabled = true,
}: { enabled?: MaybeRefOrGetter<boolean> } = {}): { activeProgramId: ComputedRef<string> } {
  const isEnabled = (): boolean => toValue(enabled)
  const { data: programs } = useMyPrograms(isEnabled)
  const activeProgramId = computed(
    () => programs.value?.find(({ status }) => status === 'Active')?.id ?? '',
  )
  useMyProgramDetail(activeProgramId, isEnabled)
  useProgramDaysStatus(activeProgramId, isEnabled)
  return { activeProgramId }
}
