/*
 * Simulates the progress of one person from session to session. For each exercise a form keeps the
 * weight, the repetitions and the bests so far; it is made on first use, may be set from recorded
 * sets, and can rise after a session at full weight. The forms and the single random source are
 * shared by all calls, so sessions have to be asked for in order of date, and a changed order
 * changes the outcome.
 */
import { findRow } from '@/domain/labels'
import { IntensityTechnique } from '@/domain/technique'

import { exercises } from '../../exercises/library'
import type { PlannedExercise } from '../../programs/plan'
import { createRandom, type Random } from '../../seeds/random'
import { type Bests, markRecords, type StoredSet } from '../sessions'
import { loadStep, startingLoad } from './loads'

/** A seeded person who trains. Days are counted back from today. */
export interface AthleteSeed {
  key: string
  name: string
  bodyWeight: number
  isWoman: boolean
  levelId: 1 | 2 | 3
  /** The share of planned sessions that are done. */
  diligence: number
  /**
   * False means being away, which is more than a missed session: the next session done is then
   * recorded as a deload.
   */
  wasThere: (daysAgo: number) => boolean
  /** The trainer hasn't given any feedback. */
  isUnanswered?: boolean
}

interface Doing {
  /** The share of the usual weight. */
  share: number
  /** Does the planned number of repetitions, regardless of strength. */
  keepsToPlan: boolean
}

/**
 * A usual weight of 40 with a step of 2.5 becomes 30 in a drop set.
 */
const DOING: Readonly<Record<IntensityTechnique, Doing>> = {
  [IntensityTechnique.None]: { share: 1, keepsToPlan: false },
  [IntensityTechnique.DropSet]: { share: 0.75, keepsToPlan: false },
  [IntensityTechnique.MyoReps]: { share: 1, keepsToPlan: true },
}

interface Form {
  weight: number | null
  reps: number
  bests: Bests
}

/** Gets stronger with every session: first more repetitions, then the next weight. */
export class Athlete {
  readonly random: Random
  readonly #forms = new Map<string, Form>()

  constructor(readonly seed: AthleteSeed) {
    this.random = createRandom(`athlete ${seed.key}`)
  }

  /** Continues from the sets of an earlier session. */
  recall(exerciseId: string, sets: readonly StoredSet[]): void {
    const form = this.#formIn(exerciseId, 8)
    // The first set stands for the session, because later ones may be a repetition short. A value
    // missing there leaves the form's own. Each call overwrites the last, so the latest session
    // must come last.
    const [first] = sets
    form.weight = first?.weight ?? form.weight
    form.reps = first?.reps ?? form.reps
    form.bests = markRecords(sets, form.bests).bests
  }

  workingWeight({ exerciseId, prescription }: PlannedExercise, share: number): number | null {
    // Creates the form if there is none, so the first session starts from the same form as the
    // prescribed weight.
    const { weight } = this.#formIn(exerciseId, prescription.repsMin ?? 8)
    return this.#weighted(exerciseId, weight, share).weight ?? null
  }

  /** The strength sets of one session. `share` reduces the weight for a deload. */
  lift(exerciseId: string, planned: PlannedExercise, share = 1): StoredSet[] {
    const { sets, repsMin, repsMax } = planned.prescription
    const lowest = repsMin ?? 8
    const highest = repsMax ?? lowest
    const form = this.#formIn(exerciseId, lowest)
    // The form may come from an entry with another range. For 8 to 12 repetitions, a form at 14
    // gives 12 and one at 5 gives 8.
    const reps = Math.min(highest, Math.max(lowest, form.reps))
    const done = Array.from({ length: sets }, (_, index): StoredSet => {
      const row = planned.individualSetPrescriptions[index]
      const doing = findRow(DOING, row?.intensityTechniqueId ?? 0) ?? DOING[0]
      // Only from the third set on can a repetition be lost, and the random source isn't asked
      // before that.
      const isTired = index > 1 && this.random.chance(0.35)
      return {
        setNumber: index + 1,
        ...this.#weighted(exerciseId, form.weight, share * doing.share),
        reps: (doing.keepsToPlan && row?.repsMax) || reps - (isTired ? 1 : 0),
      }
    })
    // A session at reduced weight ends here, so it neither raises the form nor sets records.
    if (share < 1) return done
    this.#grow(exerciseId, form, reps, [lowest, highest])
    return this.#marked(form, done)
  }

  /** Marks personal records among cardio and mobility sets. */
  record(exerciseId: string, sets: StoredSet[]): StoredSet[] {
    return this.#marked(this.#formIn(exerciseId, 8), sets)
  }

  #formIn(exerciseId: string, reps: number): Form {
    const known = this.#forms.get(exerciseId)
    if (known) return known
    const { levelId, isWoman, bodyWeight } = this.seed
    // Each repetition below eight adds 3 % to the starting strength: five give 1 + 3 × 0.03 =
    // 1.09. Eight or more leave it at 1.
    const fewerReps = 1 + Math.max(0, 8 - reps) * 0.03
    const strength = { 1: 0.55, 2: 0.9, 3: 1.3 }[levelId] * (isWoman ? 0.6 : 1) * fewerReps
    const exercise = exercises.get(exerciseId)
    const weight = exercise ? startingLoad(exercise, bodyWeight, strength) : null
    const form = { weight, reps, bests: {} }
    this.#forms.set(exerciseId, form)
    return form
  }

  #weighted(exerciseId: string, weight: number | null, share: number): { weight?: number } {
    const exercise = exercises.get(exerciseId)
    if (weight === null || !exercise) return {}
    const step = loadStep(exercise)
    // Rounds to whole steps, but to no less than one. 47 × 0.9 = 42.3 is 16.92 steps of 2.5, so
    // the result is 17 × 2.5 = 42.5.
    return { weight: Math.max(1, Math.round((weight * share) / step)) * step }
  }

  #grow(exerciseId: string, form: Form, reps: number, [lowest, highest]: [number, number]): void {
    const exercise = exercises.get(exerciseId)
    const pace = { 1: 0.6, 2: 0.4, 3: 0.25 }[this.seed.levelId]
    form.reps = reps
    if (!this.random.chance(pace)) return
    // In a range of 8 to 12 the repetitions climb to 12 at one weight; then one step is added and
    // they return to 8. Without a weight they stay at 12.
    if (reps < highest) form.reps = reps + 1
    else if (form.weight !== null && exercise) {
      form.weight += loadStep(exercise)
      form.reps = lowest
    }
  }

  #marked(form: Form, sets: StoredSet[]): StoredSet[] {
    const marked = markRecords(sets, form.bests)
    form.bests = marked.bests
    return marked.sets
  }
}
