/*
 * Describes a client's program or an own one as an EditedPlan, so that the day editor needn't tell
 * them apart. Each scope spreads its shared plan settings first, then adds the modes, the program
 * and its own rules for removing days and opening workouts. The values are computed from the
 * program's ref and follow its changes.
 */
import { computed, type Ref } from 'vue'

import { useClient } from '@/clients/queries'
import { ClientFeedbackMode, type AssignedProgram, type Mesocycle } from '@/domain/program'
import { isFrequencySchedule } from '@/domain/schedule'

import { clientPlans, selfPlans } from '../plans'
import { useSelfProgramId } from '../selfPrograms'
import type { EditedPlan } from './scope'

/**
 * A program without a feedback mode counts as Simple.
 */
const describeModes = (program: Ref<Mesocycle>) => ({
  isFrequency: computed(() => isFrequencySchedule(program.value)),
  feedbackMode: computed(() => program.value.clientFeedbackModeId ?? ClientFeedbackMode.Simple),
})

export function useClientProgramScope(program: Ref<AssignedProgram>): EditedPlan {
  const { data: client } = useClient(() => program.value.clientId)
  return {
    ...clientPlans,
    ...describeModes(program),
    plan: program,
    canRemoveDays: computed(() => program.value.status === 'Draft'),
    toWorkout({ id: dayId }) {
      // Until the client has loaded, this doesn't apply and the route is given.
      if (client.value?.isDemo) return undefined
      const { clientId, id: programId } = program.value
      const params = { clientId, programId, dayId }
      return { name: 'workout', params, query: { mode: 'trainer' } }
    },
  }
}

/** All own programs can be edited, but workouts are recorded for the current one only. */
export function useSelfProgramScope(program: Ref<Mesocycle>): EditedPlan {
  const { data: currentId } = useSelfProgramId()
  return {
    ...selfPlans,
    ...describeModes(program),
    plan: program,
    canRemoveDays: computed(() => true),
    toWorkout({ id: dayId }) {
      const { id: programId, status } = program.value
      // While the current program's id is unknown it equals no program's id, so there is no route
      // yet.
      if (programId !== currentId.value || status === 'Draft') return undefined
      return { name: 'self-workout', params: { programId, dayId } }
    },
  }
}
