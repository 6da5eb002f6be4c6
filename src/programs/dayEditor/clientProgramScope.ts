/*
 * Presents an assigned program as an edited plan, with the schedule kind and feedback mode
 * following the program ref; an unset feedback mode counts as Simple.
 */
import { computed, type Ref } from 'vue'

import { ClientFeedbackMode, type AssignedProgram } from '@/domain/program'
import { isFrequencySchedule } from '@/domain/schedule'

import type { EditedPlan } from './scope'

export const useClientProgramScope = (program: Ref<AssignedProgram>): EditedPlan => ({
  mode: 'program',
  plan: program,
  isFrequency: computed(() => isFrequencySchedule(program.value)),
  feedbackMode: computed(() => program.value.clientFeedbackModeId ?? ClientFeedbackMode.Simple),
})
