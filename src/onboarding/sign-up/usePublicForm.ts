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

/** Loads the form behind a public link; an invalid or expired link is forgotten. */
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
    staleTime: Infinity, // the questions must not change while the form is filled in
  })
  const isGone = computed(() => isPublicLinkRejected(error.value) || data.value?.isValid === false)
  watchEffect(() => isGone.value && clearPublicCapability(kind, id))

  return {
    form: data,
    /** The reason why the form couldn't be loaded; null during a retry. */
    error,
    isLoading: computed(() => !data.value && errorUpdateCount.value === 0),
    isFetching,
    refetch,
    isGone,
  }
}
