/*
 * Builds new program and template rows from existing ones and returns them without storing
 * anything. Programs pass through `assignTemplate`, which starts them as drafts at version 1;
 * templates pass through `createTemplate`. The days of a copy go through one id mapping, so that
 * exercises of a superset still share a group and comments still point at their exercise.
 */
import type { ProgramDuration } from '@/domain/program'

import { addDays } from '../dates'
import { copyDay, copyStructure, makeNewIds } from './copies'
import type { ProgramRow, TemplateRow } from './plan'

/** The creation time of a program or template, and a function that creates ids for its parts. */
interface Creation {
  createId: () => string
  createdOnUtc: string
}

interface Assignment extends Creation {
  clientId: string | null
  startDate: string
  weeks: number
}

/**
 * Both dates count, hence the minus one: 4 weeks from 2025-03-03 are 28 days and end on
 * 2025-03-30.
 */
export function durationOf(startDate: string, weeks: number): ProgramDuration {
  return { startDate, endDate: addDays(startDate, weeks * 7 - 1), weeks }
}

/** "Сила" becomes "Сила — мезоцикл 2", and that becomes "Сила — мезоцикл 3". */
export function nextMesocycleName(name: string): string {
  // A name without the suffix falls back to number 1, so its successor gets 2. The greedy group
  // leaves just the last suffix to be counted up.
  const [, base, number] = /^(.*) — мезоцикл (\d+)$/.exec(name) ?? [name, name, '1']
  return `${base} — мезоцикл ${Number(number) + 1}`
}

/** Creates a draft program with copies of the template's days. */
export function assignTemplate(
  template: Omit<TemplateRow, 'id' | 'createdOnUtc'>,
  { createId, createdOnUtc, clientId, startDate, weeks }: Assignment,
): ProgramRow {
  const newIds = makeNewIds(createId)
  return {
    id: createId(),
    trainerId: template.trainerId,
    clientId,
    name: template.name,
    status: 'Draft',
    splitId: template.splitId,
    clientFeedbackModeId: template.clientFeedbackModeId,
    scheduleModeId: template.scheduleModeId,
    duration: durationOf(startDate, weeks),
    trainingDays: template.trainingDays.map((day) => copyDay(day, newIds)),
    trainerComments: [],
    allowClientAdHocSubstitutions: false,
    concurrencyVersion: 1,
    workoutDeloads: [],
    createdOnUtc,
  }
}

/** Copies a program for another client: only the structure, without weights and notes. */
export function copyToClient(
  program: ProgramRow,
  name: string,
  assignment: Assignment,
): ProgramRow {
  // Ids stay as they are here because `assignTemplate` replaces them when it copies the days
  // again.
  const trainingDays = program.trainingDays.map((day) => copyStructure(day, (id) => id))
  return assignTemplate({ ...program, name, trainingDays }, assignment)
}

/** Copies a program for the same client, including weights, notes, comments and alternatives. */
export function startNextMesocycle(
  program: ProgramRow,
  { createId, ...assignment }: Omit<Assignment, 'clientId'>,
): ProgramRow {
  // Days and comments must share this mapping. With a second one, a comment's `exerciseEntryId`
  // would get an id that no copied exercise has.
  const newIds = makeNewIds(createId)
  // The days are left out because `assignTemplate` would copy them with a mapping of its own.
  const next = assignTemplate(
    { ...program, name: nextMesocycleName(program.name), trainingDays: [] },
    { ...assignment, createId, clientId: program.clientId },
  )
  return {
    ...next,
    trainingDays: program.trainingDays.map((day) => copyDay(day, newIds)),
    trainerComments: program.trainerComments.map((comment) => ({
      ...comment,
      id: newIds(comment.id),
      exerciseEntryId: newIds(comment.exerciseEntryId),
    })),
    allowClientAdHocSubstitutions: program.allowClientAdHocSubstitutions,
  }
}

/**
 * A program can be passed too; picking the fields keeps its client, dates and status out of the
 * template.
 */
function createTemplate(
  { trainerId, splitId, clientFeedbackModeId, scheduleModeId, trainingDays }: TemplateRow,
  name: string,
  { createId, createdOnUtc }: Creation,
  copy: typeof copyDay,
): TemplateRow {
  const newIds = makeNewIds(createId)
  return {
    id: createId(),
    trainerId,
    name,
    splitId,
    clientFeedbackModeId,
    scheduleModeId,
    trainingDays: trainingDays.map((day) => copy(day, newIds)),
    createdOnUtc,
  }
}

export function saveAsTemplate(program: ProgramRow, name: string, creation: Creation): TemplateRow {
  return createTemplate(program, name, creation, copyStructure)
}

export function duplicateTemplate(
  template: TemplateRow,
  name: string,
  creation: Creation,
): TemplateRow {
  return createTemplate(template, name, creation, copyDay)
}
