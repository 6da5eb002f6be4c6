import { isRecord, parseRecord } from '@/core/isRecord'
import { deviceValues } from '@/core/webStorage'

import type { AdHocSubstitutionRequest } from '../adHoc/request'
import { tellChange } from './changes'

/** A client's pick from the library, kept from just before it is sent until its outcome is known. */
export interface AdHocSubstitutionOperation {
  operationId: string
  exerciseEntryId: string
  /** "unknown": the service may have stored it. "ready": certainly not stored, so it can be sent again. */
  state: 'submitting' | 'unknown' | 'ready'
  submittedAt: string
  requestFingerprint: string
  request: AdHocSubstitutionRequest
}

interface ActiveRecord {
  version: 1
  status: 'active'
  savedAt: string
  draftKey: string
  exerciseEntryId: string
  operationId: string
  operation: AdHocSubstitutionOperation
}

const ACTIVE = 'palvano:workout-draft:ad-hoc-operation:v1:'
/** Marks finished operations, so that a tab still waiting for an answer can't restore them. */
const RETIRED = 'palvano:workout-draft:ad-hoc-operation-tombstone:v1:'

/** The URI-encoded id of the draft's owner, which is a part of its key. */
const scopeOf = (draftKey: string): string => draftKey.split(':')[3] ?? ''

const toKey = (prefix: string, draftKey: string, operationId: string): string =>
  `${prefix}${scopeOf(draftKey)}:${encodeURIComponent(operationId)}`

const listKeys = (prefix: string, scope: string): string[] =>
  deviceValues.listKeys().filter((key) => key.startsWith(`${prefix}${scope}:`))

const isActive = (record: unknown): record is ActiveRecord =>
  isRecord(record) &&
  record.version === 1 &&
  record.status === 'active' &&
  typeof record.draftKey === 'string' &&
  isRecord(record.operation) &&
  record.operation.operationId === record.operationId

const byAge = ({ operation: a }: ActiveRecord, { operation: b }: ActiveRecord): number =>
  a.submittedAt.localeCompare(b.submittedAt) || a.operationId.localeCompare(b.operationId)

function listRecords(scope: string): ActiveRecord[] {
  const records = listKeys(ACTIVE, scope).flatMap((key) => {
    const record: unknown = parseRecord(deviceValues.read(key))
    return isActive(record) ? record : []
  })
  return records.sort(byAge)
}

const listOfDraft = (draftKey: string): ActiveRecord[] =>
  listRecords(scopeOf(draftKey)).filter((record) => record.draftKey === draftKey)

/** Keys of a person's drafts with operations. `scope` is the person's URI-encoded id. */
export const listDraftKeysOfOperations = (scope: string): string[] =>
  listRecords(scope).map(({ draftKey }) => draftKey)

/** The latest operation of each exercise. */
export const readOperations = (
  draftKey: string,
): Partial<Record<string, AdHocSubstitutionOperation>> =>
  Object.fromEntries(
    listOfDraft(draftKey).map(({ operation }) => [operation.exerciseEntryId, operation]),
  )

/** False when the storage is full or the operation was finished meanwhile. */
export function writeOperation(draftKey: string, operation: AdHocSubstitutionOperation): boolean {
  const { operationId, exerciseEntryId } = operation
  if (deviceValues.read(toKey(RETIRED, draftKey, operationId)) !== null) return false
  const record: ActiveRecord = {
    version: 1,
    status: 'active',
    savedAt: new Date().toISOString(),
    draftKey,
    exerciseEntryId,
    operationId,
    operation,
  }
  const isWritten = deviceValues.write(toKey(ACTIVE, draftKey, operationId), JSON.stringify(record))
  tellChange()
  return isWritten
}

/** Marks the operations of one exercise, or of the whole workout, as finished. */
export function retireOperations(draftKey: string, entryId?: string): void {
  const ended = listOfDraft(draftKey).filter(
    ({ exerciseEntryId }) => entryId === undefined || exerciseEntryId === entryId,
  )
  for (const { operation: _, ...record } of ended) {
    deviceValues.remove(toKey(ACTIVE, draftKey, record.operationId)) // first, to make room for the mark
    deviceValues.write(
      toKey(RETIRED, draftKey, record.operationId),
      JSON.stringify({ ...record, status: 'retired', savedAt: new Date().toISOString() }),
    )
  }
  if (ended.length > 0) tellChange()
}

export function sweepRetired(scope: string, isOld: (savedAt: unknown) => boolean): void {
  for (const key of listKeys(RETIRED, scope)) {
    if (isOld(parseRecord(deviceValues.read(key))?.savedAt)) deviceValues.remove(key)
  }
}
