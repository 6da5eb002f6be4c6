import { readContent, type ApiClient } from '@/core/http'
import { isRecord } from '@/core/isRecord'
import type { OutboxOp } from '@/core/outbox'
import { pathTo, type Path } from '@/core/path'
import { areSameSets, type PerformedExercise, type WorkoutResult } from '@/domain/workout'

import { findWorkoutScope, isRecordPath, WORKOUT_PATHS } from '../paths'
import { readBody } from './queuedWrite'
import { pick, SUBSTITUTION_FIELDS } from './requestBody'

/** A result that the service already has. */
type StoredResult = Pick<WorkoutResult, 'id' | 'exerciseEntryId' | 'recordedDate'> &
  Partial<WorkoutResult>

const FIELDS = ['status', 'sets', 'note', 'isDeload', 'deloadReasonId', 'clientCapturedAtUtc']

type Body = Record<string, unknown>

/** The update must name the exercise that its sets belong to; null means the prescribed one. */
function pickSubstitution(body: Body, stored: StoredResult): Body {
  if (stored.substitutionOrigin === 'ClientAdHoc') return {}
  const substitution = pick(body, SUBSTITUTION_FIELDS)
  const isAsPrescribed = Object.keys(substitution).length === 0
  if (!isAsPrescribed || !stored.performedExercise) return substitution
  return Object.fromEntries(SUBSTITUTION_FIELDS.map((field) => [field, null]))
}

function isAttachment(value: unknown): value is Body {
  if (!isRecord(value)) return false
  const { storageKey, contentType, fileSize, setNumber } = value
  return (
    typeof storageKey === 'string' &&
    typeof contentType === 'string' &&
    typeof fileSize === 'number' &&
    (setNumber === undefined || setNumber === null || typeof setNumber === 'number')
  )
}

export const listAttachments = (body: unknown): Body[] =>
  isRecord(body) && Array.isArray(body.attachmentKeys)
    ? body.attachmentKeys.filter(isAttachment)
    : []

/** Attaches videos one by one. Repeating it is safe: the service attaches each video once. */
export async function attachVideos(client: ApiClient, path: string, body: unknown): Promise<void> {
  for (const attachment of listAttachments(body)) {
    // eslint-disable-next-line no-await-in-loop -- keeps the order of the videos
    await client.post(pathTo`${path}/attachments`, { json: attachment })
  }
}

export interface StoredCounterpart {
  id: string
  /** The path for updating the result. */
  path: Path
  /** The body of the update: the write's content, without its videos. */
  changes: Body
}

async function readDay(
  client: ApiClient,
  { path, body }: Pick<OutboxOp, 'path' | 'body'>,
): Promise<StoredResult[]> {
  const scope = findWorkoutScope(path)
  const { programId, trainingDayId } = isRecord(body) ? body : {}
  if (!scope || typeof programId !== 'string' || typeof trainingDayId !== 'string') return []
  const reading = client.get(WORKOUT_PATHS[scope].dayResults(programId, trainingDayId))
  return (await readContent<StoredResult[]>(reading)) ?? []
}

const isSameText = (one?: string | null, other?: string | null): boolean =>
  (one ?? '').trim() === (other ?? '').trim()

/** Whether the service's result has the correction's content already, as after a lost answer. */
export async function isCorrected(
  client: ApiClient,
  op: Pick<OutboxOp, 'path' | 'body'>,
): Promise<boolean> {
  const { sets, note, performedExercise, substitutionReason } = readBody(op)
  const stored = (await readDay(client, op)).find(({ id }) => op.path.endsWith(pathTo`/${id}`))
  const isPerformed = (exercise: PerformedExercise | null): boolean =>
    exercise?.exerciseId === stored?.performedExercise?.exerciseId &&
    isSameText(substitutionReason, stored?.substitutionReason)
  return (
    stored !== undefined &&
    (sets === undefined || areSameSets(sets, stored.sets ?? [])) &&
    (note === undefined || isSameText(note, stored.note)) &&
    (performedExercise === undefined || isPerformed(performedExercise))
  )
}

/**
 * Finds the service's result for the write's exercise and date, often stored by the same write after a
 * lost answer. Undefined when there is none.
 */
export async function findStoredCounterpart(
  client: ApiClient,
  { path, body }: Pick<OutboxOp, 'path' | 'body'>,
): Promise<StoredCounterpart | undefined> {
  const scope = isRecordPath(path) ? findWorkoutScope(path) : undefined
  if (!scope || !isRecord(body)) return undefined
  const { exerciseEntryId, recordedDate } = body
  const stored = (await readDay(client, { path, body })).find(
    (result) =>
      result.exerciseEntryId === exerciseEntryId &&
      (typeof recordedDate !== 'string' || result.recordedDate === recordedDate),
  )
  return (
    stored && {
      id: stored.id,
      path: pathTo`${WORKOUT_PATHS[scope].results}/${stored.id}`,
      changes: { ...pick(body, FIELDS), ...pickSubstitution(body, stored) },
    }
  )
}
