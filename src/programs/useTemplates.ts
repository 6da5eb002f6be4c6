import { toValue, type MaybeRefOrGetter } from 'vue'

import { useProgramTemplates } from './queries'

/** Templates for creating a program. */
export const useTemplates = (searchTerm?: MaybeRefOrGetter<string | undefined>) =>
  useProgramTemplates(() => ({
    page: 1,
    pageSize: 50,
    searchTerm: toValue(searchTerm) || undefined,
  }))
