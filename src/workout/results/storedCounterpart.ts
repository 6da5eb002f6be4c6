import type { ApiClient } from '@/core/http'
import { isRecord } from '@/core/isRecord'
import type { OutboxOp } from '@/core/outbox'
import { pathTo, type Path } from '@/core/path'

import { findWorkoutScope, isRecordPath, WORKOUT_PATHS } from '../paths'

/** What the repair reads of a result that the server holds already. */
interface StoredResult {
  id: string
  exerciseEntryId: string
  recordedDate: string
  performedExercise: unknown
  substitutionOrigin?: string | null
}

const FIELDS = ['status', 'sets', 'note', 'isDeload', 'deloadReasonId', 'clientCapturedAtUtc']
const SUBSTITUTION_FIELDS = ['allowedSubstitutionId', 'substitutionReason', 'performedExercise']

type Body = Record<string, unknown>

const pick = (body: Body, fields: string[]): Body =>
  Object.fromEntries(fields.filter((field) => field in body).map((field) => [field, body[field]]))

/** The sets of a write belong to the exercise that was done, so that has to come along. */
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

/** A stored result takes its videos one by one; each belongs to it once, however often it is sent. */
export async function attachVideos(client: ApiClient, path: string, body: unknown): Promise<void> {
  for (const attachment of listAttachments(body)) {
    // eslint-disable-next-line no-await-in-loop -- they keep their order
    await client.post(pathTo`${path}/attachments`, { json: attachment })
  }
}

export interface StoredCounterpart {
  id: string
  /** Where it is changed. */
  path: Path
  /** What makes its content that of the write. */
  changes: Body
}

/**
 * The server has a result of this exercise on this date: often the very one whose answer was lost.
 * Nothing is returned when there is none after all.
 */
export async function findStoredCounterpart(
  client: ApiClient,
  { path, body }: Pick<OutboxOp, 'path' | 'body'>,
): Promise<StoredCounterpart | undefined> {
  const scope = isRecordPath(path) ? findWorkoutScope(path) : undefined
  if (!scope || !isRecord(body)) return undefined
  const { programId, trainingDayId, exerciseEntryId, recordedDate } = body
  if (typeof programId !== 'string' || typeof trainingDayId !== 'string') return undefined

  const { results, dayResults } = WORKOUT_PATHS[scope]
  const recorded = await client.get(dayResults(programId, trainingDayId)).json<StoredResult[]>()
  const stored = recorded.find(
    (result) =>
      result.exerciseEntryId === exerciseEntryId &&
      (typeof recordedDate !== 'string' || result.recordedDate === recordedDate),
  )
  return (
    stored && {
      id: stored.id,
      path: pathTo`${results}/${stored.id}`,
      changes: { ...pick(body, FIELDS), ...pickSubstitution(body, stored) },
    }
  )
}
