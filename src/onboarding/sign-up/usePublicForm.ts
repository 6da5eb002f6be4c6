import { useQuery } from '@tanstack/vue-query'
import { computed, watchEffect } from 'vue'

import { publicLinks } from '@/core/queryKeys/onboarding'
import type { PublicBranding } from '@/domain/onboarding'

import {
  clearPublicCapability,
  type PublicCapability,
  type PublicCapabilityKind,
} from '../publicCapability'
import { isPublicLinkRejected } from '../publicRequestErrors'

export interface PublicForm extends PublicBranding {
  isValid: boolean
  errorCode?: string
}

export type LoadForm<Form> = (code: string, signal: AbortSignal) => Promise<Form>

/** What a link leads to. One that is wrong or over is forgotten. */
export function usePublicForm<Form extends PublicForm>(
  kind: PublicCapabilityKind,
  { code, id }: PublicCapability,
  load: LoadForm<Form>,
) {
  const { data, error, errorUpdateCount, isFetching, refetch } = useQuery({
    queryKey: publicLinks[kind](id),
    queryFn: ({ signal }) => load(code, signal),
    enabled: ({ state }) => !isPublicLinkRejected(state.error),
    networkMode: 'always',
    staleTime: Infinity, // people answer what they were asked
  })
  const isGone = computed(() => isPublicLinkRejected(error.value) || data.value?.isValid === false)
  watchEffect(() => isGone.value && clearPublicCapability(kind, id))

  return {
    form: data,
    /** Why there is no form; null while it is asked for once more. */
    error,
    isLoading: computed(() => !data.value && errorUpdateCount.value === 0),
    isFetching,
    refetch,
    isGone,
  }
}
