import { useEventListener } from '@vueuse/core'
import { computed, onScopeDispose, readonly, ref, shallowReactive, shallowRef, watch } from 'vue'

import type { ProgramDayEntry } from '@/domain/program'
import { useAuthStore } from '@/identity/authStore'

import {
  hasContent,
  isEmpty,
  listEntryIds,
  NOTHING_ENTERED,
  readEntered,
  readPlan,
  writeEntered,
  type KeptExercise,
  type WorkoutPlan,
} from './content'
import {
  emptyDraft,
  readDraft,
  removeDraft,
  sweepDrafts,
  toDraftKey,
  writeDraft,
  type DraftPlace,
} from './storage'
import { useDraftOperations } from './useDraftOperations'

/** This much typing is lost at most with a tab that ends without a word. */
const WRITE_DELAY = 500
/** Tabs learn of each other's writes a moment later: one may undo what it has not heard of yet. */
const UNHEARD_OF = WRITE_DELAY + 1000

/**
 * What is entered of a workout and not recorded yet: here as it is now, and on the device, where it
 * outlives the page. Tabs share it: each writes only what was changed in it, and follows the others.
 * Nothing is kept as long as the place is not known.
 */
export function useWorkoutDraft(getPlace: () => DraftPlace | null) {
  const auth = useAuthStore()
  const exercises = shallowReactive(new Map<string, KeptExercise>())
  const plan = shallowRef<WorkoutPlan>(readPlan(emptyDraft()))
  const wasRestored = ref(false)
  const isKept = ref(true)
  const changesElsewhere = shallowReactive(new Map<string, number>())

  const changedExercises = new Set<string>()
  const changedAt = new Map<string, number>()
  let changedPlan: Partial<WorkoutPlan> = {}
  let openKey: string | null = null
  let timer: ReturnType<typeof setTimeout> | undefined
  const operations = useDraftOperations(() => openKey)

  function setEntered(entryId: string, entered: KeptExercise): void {
    if (isEmpty(entered)) exercises.delete(entryId)
    else exercises.set(entryId, entered)
  }

  const makeCardAnew = (entryId: string): void =>
    void changesElsewhere.set(entryId, (changesElsewhere.get(entryId) ?? 0) + 1)

  function forgetChanges(): void {
    clearTimeout(timer)
    timer = undefined
    changedExercises.clear()
    changedPlan = {}
  }

  /** False when the device has no room; the next change tries again. */
  function flush(): boolean {
    clearTimeout(timer)
    timer = undefined
    const hasChanged = changedExercises.size > 0 || Object.keys(changedPlan).length > 0
    if (!openKey || !hasChanged) return true
    const draft = [...changedExercises].reduce(
      (draft, entryId) => writeEntered(draft, entryId, exercises.get(entryId) ?? NOTHING_ENTERED),
      { ...(readDraft(openKey) ?? emptyDraft()), ...changedPlan },
    )
    if (!hasContent(draft)) removeDraft(openKey)
    isKept.value = !hasContent(draft) || writeDraft(openKey, draft)
    if (isKept.value) forgetChanges()
    return isKept.value
  }

  function open(key: string | null): void {
    forgetChanges()
    changedAt.clear()
    openKey = key
    operations.follow()
    const draft = (key && readDraft(key)) || emptyDraft()
    exercises.clear()
    for (const entryId of listEntryIds(draft)) setEntered(entryId, readEntered(draft, entryId))
    plan.value = readPlan(draft)
    wasRestored.value = hasContent(draft)
  }

  function markChanged(entryId: string): void {
    changedExercises.add(entryId)
    changedAt.set(entryId, Date.now())
  }

  const wasJustChanged = (entryId: string): boolean =>
    Date.now() - (changedAt.get(entryId) ?? 0) < UNHEARD_OF

  /** What was changed here as well stays: it is written a moment later, once more where need be. */
  function follow(): void {
    const draft = (openKey && readDraft(openKey)) || emptyDraft()
    for (const entryId of new Set([...exercises.keys(), ...listEntryIds(draft)])) {
      const before = exercises.get(entryId) ?? NOTHING_ENTERED
      const entered = readEntered(draft, entryId)
      const isSame = JSON.stringify(entered) === JSON.stringify(before)
      if (isSame || changedExercises.has(entryId)) continue
      if (wasJustChanged(entryId)) {
        changedExercises.add(entryId)
        scheduleFlush()
        continue
      }
      setEntered(entryId, entered)
      makeCardAnew(entryId)
    }
    plan.value = { ...readPlan(draft), ...changedPlan }
  }

  const scheduleFlush = (): void => void (timer ??= setTimeout(flush, WRITE_DELAY))

  function enter(entryId: string, changes: Partial<KeptExercise>): void {
    setEntered(entryId, { ...(exercises.get(entryId) ?? NOTHING_ENTERED), ...changes })
    markChanged(entryId)
    scheduleFlush()
  }

  function decide(changes: Partial<WorkoutPlan>): void {
    plan.value = { ...plan.value, ...changes }
    changedPlan = { ...changedPlan, ...changes }
    scheduleFlush()
  }

  const key = computed(() => {
    const scope = auth.durableAuthorizationScopeId
    const place = getPlace()
    return scope && place && toDraftKey(scope, place)
  })
  watch(
    key,
    (key) => {
      flush()
      open(key)
      if (auth.durableAuthorizationScopeId) sweepDrafts(auth.durableAuthorizationScopeId)
    },
    { immediate: true, flush: 'sync' },
  )
  useEventListener(window, 'storage', (event) => {
    if (event.key === null || event.key === openKey) follow()
  })
  useEventListener(window, ['pagehide', 'beforeunload'], flush)
  useEventListener(document, 'visibilitychange', flush)
  onScopeDispose(flush)

  return {
    plan: readonly(plan),
    /** Something was there when the draft was opened. */
    wasRestored: readonly(wasRestored),
    /** Whether the device has it; false when it has no room. */
    isKept: readonly(isKept),
    entered: (entryId: string): Readonly<KeptExercise> => exercises.get(entryId) ?? NOTHING_ENTERED,
    /** The exercises of which something is entered, as they stood in the program then. */
    listExercises: (): ProgramDayEntry[] =>
      [...exercises.values()].flatMap(({ exercise }) => exercise ?? []),
    /** Grows when the exercise was changed outside of its card, so that this can be made anew. */
    countChangesElsewhere: (entryId: string): number => changesElsewhere.get(entryId) ?? 0,

    enter,
    /** It is saved from elsewhere, and its card still has it open. */
    closeCorrection(entryId: string): void {
      enter(entryId, { correction: undefined })
      makeCardAnew(entryId)
    },
    /** It is recorded, or skipped. */
    remove(entryId: string): void {
      operations.retire(entryId)
      exercises.delete(entryId)
      markChanged(entryId)
      const { deferredEntryIds } = plan.value
      const others = deferredEntryIds.filter((id) => id !== entryId)
      if (others.length < deferredEntryIds.length) decide({ deferredEntryIds: others })
      flush()
    },
    decide,
    flush,
    operations,
    /** The workout is finished. */
    clear(): void {
      const key = openKey
      open(null)
      openKey = key
      if (key) removeDraft(key)
    },
  }
}

export type WorkoutDraft = ReturnType<typeof useWorkoutDraft>
