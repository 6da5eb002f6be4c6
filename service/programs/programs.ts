/*
 * Holds the tables of programs and templates and the rules for finding and activating programs and
 * for removing exercises. The Expired status is derived from the end date by `statusOn`, which the
 * client's list, the lookup of the active program and the usage counts go through. A program
 * without a client is the trainer's own and is found by trainer id.
 */
import type { ProgramStatus } from '@/domain/program'
import { arrange } from '@/domain/supersets'

import { exercises } from '../exercises/library'
import { table } from '../store'
import type { PlannedDay, ProgramRow, TemplateRow } from './plan'

export const programs = table<ProgramRow>('programs')
export const templates = table<TemplateRow>('templates')

/** The person who trains by the program. */
export const athleteIdOf = ({ clientId, trainerId }: ProgramRow): string => clientId ?? trainerId

/** An active program counts as expired from the day after its end. */
export function statusOn(
  { status, duration }: Pick<ProgramRow, 'status' | 'duration'>,
  today: string,
): ProgramStatus {
  // The last day still counts: with an end date of 2025-03-30, the program is active on that day
  // and expired on 2025-03-31.
  return status === 'Active' && duration.endDate < today ? 'Expired' : status
}

/** The active program first, then drafts, then past programs, newest first. */
export function programsOf(clientId: string, today: string): ProgramRow[] {
  // Expired and completed programs share a rank, so they mix and are sorted by start date alone.
  const ranks: Record<ProgramStatus, number> = { Active: 0, Draft: 1, Expired: 2, Completed: 2 }
  const rank = (program: ProgramRow): number => ranks[statusOn(program, today)]
  return programs
    .filter((program) => program.clientId === clientId)
    .sort((a, b) => rank(a) - rank(b) || b.duration.startDate.localeCompare(a.duration.startDate))
}

export function activeProgramOf(clientId: string, today: string): ProgramRow | undefined {
  return programs.find(
    (program) => program.clientId === clientId && statusOn(program, today) === 'Active',
  )
}

/** The programs by which the trainer trains, newest first. */
export function selfProgramsOf(trainerId: string): ProgramRow[] {
  return programs
    .filter((program) => program.clientId === null && program.trainerId === trainerId)
    .sort(
      (a, b) =>
        b.duration.startDate.localeCompare(a.duration.startDate) ||
        b.createdOnUtc.localeCompare(a.createdOnUtc),
    )
}

/** The program by which the trainer trains now, even after its last week. */
export function currentSelfProgramOf(trainerId: string): ProgramRow | undefined {
  // Reads the stored status instead of calling `statusOn`, which would drop a program after its
  // end date. The list is newest first, so the newest draft is taken if nothing is active.
  const own = selfProgramsOf(trainerId)
  return (
    own.find(({ status }) => status === 'Active') ?? own.find(({ status }) => status === 'Draft')
  )
}

/** Activates the program and completes the client's former one. */
export function activateProgram(program: ProgramRow): void {
  const isFormer = (other: ProgramRow): boolean =>
    other.status === 'Active' && athleteIdOf(other) === athleteIdOf(program)
  // The program itself is among these if it is already active, so its own update must come last or
  // it would end up completed.
  for (const former of programs.filter(isFormer))
    programs.update(former.id, { status: 'Completed' })
  programs.update(program.id, { status: 'Active' })
}

/**
 * An exercise that is just an alternative counts too, both for usage and for deletion.
 */
function holds({ trainingDays }: TemplateRow, exerciseId: string): boolean {
  return trainingDays.some((day) =>
    day.exercises.some(
      (exercise) =>
        exercise.exerciseId === exerciseId ||
        exercise.alternatives.some((alternative) => alternative.exerciseId === exerciseId),
    ),
  )
}

export function usageOf(
  exerciseId: string,
  today: string,
): { templateCount: number; activeProgramCount: number } {
  const isInUse = (program: ProgramRow): boolean =>
    statusOn(program, today) === 'Active' && holds(program, exerciseId)
  return {
    templateCount: templates.filter((template) => holds(template, exerciseId)).length,
    activeProgramCount: programs.filter(isInUse).length,
  }
}

/**
 * Dropping an exercise drops its alternatives with it. `arrange` then sets the order again, as the
 * remaining numbers may have gaps.
 */
function withoutExercise(day: PlannedDay, exerciseId: string): PlannedDay {
  const remaining = day.exercises
    .filter((exercise) => exercise.exerciseId !== exerciseId)
    .map((exercise) => ({
      ...exercise,
      alternatives: exercise.alternatives.filter(
        (alternative) => alternative.exerciseId !== exerciseId,
      ),
    }))
  return { ...day, exercises: arrange(remaining) }
}

/** Removes the exercise from templates, but not from clients' programs. */
export function deleteExercise(exerciseId: string): void {
  // The row stays and is just flagged, because programs still refer to it by id.
  exercises.update(exerciseId, { isDeleted: true })
  for (const template of templates.filter((template) => holds(template, exerciseId))) {
    templates.update(template.id, {
      trainingDays: template.trainingDays.map((day) => withoutExercise(day, exerciseId)),
    })
  }
}
