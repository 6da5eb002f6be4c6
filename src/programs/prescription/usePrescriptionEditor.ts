import { ref, type Ref } from 'vue'

import { ExerciseType } from '@/domain/exercise'
import {
  emptyPrescription,
  type IntensityTechnique,
  type PlannedSet,
  type Prescription,
  type PrescriptionSavePayload,
} from '@/domain/prescription'
import type { ClientFeedbackMode, ProgramDayEntry } from '@/domain/program'

export type EditableSetPrescription = Pick<
  PlannedSet,
  | 'setNumber'
  | 'repsMin'
  | 'repsMax'
  | 'weight'
  | 'rpe'
  | 'rir'
  | 'restSeconds'
  | 'intensityTechniqueId'
>

export interface PrescriptionEditor {
  /** The entry or alternative that is being edited. */
  editingEntryId: Ref<string | null>
  editingExerciseTypeId: Ref<ExerciseType>
  editPrescription: Ref<Prescription>
  /** Empty unless a strength exercise is edited. */
  editIndividualSets: Ref<EditableSetPrescription[]>
  startEditing: (entry: ProgramDayEntry) => void
  cancelEditing: () => void
  applyTechniqueDefaults: (
    index: number,
    technique: IntensityTechnique,
    feedbackMode?: ClientFeedbackMode,
  ) => void
  buildSavePayload: (entry: ProgramDayEntry) => PrescriptionSavePayload
}

export function usePrescriptionEditor(): PrescriptionEditor {
  return {
    editingEntryId: ref(null),
    editingExerciseTypeId: ref(ExerciseType.Strength),
    editPrescription: ref(emptyPrescription()),
    editIndividualSets: ref([]),
    startEditing: () => {},
    cancelEditing: () => {},
    applyTechniqueDefaults: () => {},
    buildSavePayload: () => {
      throw new Error('to come')
    },
  }
}
