import { findRow } from './labels'

export const IntensityTechnique = { None: 0, DropSet: 1, MyoReps: 2 } as const
export type IntensityTechnique = (typeof IntensityTechnique)[keyof typeof IntensityTechnique]

/** All techniques but plain sets. */
export type SpecialTechnique = Exclude<IntensityTechnique, typeof IntensityTechnique.None>

/** The targets of a strength set. */
export interface StrengthTargets {
  repsMin: number | null
  repsMax: number | null
  /** 1 to 10 in steps of 0.5; 10 is failure. */
  rpe: number | null
  /** Repetitions in reserve, 0 to 5 in steps of 0.5. */
  rir: number | null
  restSeconds: number | null
  /** Kilograms. */
  weight: number | null
}

type Effort = Pick<StrengthTargets, 'weight' | 'rpe' | 'rir'>

/** Weights of earlier sets, from which the next set's weight is derived. */
interface EarlierWeights {
  /** The weight of the set right before it. */
  last?: number | null
  /** The weight of the first set with the same technique. */
  first?: number | null
}

interface Technique {
  name: string
  description: string
  /** The set's label after `earlier` sets of the same technique; null if its number is the label. */
  nameSet: (earlier: number) => string | null
  /** No rest before a set of this technique. */
  isWithoutRest: boolean
  /** All sets of the technique use the weight of the first one. */
  hasOneWeight: boolean
  /** How trainers usually plan a set of it. */
  plan: (earlier: EarlierWeights) => Partial<StrengthTargets>
  /** Proposes the next set during a workout; `known` is its planned weight, or that of the last workout. */
  follow: (earlier: EarlierWeights, known: number) => Partial<Effort>
}

const FAILURE = { rpe: 10, rir: 0 }

const dropFrom = (weight: number): number => Math.round(weight * 0.75)

export const TECHNIQUES: Readonly<Record<IntensityTechnique, Technique>> = {
  [IntensityTechnique.None]: {
    name: 'Обычный',
    description: '',
    nameSet: () => null,
    isWithoutRest: false,
    hasOneWeight: false,
    plan: () => ({}),
    follow: () => ({}),
  },
  [IntensityTechnique.DropSet]: {
    name: 'Дроп-сет',
    description: 'Подход до отказа, затем снижение веса на 20-30% и продолжение без отдыха',
    nameSet: (earlier) => `D${earlier + 1}`,
    isWithoutRest: true,
    hasOneWeight: false,
    plan: ({ last }) => ({
      ...FAILURE,
      restSeconds: null,
      ...(last && { weight: dropFrom(last) }),
    }),
    follow({ last }, known) {
      if (last === undefined) return {}
      const isLighter = known > 0 && known < (last ?? 0)
      return { ...FAILURE, weight: last && !isLighter ? dropFrom(last) : known }
    },
  },
  [IntensityTechnique.MyoReps]: {
    name: 'Мио-повторения',
    description:
      'Активационный подход 12-20 повт., затем мини-подходы по 3-5 повт. с паузой 3-5 сек',
    nameSet: (earlier) => (earlier === 0 ? 'A' : `M${earlier}`),
    isWithoutRest: false,
    hasOneWeight: true,
    plan: ({ first }) =>
      first === undefined
        ? { repsMin: 12, repsMax: 15, rpe: 8, rir: 1 }
        : { repsMin: 3, repsMax: 5, rpe: null, rir: null, restSeconds: 10, weight: first },
    follow: ({ first }) => (first === undefined ? {} : { weight: first ?? 0 }),
  },
}

/** Sets of techniques that this version doesn't know are shown as plain ones. */
export const techniqueOf = (id: number | null | undefined): Technique =>
  findRow(TECHNIQUES, id ?? IntensityTechnique.None) ?? TECHNIQUES[IntensityTechnique.None]

export function readEarlierWeights(
  earlier: readonly { intensityTechniqueId: number; weight: number | null }[],
  technique: number,
): EarlierWeights {
  const first = earlier.find((set) => set.intensityTechniqueId === technique)
  return { last: earlier.at(-1)?.weight, first: first?.weight }
}
