/*
 * Keeps a description of the signed-in person on the device in two copies, one in localStorage and
 * one in IndexedDB. The same validation runs before writing and after reading, so an incomplete,
 * outdated or inconsistent record is treated as absent. Reading prefers localStorage and turns to
 * IndexedDB when that copy is missing or invalid. Storage failures never reach the caller.
 */
import { del, get, set } from 'idb-keyval'

import { buildAuthorizationScopeId } from '@/domain/authorizationScope'

import { isConsistentBinding, type UserBinding } from './profileHint'

const KEY = 'palvano.auth.offline-session.v2'
const VERSION = 2
/**
 * Thirty days in milliseconds, counted from the last write.
 */
const MAX_AGE = 30 * 24 * 60 * 60 * 1000

/** The signed-in person as last seen, for a start that has to find whose data lies here. */
export interface OfflineSessionSnapshot extends UserBinding {
  version: typeof VERSION
  identityId: string
  authorizationScopeId: string
  email: string
  firstName: string
  lastName: string
  permissions: string[]
  avatarUrl: string | null
  savedAt: number
}

function validate(value: unknown): OfflineSessionSnapshot | null {
  if (typeof value !== 'object' || value === null) return null
  const record = value as Partial<OfflineSessionSnapshot>
  const { identityId, businessUserId, tenantId, userType, savedAt } = record
  if (record.version !== VERSION || !identityId || !businessUserId || !tenantId || !userType) {
    return null
  }
  if (typeof savedAt !== 'number' || Date.now() - savedAt > MAX_AGE) return null
  const trainerId = record.trainerId ?? null
  const clientId = record.clientId ?? null
  const binding = { userType, businessUserId, tenantId, trainerId, clientId }
  // The scope id is computed again from the separate fields and must equal the stored one, so a
  // record whose ids don't belong together is rejected.
  const authorizationScopeId = buildAuthorizationScopeId({ identityId, ...binding })
  if (!authorizationScopeId || authorizationScopeId !== record.authorizationScopeId) return null
  if (!isConsistentBinding(binding)) return null
  const { email = '', firstName = '', lastName = '', permissions = [], avatarUrl = null } = record
  // Built field by field, so unknown properties of the stored value are dropped.
  return {
    version: VERSION,
    identityId,
    ...binding,
    authorizationScopeId,
    email,
    firstName,
    lastName,
    permissions,
    avatarUrl,
    savedAt,
  }
}

export async function writeOfflineSessionSnapshot(
  person: Omit<OfflineSessionSnapshot, 'version' | 'savedAt'>,
): Promise<void> {
  // Stamped with the current time, so each write restarts the thirty days. A person who doesn't
  // pass leaves the stored copies as they were.
  const snapshot = validate({ ...person, version: VERSION, savedAt: Date.now() })
  if (!snapshot) return
  try {
    localStorage.setItem(KEY, JSON.stringify(snapshot))
  } catch {
    // The second copy below serves too.
  }
  try {
    await set(KEY, snapshot)
  } catch (error) {
    console.warn('[auth] offline session snapshot IndexedDB write failed:', error)
  }
}

export async function readOfflineSessionSnapshot(): Promise<OfflineSessionSnapshot | null> {
  try {
    // A missing entry is parsed as `null`, which `validate` rejects without an exception.
    const local = validate(JSON.parse(localStorage.getItem(KEY) ?? 'null'))
    if (local) return local
  } catch {
    // The second copy may still be there.
  }
  try {
    return validate(await get(KEY))
  } catch {
    return null
  }
}

export async function clearOfflineSessionSnapshot(): Promise<void> {
  try {
    localStorage.removeItem(KEY)
  } catch {
    // A closed storage holds no snapshot.
  }
  // Both copies must go, since reading would fall back to the remaining one. Separate `try` blocks
  // let this deletion run even if the first has failed.
  try {
    await del(KEY)
  } catch (error) {
    console.warn('[auth] offline session snapshot IndexedDB clear failed:', error)
  }
}
