/** Who records, and for whom: a client, a trainer for a client, a trainer for themself. */
export type WorkoutScopeName = 'client' | 'trainer' | 'self'

interface WorkoutPaths {
  /** Under which results are recorded, and single ones changed. */
  results: string
  /** Where the results of a training day are read, those of all dates. */
  dayResults: (programId: string, dayId: string) => string
}

const under = (results: string): WorkoutPaths => ({
  results,
  dayResults: (programId, trainingDayId) =>
    `${results}/day-results?${new URLSearchParams({ programId, trainingDayId })}`,
})

export const WORKOUT_PATHS: Readonly<Record<WorkoutScopeName, WorkoutPaths>> = {
  client: under('my/workout-results'),
  self: under('my-training/workout-results'),
  trainer: {
    results: 'workout-results',
    dayResults: (programId, dayId) =>
      `programs/${encodeURIComponent(programId)}/days/${encodeURIComponent(dayId)}/results`,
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
