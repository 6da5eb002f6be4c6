import type { ApiClient } from '../http'
import { isRecord } from '../isRecord'
import type { OutboxSendResult } from './answers'
import { type OutboxOp } from './types'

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

interface Place {
  /** Where the results of the training day are read. */
  results: string
  searchParams?: Record<string, string>
  /** Under which a single result is changed. */
  prefix: string
}

function findPlace(path: string, programId: string, trainingDayId: string): Place | undefined {
  switch (path) {
    case 'my/workout-results':
    case 'my-training/workout-results':
      return {
        results: `${path}/day-results`,
        searchParams: { programId, trainingDayId },
        prefix: path,
      }
    case 'workout-results':
    case 'workout-results/by-trainer':
      return {
        results: `programs/${encodeURIComponent(programId)}/days/${encodeURIComponent(trainingDayId)}/results`,
        prefix: 'workout-results',
      }
    default:
      return undefined
  }
}

/**
 * The server has a result of this exercise on this date: often the very one whose answer was lost.
 * Its content becomes that of the write. Nothing is returned when there is nothing to repair.
 */
export async function reconcileWorkoutResultConflict(
  client: ApiClient,
  { method, path }: OutboxOp,
  body: unknown,
): Promise<OutboxSendResult | undefined> {
  if (method !== 'POST' || !isRecord(body)) return undefined
  const { programId, trainingDayId, exerciseEntryId, recordedDate } = body
  if (typeof programId !== 'string' || typeof trainingDayId !== 'string') return undefined
  const place = findPlace(path, programId, trainingDayId)
  if (!place || typeof exerciseEntryId !== 'string') return undefined

  const { results, searchParams, prefix } = place
  const stored = (await client.get(results, { searchParams }).json<StoredResult[]>()).find(
    (result) =>
      result.exerciseEntryId === exerciseEntryId &&
      (typeof recordedDate !== 'string' || result.recordedDate === recordedDate),
  )
  if (!stored) return undefined

  const changes = { ...pick(body, FIELDS), ...pickSubstitution(body, stored) }
  const attachments = Array.isArray(body.attachmentKeys)
    ? body.attachmentKeys.filter(isAttachment)
    : []
  const hasChanges = Object.keys(changes).length > 0
  if (!hasChanges && attachments.length === 0) return { kind: 'already-exists' }

  const resultPath = `${prefix}/${encodeURIComponent(stored.id)}`
  if (hasChanges) await client.put(resultPath, { json: changes })
  for (const attachment of attachments) {
    // eslint-disable-next-line no-await-in-loop -- they keep their order
    await client.post(`${resultPath}/attachments`, { json: attachment })
  }
  return { kind: 'created', serverId: stored.id }
}
