/*
 * Checks what the server has granted before a file is sent, so that a malformed grant fails here
 * with its own message and not as an unclear answer of the storage. Nothing is repaired: a grant
 * passes as it is, or an error is thrown.
 */
import type { UploadGrant, UploadToGrantOptions } from './types'

const MOST_FIELDS = 32
const LONGEST_NAME = 256
const LONGEST_VALUE = 16 * 1024

const INCOMPLETE = 'Сервер вернул неполный upload grant'
const INVALID = 'Сервер вернул некорректный upload grant'

export type FormGrant = UploadGrant & Required<Pick<UploadGrant, 'fields'>>

/** Requires a form upload, whose signed fields limit the file's type and size. */
export function assertFormGrant(grant: UploadGrant): asserts grant is FormGrant {
  // Missing fields count as empty, so a POST grant without them fails too.
  if (grant.method !== 'POST' || Object.keys(grant.fields ?? {}).length === 0) {
    throw new Error('Сервер вернул некорректный POST upload grant')
  }
}

export function normalizeUploadMethod(method: string | undefined): 'POST' | 'PUT' {
  // A grant without a method means PUT. Spelling counts: "post" is refused.
  if (method === undefined || method === 'PUT') return 'PUT'
  if (method === 'POST') return 'POST'
  throw new Error('Сервер вернул некорректный метод upload grant')
}

function isValidField([name, value]: [string, unknown]): boolean {
  return (
    name.length > 0 &&
    name.length <= LONGEST_NAME &&
    name.toLowerCase() !== 'file' &&
    typeof value === 'string' &&
    value.length > 0 &&
    value.length <= LONGEST_VALUE
  )
}

/**
 * Returns the signed form fields unchanged, also in their order; throws if the storage would refuse them.
 */
export function validatePostPolicyFields({
  fields = {},
  contentType,
}: Pick<UploadToGrantOptions, 'fields' | 'contentType'>): Record<string, string> {
  const entries = Object.entries(fields)
  if (entries.length === 0) throw new Error(INCOMPLETE)
  // The limits are inclusive: 32 fields pass, 33 don't.
  if (entries.length > MOST_FIELDS || !entries.every(isValidField)) throw new Error(INVALID)

  const names = entries.map(([name]) => name.toLowerCase())
  // Without such a field, `indexOf` gives -1 and the entry is undefined, so a missing type fails
  // like a different one. Names are compared in lower case, values exactly.
  if (entries[names.indexOf('content-type')]?.[1] !== contentType) {
    throw new Error('Сервер вернул некорректный Content-Type upload grant')
  }
  // Either name of the signature is enough.
  const isSigned = names.includes('x-amz-signature') || names.includes('signature')
  if (!names.includes('key') || !names.includes('policy') || !isSigned) throw new Error(INCOMPLETE)
  return fields
}
