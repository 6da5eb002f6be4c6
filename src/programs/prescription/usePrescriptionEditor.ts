/*
 * Holds the prescription being edited in refs that belong to one editor. Starting fills them from
 * the planned sets of an entry, changes to sets replace the whole list with what the helpers
 * return, and the payload is built from the current values. An entry has to be opened first, since
 * the payload would otherwise come from the initial empty values.
 */
import { ref, type Ref } from 'vue'

import { ExerciseType } from '@/domain/exercise'
import {
  emptyPrescription,
  isCardioType,
  isMobilityType,
  planSet,
  planSets,
  type Prescription,
  type PrescriptionSavePayload,
} from '@/domain/prescription'
import { ClientFeedbackMode, type ProgramDayEntry } from '@/domain/program'

import {
  changeTechnique,
  resizeSets,
  toEditableSet,
  type EditableSetPrescription,
} from './editableSets'
import { toSavePayload } from './savePayload'

export type { EditableSetPrescription }

export interface PrescriptionEditor {
  /** The id of the edited entry or alternative. */
  editingEntryId: Ref<string | null>
  editingExerciseTypeId: Ref<ExerciseType>
  editPrescription: Ref<Prescription>
  /** Empty for cardio and mobility exercises. */
  editIndividualSets: Ref<EditableSetPrescription[]>
  /** The trainer's note, which templates save with the prescription. */
  editNote: Ref<string>
  startEditing: (entry: ProgramDayEntry) => void
  cancelEditing: () => void
  changeSetCount: (count: number) => void
  applyTechniqueDefaults: (
    index: number,
    technique: number,
    feedbackMode?: ClientFeedbackMode,
  ) => void
  buildSavePayload: (entry: ProgramDayEntry) => PrescriptionSavePayload
}

/** The working copy of the edited prescription. */
export function usePrescriptionEditor(): PrescriptionEditor {
  const editingEntryId = ref<string | null>(null)
  const editingExerciseTypeId = ref<ExerciseType>(ExerciseType.Strength)
  const editPrescription = ref(emptyPrescription())
  const editIndividualSets = ref<EditableSetPrescription[]>([])
  const editNote = ref('')

  function startEditing(entry: ProgramDayEntry): void {
    const { id, exerciseTypeId } = entry
    // The common fields start from the plan of set 1. Its number and technique are split off
    // because they belong to a single set.
    const { setNumber: _number, intensityTechniqueId: _technique, ...targets } = planSet(entry, 1)
    const sets = planSets(entry)
    const hasOneForAll = isCardioType(exerciseTypeId) || isMobilityType(exerciseTypeId)
    editingEntryId.value = id
    editingExerciseTypeId.value = exerciseTypeId
    // Counts the planned sets, which can differ from the stored number: two stored sets win over a
    // planned three.
    editPrescription.value = { ...targets, sets: sets.length }
    editIndividualSets.value = hasOneForAll ? [] : sets.map(toEditableSet)
    editNote.value = entry.note ?? ''
  }

  // An empty id marks the editor as closed: `usePrescriptionEditors` then no longer finds it, and
  // the entry can be opened again.
  function cancelEditing(): void {
    editingEntryId.value = null
    editIndividualSets.value = []
  }

  // The number and the list go into the payload separately, so they have to change together.
  function changeSetCount(count: number): void {
    editPrescription.value.sets = count
    editIndividualSets.value = resizeSets(editIndividualSets.value, count)
  }

  function applyTechniqueDefaults(
    index: number,
    technique: number,
    feedbackMode: ClientFeedbackMode = ClientFeedbackMode.Simple,
  ): void {
    // Needs the whole list, since the result can depend on other sets: a drop set after 80 kg gets
    // 60.
    editIndividualSets.value = changeTechnique(
      editIndividualSets.value,
      index,
      technique,
      feedbackMode,
    )
  }

  // The tempo comes from the passed entry and is written last, so it replaces any tempo from the
  // fields. Pass the entry that was opened; the other targets come from the refs, whichever entry
  // is given.
  const buildSavePayload = ({ prescription }: ProgramDayEntry): PrescriptionSavePayload => ({
    ...toSavePayload(editingExerciseTypeId.value, editPrescription.value, editIndividualSets.value),
    tempo: prescription.tempo,
  })

  return {
    editingEntryId,
    editingExerciseTypeId,
    editPrescription,
    editIndividualSets,
    editNote,
    startEditing,
    cancelEditing,
    changeSetCount,
    applyTechniqueDefaults,
    buildSavePayload,
  }
}
