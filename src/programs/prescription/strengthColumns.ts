/*
 * Describes the editable columns of the strength table as data: which target a column edits, how
 * it is labelled, and its limits and step. `listStrengthColumns` puts them together in display
 * order, depending on whether the plan has loads and on how the client gives feedback.
 */
import type { FigureLimits } from '@/domain/figureLimits'
import { SET_LIMITS } from '@/domain/figureLimits'
import { ClientFeedbackMode } from '@/domain/program'
import type { StrengthTargets } from '@/domain/technique'
import type { Unit } from '@/domain/typedNumbers'

/** An editable target of a strength set. */
export interface StrengthColumn {
  /**
   * The key under which the value is read and written in a set, so it must be one of those that
   * `pickTargets` copies.
   */
  target: keyof StrengthTargets
  heading: string
  /** The accessible name, after the set's number. */
  name: string
  unit?: Unit
  limits: FigureLimits
  step?: number
  width?: string
}

const REPETITIONS: StrengthColumn[] = [
  {
    target: 'repsMin',
    heading: 'Повт.мин',
    name: 'минимум повторений',
    unit: 'раз',
    limits: SET_LIMITS.reps,
  },
  {
    target: 'repsMax',
    heading: 'Повт.макс',
    name: 'максимум повторений',
    unit: 'раз',
    limits: SET_LIMITS.reps,
  },
]

const WEIGHT: StrengthColumn = {
  target: 'weight',
  heading: 'Вес',
  name: 'вес, кг',
  unit: 'кг',
  limits: SET_LIMITS.weight,
}

const EFFORT: StrengthColumn[] = [
  {
    target: 'rpe',
    heading: 'RPE',
    name: 'ощущение RPE',
    limits: SET_LIMITS.rpe,
    step: 0.5,
    width: 'w-14',
  },
  {
    target: 'rir',
    heading: 'RIR',
    name: 'повторения в запасе RIR',
    limits: SET_LIMITS.rir,
    step: 0.5,
    width: 'w-14',
  },
]

const REST: StrengthColumn = {
  target: 'restSeconds',
  heading: 'Отдых, с',
  name: 'отдых, секунд',
  unit: 'сек',
  limits: SET_LIMITS.time,
  step: 15,
  width: 'w-20',
}

export function listStrengthColumns(
  hasLoads: boolean,
  feedbackMode: ClientFeedbackMode,
): StrengthColumn[] {
  // Without loads the feedback mode doesn't matter. The rest column is copied, so its narrower
  // width doesn't affect the shared `REST`.
  if (!hasLoads) return [...REPETITIONS, { ...REST, width: 'w-14 lg:w-20' }]
  const effort = feedbackMode === ClientFeedbackMode.Advanced ? EFFORT : []
  return [...REPETITIONS, WEIGHT, ...effort, REST]
}
