import { useQueryClient, type QueryKey } from '@tanstack/vue-query'
import { nextTick, onScopeDispose, type Ref } from 'vue'

import { inTurn } from '@/core/inTurn'
import { addEntry } from '@/domain/planChanges'
import type { ProgramDayEntry, ProgramPlan } from '@/domain/program'
import type { NewEntry } from '@/domain/programRequests'
import { useUnsavedInput } from '@/ui/useUnsavedInput'

import type { useEntryMutations } from '../entryMutations'
import { showWhile } from '../foreseenWrites'
import type { PlanScope } from '../plans'
import { registerOpenPrescription } from '../prescription/openPrescriptions'

/** The answer doesn't say which exercise is new. With one at a time, the plan does. */
const addInTurn = inTurn((add: () => Promise<string | undefined>) => add())

/** Exercises that are shown and edited while the service is still adding them. */
export function useNewEntries(
  { plan, toKey }: PlanScope & { plan: Ref<ProgramPlan> },
  { addExercise }: Pick<ReturnType<typeof useEntryMutations>, 'addExercise'>,
) {
  const queryClient = useQueryClient()
  /** By the ids that they have until the service has given them others; undefined for a refused one. */
  const additions = new Map<string, Promise<string | undefined>>()
  const pending = new Set<string>()
  const firstIds = new Map<string, string>()

  const listStored = (queryKey: QueryKey, dayId: string): readonly ProgramDayEntry[] =>
    queryClient.getQueryData<ProgramPlan>(queryKey)?.trainingDays.find(({ id }) => id === dayId)
      ?.exercises ?? []

  const hasLeft = new Promise<void>((resolve) => onScopeDispose(resolve))

  /** When the connection breaks now, the plan is read once it is back. */
  const waitForPlan = (
    queryKey: QueryKey,
    findId: () => string | undefined,
  ): Promise<string | undefined> =>
    new Promise((resolve) => {
      const since = Date.now()
      const look = (): void => {
        const id = findId()
        const state = queryClient.getQueryState(queryKey)
        if (!id && state && state.dataUpdatedAt < since) return
        stop()
        resolve(id)
      }
      const stop = queryClient.getQueryCache().subscribe(look)
      void hasLeft.then(stop).then(() => resolve(undefined))
      look()
      if (!findId()) void queryClient.invalidateQueries({ queryKey })
    })

  /** Tells whether it was added, once that is known. */
  function add(
    entry: ProgramDayEntry,
    dayId: string,
    describe: () => Promise<NewEntry>,
  ): Promise<boolean> {
    const programId = plan.value.id
    const queryKey = toKey(programId)
    let findStored = (_entries: readonly ProgramDayEntry[]): ProgramDayEntry | undefined =>
      undefined

    async function send(): Promise<string | undefined> {
      const data = await describe()
      const known = new Set(listStored(queryKey, dayId).map(({ id }) => id))
      findStored = (entries) =>
        entries.find(
          ({ id, originalExerciseId = data.exerciseId }) =>
            !known.has(id) && !additions.has(id) && originalExerciseId === data.exerciseId,
        )
      const foundId = await addExercise.mutateAsync({ programId, dayId, data })
      // An earlier try had done the work, and its answer was lost.
      if (foundId) findStored = (entries) => entries.find(({ id }) => id === foundId)
      const id = await waitForPlan(queryKey, () => findStored(listStored(queryKey, dayId))?.id)
      if (id) firstIds.set(id, entry.id)
      return id
    }

    const change = addEntry(dayId, entry, (entries) => findStored(entries))
    const addition = showWhile({ programId, change }, () => addInTurn(send))
      .catch(() => undefined) // the write has told why
      .finally(() => pending.delete(entry.id))
    const isAdded = addition.then((id) => id !== undefined)
    additions.set(entry.id, addition)
    pending.add(entry.id)
    const release = registerOpenPrescription({
      check: () => true,
      finish: () => isAdded,
      drop: () => undefined,
    })
    void isAdded.then(release)
    return isAdded
  }

  useUnsavedInput({
    isChanged: () => pending.size > 0,
    giveUp: () => undefined,
    question: {
      title: 'Уйти, не дождавшись ответа?',
      description: 'Упражнения ещё добавляются. Добавлены ли они, станет видно позже.',
      confirmText: 'Уйти',
      cancelText: 'Остаться',
    },
  })

  return {
    add,
    isNew: (id: string): boolean => additions.has(id),
    /** What was typed for an exercise stays with it when it gets another id. */
    toFirstId: (id: string): string => firstIds.get(id) ?? id,
    /** The id by which the service knows it; undefined when it has refused it. */
    waitForId: async (id: string): Promise<string | undefined> =>
      additions.has(id) ? additions.get(id) : id,
    /** For steps that name all exercises of a day. */
    async whenAdded(step: () => void): Promise<void> {
      if (pending.size > 0) {
        await Promise.all(additions.values())
        await nextTick()
      }
      step()
    },
  }
}
