import { pathTo, type Path } from '@/core/path'

/** Who records for whom: a client for themself, a trainer for a client, a trainer for themself. */
export type WorkoutScopeName = 'client' | 'trainer' | 'self'

interface WorkoutPaths {
  /** The path of all results; with an id appended, that of a single one. */
  results: Path
  /** The results of a training day on all dates. */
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

/** The scope of a path that writes a workout result; undefined for any other path. */
export const findWorkoutScope = (path: string): WorkoutScopeName | undefined =>
  SCOPES.find((scope) => `${path}/`.startsWith(`${WORKOUT_PATHS[scope].results}/`))

export const isWorkoutResultPath = (path: string): boolean => findWorkoutScope(path) !== undefined

/** Whether the path takes a new result with sets; skips and completions as planned have other paths. */
export const isRecordPath = (path: string): boolean =>
  /(?:^|\/)workout-results(?:\/by-trainer)?$/.test(path)
