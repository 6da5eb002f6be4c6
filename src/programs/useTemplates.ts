import { toValue, type MaybeRefOrGetter } from 'vue'

import { useProgramTemplates } from './queries'

/** The templates that a new program can be made of. */
export const useTemplates = (searchTerm?: MaybeRefOrGetter<string | undefined>) =>
  useProgramTemplates(() => ({
    page: 1,
    pageSize: 50,
    searchTerm: toValue(searchTerm) || undefined,
  }))
