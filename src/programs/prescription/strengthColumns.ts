import { ClientFeedbackMode } from '@/domain/program'
import type { StrengthTargets } from '@/domain/technique'
import type { Unit } from '@/domain/typedNumbers'

/** A target of a set that is typed. */
export interface StrengthColumn {
  target: keyof StrengthTargets
  heading: string
  /** What is read out, after the number of the set. */
  name: string
  unit?: Unit
  min: number
  max?: number
  step?: number
  width?: string
}

const REPETITIONS: StrengthColumn[] = [
  {
    target: 'repsMin',
    heading: 'Повт.мин',
    name: 'минимум повторений',
    unit: 'раз',
    min: 1,
    max: 100,
  },
  {
    target: 'repsMax',
    heading: 'Повт.макс',
    name: 'максимум повторений',
    unit: 'раз',
    min: 1,
    max: 100,
  },
]

const WEIGHT: StrengthColumn = {
  target: 'weight',
  heading: 'Вес',
  name: 'вес, кг',
  unit: 'кг',
  min: 0,
}

const EFFORT: StrengthColumn[] = [
  {
    target: 'rpe',
    heading: 'RPE',
    name: 'ощущение RPE',
    min: 1,
    max: 10,
    step: 0.5,
    width: 'w-14',
  },
  {
    target: 'rir',
    heading: 'RIR',
    name: 'повторения в запасе RIR',
    min: 0,
    max: 5,
    step: 0.5,
    width: 'w-14',
  },
]

const REST: StrengthColumn = {
  target: 'restSeconds',
  heading: 'Отдых, с',
  name: 'отдых, секунд',
  unit: 'сек',
  min: 0,
  max: 600,
  step: 15,
  width: 'w-20',
}

export function listStrengthColumns(
  hasLoads: boolean,
  feedbackMode: ClientFeedbackMode,
): StrengthColumn[] {
  if (!hasLoads) return [...REPETITIONS, { ...REST, width: 'w-14 lg:w-20' }]
  const effort = feedbackMode === ClientFeedbackMode.Advanced ? EFFORT : []
  return [...REPETITIONS, WEIGHT, ...effort, REST]
}
