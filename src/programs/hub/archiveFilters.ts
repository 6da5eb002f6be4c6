/*
 * Holds the choices made in the archive's filter form and turns them into search parameters, in
 * which undefined means no restriction.
 */
import { computed, ref } from 'vue'

import type { ArchiveFilters } from '@/domain/programRequests'

export type ProgramOwner = 'all' | 'clients' | 'personal'

interface Choices {
  clientId: string
  /** The earliest date, YYYY-MM-DD; empty without a limit. */
  from: string
  to: string
  owner: ProgramOwner
}

const begin = (): Choices => ({ clientId: '', from: '', to: '', owner: 'all' })

/**
 * False is a real restriction, to clients' programs. That is why isNarrowed compares with
 * undefined instead of testing for truth.
 */
const IS_PERSONAL = { all: undefined, clients: false, personal: true }

/** Filters for the list of past programs. */
export function useArchiveFilters() {
  const choices = ref(begin())
  const search = computed<ArchiveFilters>(() => ({
    clientId: choices.value.clientId || undefined,
    from: choices.value.from || undefined,
    to: choices.value.to || undefined,
    isPersonal: IS_PERSONAL[choices.value.owner],
  }))
  return {
    choices,
    search,
    isNarrowed: computed(() => Object.values(search.value).some((value) => value !== undefined)),
    // A new object replaces the choices, so all filters are reset in one step.
    reset: () => void (choices.value = begin()),
  }
}
