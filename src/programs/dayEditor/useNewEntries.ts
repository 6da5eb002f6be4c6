import { hashKey, useQueryClient, type QueryKey } from '@tanstack/vue-query'
import { nextTick, type Ref } from 'vue'

import { getIdentitySignal } from '@/core/identityChange'
import { inTurn } from '@/core/inTurn'
import { askPatiently } from '@/core/lostAnswers'
import { wait } from '@/core/timeout'
import { addEntry } from '@/domain/planChanges'
import type { ProgramDayEntry, ProgramPlan } from '@/domain/program'
import type { NewEntry } from '@/domain/programRequests'
import { useUnsavedInput } from '@/ui/useUnsavedInput'

import { isAddedExercise, type useEntryMutations } from '../entryMutations'
import { showWhile } from '../foreseenWrites'
import type { PlanScope } from '../plans'
import { registerOpenPrescription } from '../prescription/openPrescriptions'
import { readPlan, type OfEntry } from '../programWrites'

/** One addition at a time: the answer has no id, so the new exercise is found by comparing the plan. */
const addInTurn = inTurn((add: () => Promise<string | undefined>) => add())

const hashFigures = (entry?: ProgramDayEntry): string =>
  hashKey([entry?.prescription, entry?.intensityTechniqueId, entry?.individualSetPrescriptions])

/** Milliseconds between two additions of which the second has waited for the first. */
const AT_ONCE = 100

/** Milliseconds that figures of another device may take to arrive on a slow line. */
const ON_THEIR_WAY = 5000

/**
 * Shows new exercises at once, with temporary ids, so that they can be edited before the service's answer.
 */
