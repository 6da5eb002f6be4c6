/*
 * Gives pages their programs and templates as vue-query results: single records by id, and lists
 * by filters or page. A program's own reading is merged with what the launch query knows of it,
 * and the outcome then passes through `foreseePlan`; `useAssignedProgram` builds on that result
 * and holds back incomplete programs. Lists share one helper, in which the same copy of the
 * filters forms both the cache key and the request.
 */
import { keepPreviousData, useQuery, type QueryKey } from '@tanstack/vue-query'
import { computed, toValue, type MaybeRefOrGetter } from 'vue'

import { useQueryById, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { PageRequest } from '@/core/usePagedQuery'
import type { AssignedProgram } from '@/domain/program'
import type { ArchiveFilters, TemplateFilters } from '@/domain/programRequests'
import type { LaunchedProgram } from '@/domain/workoutLaunch'

import { programsApi } from './api'
import { foreseePlan } from './foreseenWrites'
import { renewProgram } from './launchedProgram'
import { useLaunchedCard } from './launchQuery'
import { templatesApi } from './templatesApi'

const { programs } = queryKeys

export const useClientPrograms = (clientId: RecordId) =>
  useQueryById(clientId, programs.assigned, programsApi.getForClient)

/**
 * Null for a deleted program. Until the program itself was read, the result may be the incomplete one from
 * `workout-launch`.
 */
export function useKnownProgram(programId: RecordId) {
  const query = useQueryById<AssignedProgram | null>(
    programId,
    programs.assignedDetail,
    programsApi.getById,
  )
  const launched = useLaunchedCard(programId)
  const data = computed((): AssignedProgram | LaunchedProgram | null | undefined => {
    const card = launched.data.value
    // An unread query has the time 0, so a card that was read wins until the program itself is. On
    // equal times the program's own reading wins.
    const isNews = launched.dataUpdatedAt.value > query.dataUpdatedAt.value
    const program = card && isNews ? renewProgram(card.program, query.data.value) : query.data.value
    // Null and undefined pass through unchanged, so a deleted program stays distinct from one that
    // is still loading.
    return program && foreseePlan(program)
  })
  return { ...query, data }
}

/** Like `useKnownProgram`, but undefined until the complete program was read. */
export function useAssignedProgram(programId: RecordId) {
  const { data, ...query } = useKnownProgram(programId)
  const program = computed(() => {
    if (!data.value) return data.value
    // Tests for the property, not its value: even a null `duration` counts as complete.
    return 'duration' in data.value ? data.value : undefined
  })
  return { ...query, data: program }
}

export const useProgramTemplate = (templateId: RecordId) =>
  useQueryById(templateId, programs.templateDetail, templatesApi.getTemplate)

/** The former page is shown until the next one arrives. */
function useListPage<Filters extends object, Data>(
  filters: MaybeRefOrGetter<Filters>,
  toKey: (filters: Filters) => QueryKey,
  read: (filters: Filters) => Promise<Data>,
) {
  return useQuery(() => {
    // Copying reads each property inside the getter, so a change to a single field of a reactive
    // object yields a new key. It also keeps key and request in step if the caller changes the
    // object later.
    const current = { ...toValue(filters) }
    return {
      queryKey: toKey(current),
      queryFn: () => read(current),
      placeholderData: keepPreviousData,
    }
  })
}

export const useProgramTemplates = (filters: MaybeRefOrGetter<TemplateFilters>) =>
  useListPage(filters, programs.list, templatesApi.getTemplates)

export const useArchivedPrograms = (filters: MaybeRefOrGetter<ArchiveFilters>) =>
  useListPage(filters, programs.archive, programsApi.getArchive)

/** One page of active programs or drafts, including the trainer's own. */
const useProgramsByStatus = (
  status: 'active' | 'draft',
  toKey: (page: number, pageSize: number) => QueryKey,
  request: MaybeRefOrGetter<PageRequest>,
) =>
  useListPage(
    request,
    ({ page, pageSize }) => toKey(page, pageSize),
    ({ page, pageSize }) => programsApi.getByStatus(status, page, pageSize),
  )

export const useActivePrograms = (request: MaybeRefOrGetter<PageRequest>) =>
  useProgramsByStatus('active', programs.active, request)

export const useDraftPrograms = (request: MaybeRefOrGetter<PageRequest>) =>
  useProgramsByStatus('draft', programs.drafts, request)
