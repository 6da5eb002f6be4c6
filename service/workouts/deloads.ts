import type { WorkoutDeload } from '@/domain/program'

import type { ProgramRow } from '../programs/plan'
import { programs } from '../programs/programs'

type Session = Pick<WorkoutDeload, 'trainingDayId' | 'recordedDate'>

function withoutSession(program: ProgramRow, { trainingDayId, recordedDate }: Session) {
  return program.workoutDeloads.filter(
    (deload) => deload.trainingDayId !== trainingDayId || deload.recordedDate !== recordedDate,
  )
}

export function startDeload(program: ProgramRow, deload: WorkoutDeload): void {
  const workoutDeloads = [...withoutSession(program, deload), deload]
  programs.update(program.id, { workoutDeloads })
}

export function endDeload(program: ProgramRow, session: Session): void {
  programs.update(program.id, { workoutDeloads: withoutSession(program, session) })
}
