import { computed, shallowRef, watch, type ComputedRef, type Ref } from 'vue'

import { isSame } from '@/core/isSame'
import type { WorkoutResult, WorkoutSet } from '@/domain/workout'

import type { SetsByExercise } from '../drafts/content'
import { keepOnPurpose, typeInto, type EnteredSet } from '../drafts/enteredSet'
import { copyPrevious, prefillSet, prefillSets, renewSets, type PrefillSource } from './prefill'

/** Rows copy their values on creation, so a new `id` is needed to render changed values. */
interface ShownSets {
  id: number
  sets: readonly EnteredSet[]
}

let lastId = 0
const showAnew = (sets: readonly EnteredSet[]): ShownSets => ({ id: ++lastId, sets })

/** The prefilled sets of an exercise. */
interface PrefilledSets extends ShownSets {
  exerciseKey: string
}

interface SetListOptions {
  source: Readonly<Ref<PrefillSource>>
  /** Sets are kept separately for each exercise. */
  exerciseKey: Readonly<Ref<string>>
  initialSets: readonly EnteredSet[]
  initialSetAside: SetsByExercise
  /** Called with the entered sets; an empty list means that nothing was entered. */
  report: (sets: EnteredSet[], setAside: SetsByExercise) => void
}

export interface SetList {
  shown: ComputedRef<ShownSets>
  /** The athlete has changed the prefilled sets. */
  isTouched: ComputedRef<boolean>
  canRemove: ComputedRef<boolean>
  /** Saves a set; `toOthers` are values that the other sets take over. */
  save: (index: number, entry: Partial<WorkoutSet>, toOthers?: Partial<WorkoutSet>) => void
  remove: (index: number) => void
  add: () => void
  /** Returns a function that undoes the copying. */
  copy: (previous: WorkoutResult) => () => void
  /** While a field has the focus, sets aren't prefilled again. */
  hold: () => void
  release: () => void
  /** Moves the sets entered for another exercise to the one chosen now. */
  takeOver: (formerKey: string) => void
  /** Forgets all entered sets, those of earlier replacements included. */
  forget: () => void
  reportAgain: () => void
}

/**
 * The sets of an exercise, prefilled from the plan and the previous result until the athlete edits them.
 */
export function useSetList(options: SetListOptions): SetList {
  const { source, exerciseKey, initialSets, initialSetAside, report } = options
  const initial = renewSets(source.value, initialSets)
  const entered = shallowRef<Readonly<Record<string, ShownSets | undefined>>>(
    Object.fromEntries(
      Object.entries({ ...initialSetAside, [exerciseKey.value]: initial })
        .filter(([, sets]) => sets.length > 0)
        .map(([key, sets]) => [key, showAnew(sets)]),
    ),
  )
  const held = shallowRef<ShownSets>()
  watch(exerciseKey, () => (held.value = undefined))

  const own = computed(() => entered.value[exerciseKey.value])
  const prefilled = computed((former?: PrefilledSets) => {
    const sets = prefillSets(source.value)
    // Compare the exercise too: with equal plans, rows could keep values typed for another exercise.
    const isSame =
      former?.exerciseKey === exerciseKey.value &&
      JSON.stringify(former.sets) === JSON.stringify(sets)
    return isSame ? former : { ...showAnew(sets), exerciseKey: exerciseKey.value }
  })
  const shown = computed(() => own.value ?? held.value ?? prefilled.value)

  function reportAgain(): void {
    const { [exerciseKey.value]: now, ...others } = entered.value
    const setAside = Object.entries(others).flatMap(([key, shown]) =>
      shown ? [[key, shown.sets] as const] : [],
    )
    report([...(now?.sets ?? [])], Object.fromEntries(setAside))
  }

  function enter(sets: ShownSets | undefined, key = exerciseKey.value): void {
    entered.value = { ...entered.value, [key]: sets }
    reportAgain()
  }

  /** Sets that still stand ready beside typed ones follow the plan and the previous result, too. */
  function renew(): void {
    if (!own.value || held.value) return
    const sets = renewSets(source.value, own.value.sets)
    if (!isSame(sets, own.value.sets)) enter({ ...own.value, sets })
  }
  watch(source, renew)

  return {
    shown,
    isTouched: computed(() => own.value !== undefined),
    canRemove: computed(() => shown.value.sets.length > 1),
    save(changed, entry, toOthers) {
      const { id, sets } = shown.value
      enter({
        id,
        sets: sets.map((set, index) =>
          index === changed ? typeInto(set, entry) : { ...set, ...toOthers },
        ),
      })
    },
    remove(removed) {
      const left = shown.value.sets
        .filter((_, index) => index !== removed)
        .map((set, index) => ({ ...set, setNumber: index + 1 }))
      const wasOnlyAdded = isSame(left, prefilled.value.sets)
      if (wasOnlyAdded) held.value = undefined // it still has the removed set
      enter(wasOnlyAdded ? undefined : showAnew(left.map(keepOnPurpose)))
    },
    add() {
      const { id, sets } = shown.value
      const ownId = sets.at(-1)?.id && crypto.randomUUID()
      enter({ id, sets: [...sets, { ...prefillSet(source.value, sets), id: ownId }] })
    },
    copy(previous) {
      const key = exerciseKey.value
      const before = own.value && showAnew(own.value.sets)
      enter(showAnew(copyPrevious(shown.value.sets, previous, source.value.isDeload)))
      return () => enter(before, key)
    },
    hold: () => (held.value = shown.value),
    release() {
      held.value = undefined
      renew()
    },
    takeOver(formerKey) {
      const { [formerKey]: sets, ...others } = entered.value
      if (sets) entered.value = { ...others, [exerciseKey.value]: sets }
    },
    forget: () => (entered.value = {}),
    reportAgain,
  }
}
