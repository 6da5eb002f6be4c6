/*
 * Cuts a queued write's body down to the fields that its request takes. The method and the end of
 * the path choose the list: PUT first, then `/skip`, then a completion as planned, and otherwise a
 * full record. Sets are reduced before that, to the fields of an empty set plus `feedbackModeId`.
 */
import type { OutboxOp } from '@/core/outbox'
import { emptySet, type WorkoutSet } from '@/domain/workout'

import { isAsPlanned, readBody } from './queuedWrite'

type Body = Record<string, unknown>

export const pick = (body: Body, fields: readonly string[]): Body =>
  Object.fromEntries(fields.filter((field) => field in body).map((field) => [field, body[field]]))

export const SUBSTITUTION_FIELDS = [
  'allowedSubstitutionId',
  'substitutionReason',
  'performedExercise',
]

const MARKS = ['recordedDate', 'note', 'clientCapturedAtUtc', 'clientOperationId']
const SKIP = [
  'programId',
  'trainingDayId',
  'exerciseEntryId',
  'isDeload',
  'deloadReasonId',
  ...MARKS,
]
const COMPLETION = [...SKIP, ...SUBSTITUTION_FIELDS]
const RECORD = [...COMPLETION, 'status', 'sets', 'attachmentKeys']
/**
 * No `attachmentKeys` here: a correction's videos are attached in a step of their own after the
 * PUT.
 */
const CORRECTION = [...MARKS, ...SUBSTITUTION_FIELDS, 'status', 'sets']

const SET_FIELDS = [...Object.keys(emptySet(1)), 'feedbackModeId']

/** Leaves out what the service adds to sets, and names what it leaves out. */
const toWrittenSet = (set: WorkoutSet): Body => ({
  ...emptySet(set.setNumber),
  ...pick({ ...set }, SET_FIELDS),
})

function pickFields({ method, path }: OutboxOp, body: Body): Body {
  if (method === 'PUT') {
    const resultId = decodeURIComponent(path.split('/').at(-1) ?? '')
    // `sets: []` comes first so that the body's own sets, if present, replace it.
    return { sets: [], ...pick(body, CORRECTION), resultId }
  }
  if (path.endsWith('/skip')) return pick(body, SKIP)
  return pick(body, isAsPlanned(path) ? COMPLETION : RECORD)
}

/** Leaves out what this device knows of a write but its address doesn't take. */
export function toRequestBody(op: OutboxOp): Body {
  const { sets } = readBody(op)
  return pickFields(op, { ...readBody(op), ...(sets && { sets: sets.map(toWrittenSet) }) })
}
