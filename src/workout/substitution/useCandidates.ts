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
  /** There is nothing to choose any more: the workout behind it is on its way to show why. */
  onRefused: () => void
}

/** What a client may do instead of a prescribed exercise. */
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
