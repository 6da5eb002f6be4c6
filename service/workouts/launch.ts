/*
 * Describes a client's program for starting a workout: its days with their progress, the results
 * by day and the day that comes next. The general program description supplies the days, and
 * figures drawn from the results are added to each. The caller has to pass the results of this
 * very program, as they aren't filtered by program here.
 */
import type { WorkoutLaunchClient, WorkoutLaunchDay } from '@/domain/workoutLaunch'

import type { FileUrl } from '../exercises/library'
import { describeProgram } from '../programs/descriptions'
import type { ProgramRow } from '../programs/plan'
import { describeResultsByDay, nextDayOf } from './results'
import { countCompletedSessions, isDone, type ResultRow } from './sessions'

export function describeLaunch(
  client: { id: string; name: string },
  program: ProgramRow,
  recorded: readonly ResultRow[],
  { today, fileUrl }: { today: string; fileUrl: FileUrl },
): WorkoutLaunchClient {
  // Worked out once from all results, then used to mark the day in the list and to fill the fields
  // beside it.
  const next = nextDayOf(program, recorded)
  const { trainingDays } = describeProgram(program, {
    today,
    fileUrl,
    completedSessions: countCompletedSessions(recorded),
    isForClient: false,
  })
  return {
    clientId: client.id,
    clientName: client.name,
    program: {
      id: program.id,
      name: program.name,
      trainingDays: trainingDays.map((day): WorkoutLaunchDay => {
        const results = recorded.filter((result) => result.trainingDayId === day.id)
        // Only results that count as done matter here. ISO dates sort as text, so the last one is
        // the newest; without any, the value is null.
        const lastRecordedDate =
          results
            .filter(isDone)
            .map((result) => result.recordedDate)
            .sort()
            .at(-1) ?? null
        // Progress covers today only. Results beyond the plan raise the total: 5 planned exercises
        // and 6 results, 4 of them done, give 4 of 6.
        const ofToday = results.filter((result) => result.recordedDate === today)
        return {
          ...day,
          lastRecordedDate,
          completedExerciseCount: ofToday.filter(isDone).length,
          totalExerciseCount: Math.max(day.exercises.length, ofToday.length),
          isNext: day.id === next.day?.id,
        }
      }),
    },
    resultsByDay: describeResultsByDay(program.trainingDays, recorded, fileUrl),
    nextDayId: next.day?.id ?? null,
    isNewRound: next.isNewRound,
    lastRecordedDate: next.lastRecordedDate,
  }
}
