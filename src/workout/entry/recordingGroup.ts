import type { SetTargets } from '@/domain/prescription'

import type { EnteredSet } from '../drafts/enteredSet'
import type { StrengthEntry, StrengthRowProps } from './setRow'

/** The sets of one drop set or of one myo-reps series. */
export interface RecordingGroupProps {
  sets: readonly EnteredSet[]
  showRpe?: boolean
  showRir?: boolean
  showDifficulty?: boolean
  getSetPrescription: (setNumber: number) => Pick<SetTargets, 'restSeconds'>
  getSetTechniqueId: (setNumber: number) => number | null
  isBodyweight?: boolean
  canRemove?: boolean
}

export interface RecordingGroupEvents {
  save: [index: number, ...entry: StrengthEntry]
  remove: [index: number]
  addSet: []
  startRest: [restSeconds: number, setNumber: number]
}

/** Props shared by all set rows of a group. Only the activation set of myo-reps also has RPE and RIR. */
export function toRowProps(group: RecordingGroupProps, set: EnteredSet): StrengthRowProps {
  const { setNumber } = set
  return {
    setNumber,
    defaultWeight: set.weight,
    defaultReps: set.reps,
    defaultRpe: set.rpe,
    defaultRir: set.rir,
    defaultDifficulty: set.difficulty,
    standsReady: set.standsReady,
    showDifficulty: group.showDifficulty,
    isBodyweight: group.isBodyweight,
    techniqueId: group.getSetTechniqueId(setNumber),
    restSeconds: group.getSetPrescription(setNumber).restSeconds,
  }
}

/** Whether any set has a rest: without one the timer's column is left out. */
export const hasRest = ({ sets, getSetPrescription }: RecordingGroupProps): boolean =>
  sets.some(({ setNumber }) => getSetPrescription(setNumber).restSeconds)
