/*
 * Reads and changes the trainer's own programs. The current program is cached in two parts, its id
 * under one key and the program under the key of its detail, and `useSelfProgram` joins both
 * again. Writes go through `useWrite`: a finished activation or completion is entered into the
 * cached history and details by `changeState`, and `listStale` names the queries to reload.
 */
import { useQuery, useQueryClient, type QueryClient, type QueryKey } from '@tanstack/vue-query'
import { computed, toValue, type MaybeRefOrGetter } from 'vue'

import { forgetRecord } from '@/core/forgetRecord'
import { joinQueries } from '@/core/joinQueries'
import { changeAnswer, useQueryById, useWrite, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { persistQueryByKey } from '@/core/queryPersistence'
import {
  afterActivation,
  isStarted,
  type SelfProgramHistoryItem,
  type SelfTrainingProgram,
} from '@/domain/program'

import { foreseePlan } from './foreseenWrites'
import { useNewSelfProgram } from './newPrograms'
import { selfProgramsApi } from './selfProgramsApi'
import { templatesApi } from './templatesApi'

const MINUTE = 60_000
const { food, programs, selfTraining } = queryKeys

/** Null for a deleted program. */
export function useSelfProgramDetail(programId: RecordId) {
  const query = useQueryById(programId, selfTraining.programDetail, selfProgramsApi.getById)
  return { ...query, data: computed(() => query.data.value && foreseePlan(query.data.value)) }
}

/**
 * The id of the trainer's current program, or null. The program itself is cached under its own key, where
 * editor and workout update it.
 */
export function useSelfProgramId(enabled: MaybeRefOrGetter<boolean> = true) {
  const queryClient = useQueryClient()
  return useQuery({
    queryKey: selfTraining.program(),
    async queryFn({ signal }): Promise<string | null> {
      const program = await selfProgramsApi.getCurrent(signal)
      if (!program) return null
      const detailKey = selfTraining.programDetail(program.id)
      // Doesn't replace a cached program, which may be newer than this answer.
      if (queryClient.getQueryData(detailKey) === undefined) {
        queryClient.setQueryData(detailKey, program)
        // The id is returned only after this, so a failure here fails the id's query as well.
        await persistQueryByKey(detailKey, queryClient)
      }
      return program.id
    },
    staleTime: 5 * MINUTE,
    enabled: () => toValue(enabled),
  })
}

/** The trainer's current program, or null. */
export function useSelfProgram(enabled: MaybeRefOrGetter<boolean> = true) {
  const current = useSelfProgramId(enabled)
  // A getter, so the detail follows when the id arrives or changes. While disabled the id is null,
  // even if one is cached.
  const detail = useSelfProgramDetail(() => (toValue(enabled) ? current.data.value : null))
  // With null for the id the answer is known without a detail. Otherwise undefined means not read
  // yet, and a detail of null, a deleted program, is passed on.
  const program = computed(() => (current.data.value === null ? null : detail.data.value))
  return joinQueries(program, [current, detail])
}

export const useSelfProgramHistory = () =>
  useQuery({
    queryKey: selfTraining.history(),
    queryFn: selfProgramsApi.getHistory,
    staleTime: 5 * MINUTE,
  })

/** Queries to reload after a change, including the food diary, whose targets depend on training days. */
const listStale = (): QueryKey[] => [
  selfTraining.program(),
  selfTraining.history(),
  programs.all(),
  food.self.all(),
]

const NOT_SAVED = 'Не удалось сохранить программу'

export const useAssignSelfProgramFromTemplate = () =>
  useWrite({
    write: useNewSelfProgram({
      send: selfProgramsApi.assignFromTemplate,
      readOriginal: ({ templateId }) => templatesApi.readTemplate(templateId),
    }),
    ifLost: 'looksItself',
    listStale,
    failure: NOT_SAVED,
  })

export const useCreateSelfProgramFromScratch = () =>
  useWrite({
    write: useNewSelfProgram({ send: selfProgramsApi.createFromScratch }),
    ifLost: 'looksItself',
    listStale,
    failure: NOT_SAVED,
  })

/** Shows a program's new state even if the next reading fails. Activating it completes the running one. */
function changeState(queryClient: QueryClient, id: string, status: 'Active' | 'Completed'): void {
  // One function serves the history's items and the details alike, so both show the same state.
  const change = afterActivation(id, status)
  changeAnswer<SelfProgramHistoryItem[]>(queryClient, selfTraining.history(), (list) =>
    list.map(change),
  )
  // Has to be read before the last line replaces it, or the program that was running until now
  // would keep its old state in its detail.
  const current = queryClient.getQueryData<string | null>(selfTraining.program())
  // With `a` current, activating `b` changes both details; with `b` or nothing current, the set
  // holds only `b`.
  for (const programId of new Set([id, current ?? id])) {
    changeAnswer<SelfTrainingProgram>(queryClient, selfTraining.programDetail(programId), change)
  }
  // Completing leaves the cached id in place, and `listStale` names it for reloading.
  if (status === 'Active') changeAnswer(queryClient, selfTraining.program(), () => id)
}

export function useActivateSelfProgram() {
  // Taken during setup, since the callbacks below run later, when nothing can be injected.
  const queryClient = useQueryClient()
  return useWrite({
    write: selfProgramsApi.activate,
    // `activate` resolves to nothing, so whether it took effect is read from the program itself.
    wasDone: async (id) => isStarted(await selfProgramsApi.getById(id)),
    whenDone: (id) => changeState(queryClient, id, 'Active'),
    listStale,
    failure: 'Не удалось активировать программу',
  })
}

export function useCompleteSelfProgram() {
  const queryClient = useQueryClient()
  return useWrite({
    write: selfProgramsApi.complete,
    // A deleted program is null and so doesn't count as completed.
    wasDone: async (id) => (await selfProgramsApi.getById(id))?.status === 'Completed',
    whenDone: (id) => changeState(queryClient, id, 'Completed'),
    listStale,
    failure: 'Не удалось завершить программу',
  })
}

export function useDeleteSelfProgram() {
  const queryClient = useQueryClient()
  return useWrite({
    write: selfProgramsApi.deleteProgram,
    ifLost: 'sendAgain',
    whenDone: (id) => forgetRecord(queryClient, id, selfTraining.programDetail(id)),
    listStale,
  })
}
