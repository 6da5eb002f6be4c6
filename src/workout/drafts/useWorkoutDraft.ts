import { computed, readonly, ref, shallowReactive, watch } from 'vue'

import { useDraftParts } from '@/core/drafts'
import type { ProgramDayEntry } from '@/domain/program'
import { useAuthStore } from '@/identity/authStore'

import {
  hasContent,
  isEmpty,
  listEntryIds,
  mergeEntered,
  NOTHING_ENTERED,
  readEntered,
  readPlan,
  writeEntered,
  type KeptExercise,
  type StoredDraft,
  type WorkoutPlan,
} from './content'
import {
  emptyDraft,
  joinUndated,
  readDraft,
  removeDraft,
  sweepDrafts,
  toDraftKey,
  toExercisePlace,
  UNDATED,
  writeDraft,
  type DraftPlace,
} from './storage'
import { useDraftOperations } from './useDraftOperations'

/** False when the storage is full. */
function changeDraft(key: string, change: (draft: StoredDraft) => StoredDraft): boolean {
  const draft = change(readDraft(key) ?? emptyDraft())
  if (hasContent(draft) || draft.hasBegun) return writeDraft(key, draft)
  removeDraft(key)
  return true
}

function openDraft(key: string): StoredDraft {
  joinUndated(key)
  return readDraft(key) ?? emptyDraft()
}

/** The entered, unrecorded values of a workout. Nothing is stored while `getPlace` returns null. */
export function useWorkoutDraft(getPlace: () => DraftPlace | null) {
  const auth = useAuthStore()
  const wasRestored = ref(false)
  const changesElsewhere = shallowReactive(new Map<string, number>())

  const key = computed(() => {
    const scope = auth.durableAuthorizationScopeId
    const place = getPlace()
    return scope && place && toDraftKey(scope, place)
  })

  const makeCardAnew = (entryId: string): void =>
    void changesElsewhere.set(entryId, (changesElsewhere.get(entryId) ?? 0) + 1)

  const exercises = useDraftParts<KeptExercise>(
    key,
    {
      read(key) {
        const draft = openDraft(key)
        return listEntryIds(draft)
          .map((entryId): [string, KeptExercise] => [entryId, readEntered(draft, entryId)])
          .filter(([, entered]) => !isEmpty(entered))
      },
      write: (key, changes) =>
        changeDraft(key, (draft) =>
          [...changes].reduce(
            (draft, [entryId, entered]) => writeEntered(draft, entryId, entered ?? NOTHING_ENTERED),
            draft,
          ),
        ),
      merge: mergeEntered,
    },
    makeCardAnew,
  )
  const decisions = useDraftParts<WorkoutPlan[keyof WorkoutPlan]>(key, {
    read: (key) => Object.entries(readPlan(openDraft(key))),
    write: (key, changes) =>
      changeDraft(key, (draft) => ({ ...draft, ...Object.fromEntries(changes) })),
  })
  const plan = computed<WorkoutPlan>(() => ({
    ...readPlan(emptyDraft()),
    ...Object.fromEntries(decisions.parts),
  }))
  const operations = useDraftOperations(() => key.value)

  watch(
    key,
    (key) => {
      operations.follow()
      const draft = key && readDraft(key)
      wasRestored.value = draft ? hasContent(draft) : false
      if (auth.durableAuthorizationScopeId) sweepDrafts(auth.durableAuthorizationScopeId)
    },
    { immediate: true, flush: 'sync' },
  )

  function flush(): boolean {
    const areExercisesKept = exercises.flush()
    return decisions.flush() && areExercisesKept
  }

  const entered = (entryId: string): Readonly<KeptExercise> =>
    exercises.parts.get(entryId) ?? NOTHING_ENTERED

  function enter(entryId: string, changes: Partial<KeptExercise>): void {
    const now = { ...entered(entryId), ...changes }
    exercises.set(entryId, isEmpty(now) ? undefined : now)
  }

  function decide(changes: Partial<WorkoutPlan>): void {
    for (const [name, decision] of Object.entries(changes)) decisions.set(name, decision)
  }

  return {
    plan,
    /** The draft already had content when it was opened. */
    wasRestored: readonly(wasRestored),
    /** False when the draft couldn't be saved because the storage is full. */
    isKept: computed(() => exercises.isKept.value && decisions.isKept.value),
    entered,
    /** The exercises with entered values, as they were in the program at that time. */
    listExercises: (): ProgramDayEntry[] =>
      [...exercises.parts.values()].flatMap(({ exercise }) => exercise ?? []),
    /**
     * Part of the card's key: grows when another tab changes the exercise, so that the card is recreated.
     */
    countChangesElsewhere: (entryId: string): number => changesElsewhere.get(entryId) ?? 0,

    /** The key under which an exercise's videos are stored. It can't change later: wait for the date. */
    placeOf: (entryId: string): string | undefined =>
      key.value && getPlace()?.date !== UNDATED ? toExercisePlace(key.value, entryId) : undefined,
    enter,
    /** Called when the entered values were changed by another part of the page than their card. */
    replace(entryId: string, entered: KeptExercise): void {
      enter(entryId, entered)
      makeCardAnew(entryId)
    },
    /** Discards what the exercise's card still shows after its result was deleted. */
    makeCardAnew,
    /** Called when a correction was saved by another part of the page while its card still shows it. */
    closeCorrection(entryId: string): void {
      enter(entryId, { correction: undefined })
      makeCardAnew(entryId)
    },
    /** Removes a recorded or skipped exercise from the draft. */
    remove(entryId: string): void {
      operations.retire(entryId)
      exercises.set(entryId, undefined)
      const { deferredEntryIds } = plan.value
      const others = deferredEntryIds.filter((id) => id !== entryId)
      if (others.length < deferredEntryIds.length) decide({ deferredEntryIds: others })
      flush()
    },
    decide,
    flush,
    operations,
    /** Removes the draft of a finished workout. */
    clear(): void {
      exercises.forget()
      decisions.forget()
      wasRestored.value = false
      if (key.value) removeDraft(key.value)
      operations.follow()
    },
  }
}

export type WorkoutDraft = ReturnType<typeof useWorkoutDraft>
