/*
 * Turns stored programs and templates into the shapes that readers get. Stored plans name
 * exercises by id, so names, details and videos are looked up in the library at each call, and
 * status, volume and completion are computed rather than read. Full descriptions go from plan to
 * days to entries to alternatives; a mesocycle is the part that a client's program and a trainer's
 * own program share. Summaries leave out the exercises.
 */
import {
  SPLIT_NAMES,
  type AllowedSubstitution,
  type AssignedProgram,
  type Mesocycle,
  type ProgramDayEntry,
  type ProgramListItem,
  type ProgramPlan,
  type ProgramSummary,
  type ProgramTemplate,
  type SelfTrainingProgram,
  type TemplateSummary,
  type TrainingDay,
} from '@/domain/program'
import { completionPercentage, countSessionsPerWeek } from '@/domain/schedule'
import { IntensityTechnique } from '@/domain/technique'

import { describeDetails, exercises, type ExerciseRow, type FileUrl } from '../exercises/library'
import type {
  PlannedAlternative,
  PlannedDay,
  PlannedExercise,
  PlannedWork,
  ProgramRow,
  TemplateRow,
} from './plan'
import { statusOn } from './programs'
import { setsPerMuscleGroup } from './volume'

/**
 * Throws when the id is unknown, so one dangling reference fails the whole description instead of
 * yielding an entry without a name. It also gives `setsPerMuscleGroup` the facts of an exercise.
 */
function exerciseOf(id: string): ExerciseRow {
  const exercise = exercises.get(id)
  if (!exercise) throw new Error(`A program holds the exercise ${id}, which no library has`)
  return exercise
}

function describeWork(work: PlannedWork) {
  const { prescription, intensityTechniqueId, individualSetPrescriptions } = work
  // The table maps names to ids, so the name is found by searching its entries. An id that isn't
  // in it is named 'None'.
  const names = Object.entries(IntensityTechnique)
  return {
    prescription,
    intensityTechniqueId,
    intensityTechniqueName: names.find(([, id]) => id === intensityTechniqueId)?.[0] ?? 'None',
    individualSetPrescriptions,
  }
}

/**
 * An alternative without work of its own gets a null override, which means that the main
 * exercise's prescription applies.
 */
function describeAlternative(alternative: PlannedAlternative): AllowedSubstitution {
  const { id, order, exerciseId, ownWork } = alternative
  const exercise = exerciseOf(exerciseId)
  return {
    id,
    order,
    exerciseId,
    exerciseName: exercise.name,
    ...describeDetails(exercise),
    videoUrl: exercise.videoUrl,
    videoKey: exercise.videoKey,
    prescriptionOverride: ownWork && describeWork(ownWork),
  }
}

function describeEntry(planned: PlannedExercise, fileUrl: FileUrl): ProgramDayEntry {
  const exercise = exerciseOf(planned.exerciseId)
  return {
    id: planned.id,
    order: planned.order,
    exerciseName: exercise.name,
    ...describeDetails(exercise),
    videoUrl: exercise.videoUrl,
    videoFileUrl: fileUrl(exercise.videoKey),
    exerciseGroupId: planned.exerciseGroupId,
    note: planned.note,
    ...describeWork(planned),
    allowedSubstitutions: planned.alternatives.map(describeAlternative),
  }
}

function describeDays(
  days: readonly PlannedDay[],
  describe: (planned: PlannedExercise) => ProgramDayEntry,
): TrainingDay[] {
  return days.map((day) => ({ ...day, exercises: day.exercises.map(describe) }))
}

/**
 * Takes programs as well, since a program row extends a template row. The days are left to the
 * caller, because a program's entries hold more than a template's.
 */
function describePlan(plan: TemplateRow): Omit<ProgramPlan, 'trainingDays'> {
  return {
    id: plan.id,
    name: plan.name,
    split: SPLIT_NAMES[plan.splitId],
    clientFeedbackModeId: plan.clientFeedbackModeId,
    scheduleModeId: plan.scheduleModeId,
    volume: { setsPerMuscleGroup: setsPerMuscleGroup(plan, exerciseOf) },
  }
}

