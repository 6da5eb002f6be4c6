import type { RouteLocationRaw } from 'vue-router'

import type { AssignedProgram, TrainingDay } from '@/domain/program'

/** Where the trainer records what the client does on this day. */
export const toWorkout = (program: AssignedProgram, day: TrainingDay): RouteLocationRaw => ({
  name: 'workout',
  params: { clientId: program.clientId, programId: program.id, dayId: day.id },
  query: { mode: 'trainer' },
})
