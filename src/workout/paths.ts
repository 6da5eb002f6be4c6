import { pathTo, type Path } from '@/core/path'

/** Who records, and for whom: a client, a trainer for a client, a trainer for themself. */
export type WorkoutScopeName = 'client' | 'trainer' | 'self'

interface WorkoutPaths {
  /** Under which results are recorded, and single ones changed. */
  results: Path
  /** Where the results of a training day are read, those of all dates. */
  dayResults: (programId: string, dayId: string) => Path
}

const under = (results: Path): WorkoutPaths => ({
  results,
  dayResults: (programId, trainingDayId) =>
    pathTo`${results}/day-results?programId=${programId}&trainingDayId=${trainingDayId}`,
})

export const WORKOUT_PATHS: Readonly<Record<WorkoutScopeName, WorkoutPaths>> = {
  client: under(pathTo`my/workout-results`),
  self: under(pathTo`my-training/workout-results`),
  trainer: {
    results: pathTo`workout-results`,
    dayResults: (programId, dayId) => pathTo`programs/${programId}/days/${dayId}/results`,
  },
}

const SCOPES = ['client', 'self', 'trainer'] as const

/** In whose area a path writes a recorded exercise, if it does. */
export const findWorkoutScope = (path: string): WorkoutScopeName | undefined =>
  SCOPES.find((scope) => `${path}/`.startsWith(`${WORKOUT_PATHS[scope].results}/`))

export const isWorkoutResultPath = (path: string): boolean => findWorkoutScope(path) !== undefined

/** Where a new result comes with its sets: skips and completions as planned have none. */
export const isRecordPath = (path: string): boolean =>
  /(?:^|\/)workout-results(?:\/by-trainer)?$/.test(path)
