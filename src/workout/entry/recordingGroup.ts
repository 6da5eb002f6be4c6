import type { SetTargets } from '@/domain/prescription'

import type { EnteredSet } from '../drafts/content'
import type { StrengthEntry, StrengthRowProps } from './setRow'

/** The sets of a strength exercise that are done as one: a drop set or myo-reps. */
export interface RecordingGroupProps {
  sets: readonly EnteredSet[]
  showRpe?: boolean
  showRir?: boolean
  showDifficulty?: boolean
  getSetPrescription: (setNumber: number) => Pick<SetTargets, 'restSeconds'>
  getSetTechniqueId: (setNumber: number) => number | null
  isBodyweight?: boolean
  /** Of the sets that are there, one may go. */
  canRemove?: boolean
}

export interface RecordingGroupEvents {
  save: [index: number, ...entry: StrengthEntry]
  remove: [index: number]
  addSet: []
  startRest: [restSeconds: number, setNumber: number]
}

/** What the row of a set is given in every group; effort is rated for the activation set alone. */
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

/** Without a rest to start, the fields get the room of its button. */
export const hasRest = ({ sets, getSetPrescription }: RecordingGroupProps): boolean =>
  sets.some(({ setNumber }) => getSetPrescription(setNumber).restSeconds)
