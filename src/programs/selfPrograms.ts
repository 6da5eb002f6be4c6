import { useQuery, useQueryClient, type QueryKey } from '@tanstack/vue-query'
import { computed, toValue, type MaybeRefOrGetter } from 'vue'

import { forgetRecord } from '@/core/forgetRecord'
import { joinQueries } from '@/core/joinQueries'
import { removeSurely, sendSurely } from '@/core/lostAnswers'
import { useQueryById, useWrite, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { persistQueryByKey } from '@/core/queryPersistence'
import type { ProgramStatus } from '@/domain/program'

import { foreseePlan } from './foreseenWrites'
import { selfProgramsApi } from './selfProgramsApi'

const MINUTE = 60_000
const { food, programs, selfTraining } = queryKeys

/** Null for a program that is gone. */
export function useSelfProgramDetail(programId: RecordId) {
  const query = useQueryById(programId, selfTraining.programDetail, selfProgramsApi.getById)
  return { ...query, data: computed(() => query.data.value && foreseePlan(query.data.value)) }
}

/**
 * Which program the trainer follows now; null when there is none. Only its id is kept here: the
 * program is the one that the editor and the workout change.
 */
export function useSelfProgramId(enabled: MaybeRefOrGetter<boolean> = true) {
  const queryClient = useQueryClient()
  return useQuery({
    queryKey: selfTraining.program(),
    async queryFn({ signal }): Promise<string | null> {
      const program = await selfProgramsApi.getCurrent(signal)
      if (!program) return null
      const detailKey = selfTraining.programDetail(program.id)
      // What is known already is read by itself, and may have been changed since this was asked.
      if (queryClient.getQueryData(detailKey) === undefined) {
        queryClient.setQueryData(detailKey, program)
        await persistQueryByKey(detailKey, queryClient)
      }
      return program.id
    },
    staleTime: 5 * MINUTE,
    enabled: () => toValue(enabled),
  })
}

/** The trainer's own program of now; null when there is none. */
export function useSelfProgram(enabled: MaybeRefOrGetter<boolean> = true) {
  const current = useSelfProgramId(enabled)
  const detail = useSelfProgramDetail(() => (toValue(enabled) ? current.data.value : null))
  const program = computed(() => (current.data.value === null ? null : detail.data.value))
  return joinQueries(program, [current, detail])
}

export const useSelfProgramHistory = () =>
  useQuery({
    queryKey: selfTraining.history(),
    queryFn: selfProgramsApi.getHistory,
    staleTime: 5 * MINUTE,
  })

/** The lists of all programs show the trainer's own among them; food has other targets on training days. */
const listStale = (): QueryKey[] => [
  selfTraining.program(),
  selfTraining.history(),
  programs.all(),
  food.self.all(),
]

export const useAssignSelfProgramFromTemplate = () =>
  useWrite(selfProgramsApi.assignFromTemplate, listStale, null)

export const useCreateSelfProgramFromScratch = () =>
  useWrite(selfProgramsApi.createFromScratch, listStale, null)

/** When an answer is lost, the program tells whether it has got there. */
const changeStatus =
  (send: (id: string) => Promise<void>, isThere: (status: ProgramStatus) => boolean) =>
  (id: string): Promise<void> =>
    sendSurely(
      () => send(id),
      () => selfProgramsApi.getById(id),
      ({ status }) => isThere(status),
    )

export const useActivateSelfProgram = () =>
  useWrite(
    changeStatus(selfProgramsApi.activate, (status) => status !== 'Draft'),
    listStale,
    'Не удалось активировать программу',
  )

export const useCompleteSelfProgram = () =>
  useWrite(
    changeStatus(selfProgramsApi.complete, (status) => status === 'Completed'),
    listStale,
    'Не удалось завершить программу',
  )

export function useDeleteSelfProgram() {
  const queryClient = useQueryClient()
  return useWrite(async (id: string) => {
    await removeSurely(
      () => selfProgramsApi.deleteProgram(id),
      async () => (await selfProgramsApi.getById(id)) !== null,
    )
    await forgetRecord(queryClient, id, selfTraining.programDetail(id))
  }, listStale)
}
