import { computed, shallowRef, watch, type ComputedRef, type Ref } from 'vue'

import type { WorkoutResult, WorkoutSet } from '@/domain/workout'

import type { EnteredSet } from '../drafts/content'
import { copyPrevious, prefillSet, prefillSets, type PrefillSource } from './prefill'

/** Rows take their values once: a list with another id has them made anew. */
interface ShownSets {
  id: number
  sets: readonly EnteredSet[]
}

let lastId = 0
const showAnew = (sets: readonly EnteredSet[]): ShownSets => ({ id: ++lastId, sets })

/** What stands ready for an exercise. */
interface PrefilledSets extends ShownSets {
  exerciseKey: string
}

interface SetListOptions {
  source: Readonly<Ref<PrefillSource>>
  /** The exercise that is done; each has sets of its own. */
  exerciseKey: Readonly<Ref<string>>
  initialSets: readonly EnteredSet[]
  /** Nothing stands ready: only what is added was done. */
  beginsEmpty: boolean
  /** An empty list: nothing is entered of this exercise. */
  report: (sets: EnteredSet[]) => void
}

export interface SetList {
  shown: ComputedRef<ShownSets>
  /** The sets are the athlete's, no longer those that stood ready. */
  isTouched: ComputedRef<boolean>
  canRemove: ComputedRef<boolean>
  /** What the other sets take over from it goes last. */
  save: (index: number, entry: Partial<WorkoutSet>, toOthers?: Partial<WorkoutSet>) => void
  remove: (index: number) => void
  add: () => void
  /** Answers how to take it back. */
  copy: (previous: WorkoutResult) => () => void
  /** For as long as somebody is in one of the fields, nothing is filled in anew under their hands. */
  hold: () => void
  release: () => void
  /** What was entered, of whichever exercise. */
  forget: () => void
  reportAgain: () => void
}

/**
 * The sets of one exercise. Until they are touched, they follow the plan and the last time; from then
 * on they are the athlete's.
 */
export function useSetList(options: SetListOptions): SetList {
  const { source, exerciseKey, initialSets, beginsEmpty, report } = options
  const entered = shallowRef<Readonly<Record<string, ShownSets | undefined>>>({
    [exerciseKey.value]: initialSets.length > 0 ? showAnew(initialSets) : undefined,
  })
  const held = shallowRef<ShownSets>()
  watch(exerciseKey, () => (held.value = undefined))

  const own = computed(() => entered.value[exerciseKey.value])
  const prefilled = computed((former?: PrefilledSets) => {
    const sets = beginsEmpty ? [] : prefillSets(source.value)
    // The rows of another exercise may hold what was typed for it, also where the plans are equal.
    const isSame =
      former?.exerciseKey === exerciseKey.value &&
      JSON.stringify(former.sets) === JSON.stringify(sets)
    return isSame ? former : { ...showAnew(sets), exerciseKey: exerciseKey.value }
  })
  const shown = computed(() => own.value ?? held.value ?? prefilled.value)

  const reportAgain = (): void => report([...(own.value?.sets ?? [])])

  function enter(sets: ShownSets | undefined, key = exerciseKey.value): void {
    entered.value = { ...entered.value, [key]: sets }
    reportAgain()
  }

  return {
    shown,
    isTouched: computed(() => beginsEmpty || own.value !== undefined),
    canRemove: computed(() => beginsEmpty || shown.value.sets.length > 1),
    save(changed, entry, toOthers) {
      const { id, sets } = shown.value
      const own = { ...entry, standsReady: undefined }
      enter({
        id,
        sets: sets.map((set, index) => ({ ...set, ...(index === changed ? own : toOthers) })),
      })
    },
    remove(removed) {
      const left = shown.value.sets.filter((_, index) => index !== removed)
      enter(showAnew(left.map((set, index) => ({ ...set, setNumber: index + 1 }))))
    },
    add() {
      const { id, sets } = shown.value
      enter({ id, sets: [...sets, prefillSet(source.value, sets)] })
    },
    copy(previous) {
      const key = exerciseKey.value
      const before = own.value && showAnew(own.value.sets)
      enter(showAnew(copyPrevious(shown.value.sets, previous, source.value.isDeload)))
      return () => enter(before, key)
    },
    hold: () => (held.value = shown.value),
    release: () => (held.value = undefined),
    forget: () => (entered.value = {}),
    reportAgain,
  }
}
