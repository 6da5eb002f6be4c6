/*
 * Lays a newly read plan over a known fuller one, level by level: program, days, exercises. Days
 * and exercises are matched by id, and the new plan decides which exist and in what order, so a
 * known day that it lacks is dropped.
 */
import type { AssignedProgram, ProgramDayEntry, TrainingDay } from '@/domain/program'
import type { LaunchedProgram } from '@/domain/workoutLaunch'

const findById = <Item extends { id: string }>(items: readonly Item[] | undefined, id: string) =>
  items?.find((item) => item.id === id)

/**
 * An empty list in the new entry stays empty; only an absent one falls back to the known
 * substitutions.
 */
const renewEntry = (entry: ProgramDayEntry, known?: ProgramDayEntry): ProgramDayEntry => ({
  ...known,
  ...entry,
  allowedSubstitutions: entry.allowedSubstitutions ?? known?.allowedSubstitutions ?? [],
})

const renewDay = <Day extends TrainingDay>(day: Day, known?: TrainingDay): Day => ({
  ...known,
  ...day,
  exercises: day.exercises.map((entry) => renewEntry(entry, findById(known?.exercises, entry.id))),
})

/** Merges a program from `workout-launch` into the cached complete one, which has more fields. */
export const renewProgram = (
  program: LaunchedProgram,
  known?: AssignedProgram | null,
): AssignedProgram | LaunchedProgram => ({
  ...known,
  ...program,
  trainingDays: program.trainingDays.map((day) =>
    renewDay(day, findById<TrainingDay>(known?.trainingDays, day.id)),
  ),
})
