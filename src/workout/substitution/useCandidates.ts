import { useQueryClient } from '@tanstack/vue-query'
import { watch, type Ref } from 'vue'

import { invalidate } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { usePagedQuery } from '@/core/usePagedQuery'
import type { ExerciseSearchParams } from '@/exercises/search'
import { toast } from '@/ui/toast'

import { findRefusal } from '../adHoc/refusals'
import type { EntryPlace } from '../api'
import { useSubstitutionCandidates } from '../queries'

interface CandidateOptions {
  getPlace: () => EntryPlace
  search: Readonly<Ref<ExerciseSearchParams>>
  enabled: Readonly<Ref<boolean>>
  /** Called when the program no longer permits a replacement; the workout is reloaded and shows why. */
  onRefused: () => void
}

/** Exercises that a client may choose in place of a prescribed one. */
export function useCandidates({ getPlace, search, enabled, onRefused }: CandidateOptions) {
  const queryClient = useQueryClient()
  return usePagedQuery(
    (request: () => ExerciseSearchParams) => {
      const query = useSubstitutionCandidates(getPlace, request, enabled)
      watch(query.error, (error) => {
        const refusal = findRefusal(error)
        if (!refusal) return
        invalidate(queryClient, [queryKeys.my.programDetail(getPlace().programId)])
        toast.warning(refusal)
        onRefused()
      })
      return query
    },
    search,
    20,
  )
}
