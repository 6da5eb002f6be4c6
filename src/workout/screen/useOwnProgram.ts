import { computed, ref, watch } from 'vue'

import { joinQueries } from '@/core/joinQueries'
import { useAuthStore } from '@/identity/authStore'
import { useSelfProgramDetail, useSelfProgramId } from '@/programs/selfPrograms'

import { listDrafts } from '../drafts/storage'

/**
 * The active program of a trainer's own training. A workout under way keeps its program even if that was
 * completed on another device.
 */
export function useOwnProgram(dayId: string) {
  const { durableAuthorizationScopeId: scope } = useAuthStore()
  const begun = scope
    ? listDrafts(scope).find(({ place }) => place.mode === 'self' && place.dayId === dayId)
    : undefined

  const current = useSelfProgramId()
  const programId = ref<string | null | undefined>(begun?.place.programId)
  const detail = useSelfProgramDetail(programId)
  watch(
    [current.data, detail.data],
    ([currentId, program]) => {
      const isElsewhere =
        program !== undefined && !program?.trainingDays.some(({ id }) => id === dayId)
      if (!programId.value || isElsewhere) programId.value = currentId
    },
    { immediate: true },
  )

  const program = computed(() => (programId.value === null ? null : detail.data.value))
  return joinQueries(program, [current, detail])
}
