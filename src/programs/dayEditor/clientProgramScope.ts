import { computed, type Ref } from 'vue'

import { ClientFeedbackMode, type AssignedProgram } from '@/domain/program'
import { isFrequencySchedule } from '@/domain/schedule'

import {
  useAddExerciseSubstitution,
  useAddExerciseToDay,
  useCreateExerciseGroup,
  useDissolveExerciseGroup,
  usePromoteExerciseSubstitution,
  useRemoveExerciseFromDay,
  useRemoveExerciseFromGroup,
  useRemoveExerciseSubstitution,
  useReorderExercises,
  useUpdateExercisePrescription,
  useUpdateSubstitutionPrescription,
} from '../mutations'
import type { DayEditorScope } from './scope'

export function useClientProgramScope(program: Ref<AssignedProgram>): DayEditorScope {
  return {
    mode: 'program',
    plan: program,
    isFrequency: computed(() => isFrequencySchedule(program.value)),
    feedbackMode: computed(() => program.value.clientFeedbackModeId ?? ClientFeedbackMode.Simple),

    addExercise: useAddExerciseToDay(),
    removeExercise: useRemoveExerciseFromDay(),
    reorderExercises: useReorderExercises(),
    updatePrescription: useUpdateExercisePrescription(),

    createGroup: useCreateExerciseGroup(),
    dissolveGroup: useDissolveExerciseGroup(),
    removeFromGroup: useRemoveExerciseFromGroup(),

    addAlternative: useAddExerciseSubstitution(),
    updateAlternative: useUpdateSubstitutionPrescription(),
    removeAlternative: useRemoveExerciseSubstitution(),
    promoteAlternative: usePromoteExerciseSubstitution(),
  }
}