export function describeTemplate(template: TemplateRow, fileUrl: FileUrl): ProgramTemplate {
  const trainingDays = describeDays(template.trainingDays, (planned) =>
    describeEntry(planned, fileUrl),
  )
  return { ...describePlan(template), trainingDays }
}

/**
 * The caller supplies the date and the count of completed sessions, so nothing here reads the
 * clock or the recorded workouts.
 */
interface Reader {
  today: string
  fileUrl: FileUrl
  completedSessions: number
  /** Leaves out the trainer's notes. */
  isForClient: boolean
}

/**
 * For a client the note is cleared before the entry is described, so it can't reach the answer.
 * Trainer comments are separate: `describeProgram` adds them for both kinds of reader.
 */
function describeMesocycle(
  program: ProgramRow,
  { today, fileUrl, isForClient }: Omit<Reader, 'completedSessions'>,
): Mesocycle {
  return {
    ...describePlan(program),
    status: statusOn(program, today),
    duration: program.duration,
    trainingDays: describeDays(program.trainingDays, (planned) => ({
      ...describeEntry(isForClient ? { ...planned, note: null } : planned, fileUrl),
      originalExerciseId: planned.exerciseId,
      prescriptionModifiedOnUtc: planned.prescriptionModifiedOnUtc,
    })),
    workoutDeloads: program.workoutDeloads,
  }
}

export function describeProgram(program: ProgramRow, reader: Reader): AssignedProgram {
  return {
    ...describeMesocycle(program, reader),
    clientId: program.clientId ?? '',
    completionRate: { completedDays: reader.completedSessions },
    trainerComments: program.trainerComments,
    allowClientAdHocSubstitutions: program.allowClientAdHocSubstitutions,
    clientAdHocSubstitutionFeatureAvailable: program.clientId !== null,
    concurrencyVersion: program.concurrencyVersion,
  }
}

/**
 * The trainer is the one training here, so the notes stay in. Unlike `describeProgram`, this also
 * gives a percentage.
 */
export function describeSelfProgram(
  program: ProgramRow,
  reader: Omit<Reader, 'isForClient'>,
): SelfTrainingProgram {
  const { completedSessions: completedDays } = reader
  return {
    ...describeMesocycle(program, { ...reader, isForClient: false }),
    completionRate: { completedDays, percentage: completionOf(program, completedDays) },
  }
}

/**
 * A template has no duration, so its session count is for one week.
 */
export function summarizeTemplate(template: TemplateRow): TemplateSummary {
  return {
    id: template.id,
    name: template.name,
    createdOnUtc: template.createdOnUtc,
    split: SPLIT_NAMES[template.splitId],
    trainingDayCount: template.trainingDays.length,
    plannedSessionCount: countSessionsPerWeek(template),
  }
}

function completionOf(program: ProgramRow, completedSessions: number): number {
  // For example, 3 sessions a week for 4 weeks make 12 planned sessions. The cap keeps sessions
  // beyond the plan from giving more than 100.
  const plannedSessions = countSessionsPerWeek(program) * program.duration.weeks
  return Math.min(100, completionPercentage(completedSessions, plannedSessions))
}

/** Used for a client's list of programs and for the trainer's list of all programs. */
export function summarizeProgram(
  program: ProgramRow,
  today: string,
  completedSessions: number,
): ProgramSummary & ProgramListItem {
  return {
    id: program.id,
    name: program.name,
    status: statusOn(program, today),
    startDate: program.duration.startDate,
    endDate: program.duration.endDate,
    isPersonal: program.clientId === null,
    clientId: program.clientId ?? '',
    split: SPLIT_NAMES[program.splitId],
    splitId: program.splitId,
    completionRatePercentage: completionOf(program, completedSessions),
  }
}