export function useNewEntries(
  { plan, toKey }: PlanScope & { plan: Ref<ProgramPlan> },
  { addExercise }: Pick<ReturnType<typeof useEntryMutations>, 'addExercise'>,
) {
  const queryClient = useQueryClient()
  /** The service's ids by temporary id; undefined for refused exercises. */
  const additions = new Map<string, Promise<string | undefined>>()
  const pending = new Set<string>()
  let latestStep = Promise.resolve()
  /** By the id of an added exercise: the ids of all equal ones that were added at the same moment. */
  const twins = new Map<string, { ids: readonly string[]; defaults: string }>()
  const firstIds = new Map<string, string>()

  const listStored = (queryKey: QueryKey, dayId: string): readonly ProgramDayEntry[] =>
    queryClient.getQueryData<ProgramPlan>(queryKey)?.trainingDays.find(({ id }) => id === dayId)
      ?.exercises ?? []

  /**
   * Reads the plan until it shows the addition, also after failures and when the page was left: later
   * exercises and typed figures wait for the id.
   */
  const waitForPlan = (
    queryKey: QueryKey,
    findId: () => string | undefined,
  ): Promise<string | undefined> =>
    new Promise((resolve) => {
      const since = Date.now()
      const ending = new AbortController()
      const end = (): void => {
        stop()
        ending.abort()
        resolve(findId())
      }
      const look = (): void => {
        const state = queryClient.getQueryState(queryKey)
        if (findId() || !state || state.dataUpdatedAt >= since) end()
      }
      const stop = queryClient.getQueryCache().subscribe(look)
      look()
      if (!ending.signal.aborted) {
        askPatiently(() => readPlan(queryClient, queryKey), ending.signal).catch(end)
      }
    })

  /** When the plan was last read after an addition. */
  let wasReadAt = -Infinity

  /**
   * Shows which entries others have added, unless the addition directly follows another one. Without an
   * answer, the addition itself fails, or the cached plan has to do.
   */
  async function readBefore(queryKey: QueryKey): Promise<void> {
    if (performance.now() - wasReadAt < AT_ONCE) return
    await readPlan(queryClient, queryKey).catch(() => undefined)
  }

  /**
   * Resolves to false if the service refused the exercise. `describe` returns the request, and the entry as
   * the service will store it: the trainer may have changed the own copy of a base exercise.
   */
  function add(
    shown: ProgramDayEntry,
    dayId: string,
    describe: () => Promise<{ data: NewEntry; entry: ProgramDayEntry }>,
  ): Promise<boolean> {
    const programId = plan.value.id
    const queryKey = toKey(programId)
    let findStored = (_entries: readonly ProgramDayEntry[]): ProgramDayEntry | undefined =>
      undefined

    async function send(): Promise<string | undefined> {
      const [{ data, entry }] = await Promise.all([describe(), readBefore(queryKey)])
      const known = new Set(listStored(queryKey, dayId).map(({ id }) => id))
      const isIt = (stored: ProgramDayEntry): boolean =>
        !known.has(stored.id) &&
        !additions.has(stored.id) &&
        isAddedExercise(stored, { data, entry })
      findStored = (entries) => entries.find(isIt)
      const foundId = await addExercise.mutateAsync({ programId, dayId, data, entry })
      // Added by an earlier try whose answer was lost.
      if (foundId) findStored = (entries) => entries.find(({ id }) => id === foundId)
      const id = await waitForPlan(queryKey, () => findStored(listStored(queryKey, dayId))?.id)
      if (id) {
        firstIds.set(id, shown.id)
        const equal = listStored(queryKey, dayId).filter(isIt)
        if (equal.length > 1) {
          twins.set(id, { ids: equal.map((twin) => twin.id), defaults: hashFigures(entry) })
        }
      }
      wasReadAt = performance.now()
      return id
    }

    const change = addEntry(dayId, shown, (entries) => findStored(entries))
    const addition = showWhile({ programId, change }, () => addInTurn(send))
      .catch(() => undefined) // the mutation has shown the error
      .finally(() => pending.delete(shown.id))
    const isAdded = addition.then((id) => id !== undefined)
    additions.set(shown.id, addition)
    pending.add(shown.id)
    const release = registerOpenPrescription({
      check: () => true,
      finish: () => isAdded,
      drop: () => undefined,
    })
    void isAdded.then(release)
    return isAdded
  }

  async function runAfter(former: Promise<void>, step: () => void): Promise<void> {
    await former
    // oxlint-disable-next-line no-await-in-loop -- more exercises may be added meanwhile
    while (pending.size > 0) await Promise.all(additions.values())
    await nextTick()
    step()
    // The next step has to begin with the new order, which the write shows within this task.
    await new Promise((resolve) => setTimeout(resolve))
  }

  /**
   * When another device adds the same exercise at the same moment, nobody knows whose is whose. The figures
   * then go to one that has none yet, and to the next one if the other device has overwritten them.
   */
  async function saveFigures(
    { programId, dayId, entryId }: OfEntry,
    save: (entryId: string) => Promise<unknown>,
  ): Promise<void> {
    const equal = twins.get(entryId)
    if (!equal) return void (await save(entryId))

    const queryKey = toKey(programId)
    const readFigures = (id: string): string =>
      hashFigures(listStored(queryKey, dayId).find((entry) => entry.id === id))
    const findFree = async (): Promise<string | undefined> => {
      await readPlan(queryClient, queryKey).catch(() => undefined)
      return equal.ids.find((id) => readFigures(id) === equal.defaults)
    }

    let target: string | undefined = (await findFree()) ?? entryId
    while (target) {
      await save(target)
      const saved = readFigures(target)
      await wait(ON_THEIR_WAY, getIdentitySignal())
      const free = await findFree()
      target = readFigures(target) === saved ? undefined : free
    }
    twins.delete(entryId)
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
    saveFigures,
    isNew: (id: string): boolean => additions.has(id),
    /** The temporary id, which stays the key of an exercise's typed values. */
    toFirstId: (id: string): string => firstIds.get(id) ?? id,
    /** Resolves to the service's id; undefined for a refused exercise. */
    waitForId: async (id: string): Promise<string | undefined> =>
      additions.has(id) ? additions.get(id) : id,
    /** Runs the step after all additions and former steps, for requests that contain all ids of a day. */
    whenAdded: (step: () => void): Promise<void> => (latestStep = runAfter(latestStep, step)),
  }
}
