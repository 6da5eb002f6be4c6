/*
 * Decides who may see or change a program or template, and gives the route factories one interface
 * for editing either. Lookups throw a not-found problem alike for a missing row and for one the
 * caller has no right to. `editableDay` and `editableEntry` walk from the request's path to a day
 * and an exercise and return save functions that lead back up: entry to day, day to plan, plan to
 * `Plans.update`. For programs that last step also keeps the former plan and the trainer's
 * comments in line.
 */
import { found, type ApiContext } from '../../api/http'
import { reachableClient } from '../../api/ownClient'
import { signedInClient, signedInTrainer } from '../../api/people'
import { dateIn, timeZoneOf } from '../../api/request'
import { clients } from '../../people'
import { changeExercises } from '../days'
import { keepFormerPlan } from '../pastPlans'
import type { PlannedDay, PlannedExercise, ProgramRow, TemplateRow } from '../plan'
import { programs, templates } from '../programs'

/** Checks the client's current trainer: programs stay with a client who changes trainers. */
export function isProgramOf(trainerId: string, program: ProgramRow): boolean {
  const { clientId } = program
  // With a null `clientId` the program's own `trainerId` counts, otherwise that of the client. If
  // the client no longer exists, the comparison is with undefined and fails.
  return (clientId === null ? program : clients.get(clientId))?.trainerId === trainerId
}

export function ownProgram(context: ApiContext, id: string): ProgramRow {
  const trainer = signedInTrainer(context)
  const program = programs.get(id)
  return found(program && isProgramOf(trainer.id, program) ? program : undefined, 'Программа')
}

export function editableProgram(context: ApiContext, id: string): ProgramRow {
  const program = ownProgram(context, id)
  // Called only for its check, which editing demands beyond `ownProgram`. Programs without a
  // client skip it.
  if (program.clientId !== null) reachableClient(context, program.clientId)
  return program
}

/** A program by which the signed-in trainer trains. */
export function selfProgram(context: ApiContext, id: string): ProgramRow {
  const program = ownProgram(context, id)
  return found(program.clientId === null ? program : undefined, 'Программа')
}

/** The signed-in client's program. Drafts are hidden from clients. */
export function myProgram(context: ApiContext, id: string): ProgramRow {
  const client = signedInClient(context)
  const program = programs.get(id)
  // With no program found, the left side is undefined and cannot equal the client's id.
  const isMine = program?.clientId === client.id && program.status !== 'Draft'
  return found(isMine ? program : undefined, 'Программа')
}

export function ownTemplate(context: ApiContext, id: string): TemplateRow {
  const trainer = signedInTrainer(context)
  const template = templates.get(id)
  return found(template?.trainerId === trainer.id ? template : undefined, 'Шаблон')
}

/**
 * The identity, owner and creation time of a plan cannot be changed through `update`.
 */
type Changes = Partial<Omit<TemplateRow, 'id' | 'trainerId' | 'createdOnUtc'>>

/** Programs and templates have the same days, so they share the routes for changing them. */
export interface Plans {
  /** Throws unless the caller may change the program or template. */
  editable: (context: ApiContext, id: string) => TemplateRow
  update: (id: string, changes: Changes) => void
}

/**
 * Today's date where the person who trains lives, which can differ from the server's date around
 * midnight. With no client found, `timeZoneOf` gets a null zone.
 */
function athleteToday({ clientId }: ProgramRow): string {
  const client = clients.get(clientId ?? '')
  return dateIn(timeZoneOf({ timeZoneId: client?.timeZoneId ?? null }), new Date())
}

export const programPlans: Plans = {
  editable: editableProgram,
  // Runs in two steps because the second needs the finished row. `before` has to be read ahead of
  // the first update, since afterwards the former plan could no longer be compared. Comments whose
  // exercise entry is gone are then dropped: after deleting entry B, comments on A stay and those
  // on B go.
  update(id, changes) {
    const before = programs.get(id)
    const after = programs.update(id, changes)
    const entries = new Set(
      after.trainingDays.flatMap(({ exercises }) => exercises.map((exercise) => exercise.id)),
    )
    programs.update(id, {
      ...(before && keepFormerPlan(before, after, athleteToday(after))),
      trainerComments: after.trainerComments.filter(({ exerciseEntryId }) =>
        entries.has(exerciseEntryId),
      ),
    })
  },
}

/**
 * `update` does not use `this`, so it can be shared by spreading; only the access check is
 * replaced.
 */
export const selfPlans: Plans = { ...programPlans, editable: selfProgram }

export const templatePlans: Plans = {
  editable: ownTemplate,
  // `void` discards the updated row, as the interface promises no result.
  update: (id, changes) => void templates.update(id, changes),
}

/** The day named in the request's path. */
export function editableDay(plans: Plans, context: ApiContext) {
  const { id = '', dayId } = context.req.param()
  const plan = plans.editable(context, id)
  const day: PlannedDay = found(
    plan.trainingDays.find((day) => day.id === dayId),
    'Тренировочный день',
  )
  return {
    plan,
    day,
    // Builds on the days as they were looked up, so call it once per lookup: a second call
    // replaces the first list and does not add to it.
    saveExercises(exercises: PlannedExercise[]): void {
      const trainingDays = changeExercises(plan.trainingDays, day.id, () => exercises)
      plans.update(plan.id, { trainingDays })
    },
  }
}

/** The exercise named in the request's path. */
export function editableEntry(plans: Plans, context: ApiContext) {
  const { day, saveExercises } = editableDay(plans, context)
  const { entryId } = context.req.param()
  const entry: PlannedExercise = found(
    day.exercises.find((exercise) => exercise.id === entryId),
    'Упражнение дня',
  )
  return {
    entry,
    saveEntry(changed: PlannedExercise): void {
      // Replaces the entry in place, so its position in the day is kept even if the changed object
      // has other contents.
      saveExercises(day.exercises.map((exercise) => (exercise === entry ? changed : exercise)))
    },
  }
}
