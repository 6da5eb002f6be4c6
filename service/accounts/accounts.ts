import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'

import { table } from '../store'

/** A person the identity server knows. Trainers and clients are found by its `id`, the token's subject. */
export interface Account {
  id: string
  email: string
  passwordHash: string
  firstName: string
  lastName: string
  /** Signed up with a trainer's invitation: never a trainer, also once the trainer has removed them. */
  isClient: boolean
  /** May not read nutrition facts from photos of labels. */
  withoutScanner?: true
}

export const accounts = table<Account>('accounts')

const HASH_BYTES = 32

export function hashPassword(password: string): string {
  const salt = randomBytes(16)
  return `${salt.toString('base64url')}.${scryptSync(password, salt, HASH_BYTES).toString('base64url')}`
}

/** Seeded accounts share one hash: hashing is slow on purpose, and seeds are made often. */
export const DEMO_PASSWORD_HASH = hashPassword('palvano-demo')

export function passwordMatches({ passwordHash }: Account, password: string): boolean {
  const [salt = '', hash = ''] = passwordHash.split('.')
  const actual = scryptSync(password, Buffer.from(salt, 'base64url'), HASH_BYTES)
  return timingSafeEqual(actual, Buffer.from(hash, 'base64url'))
}

export function findAccount(email: string): Account | undefined {
  const wanted = email.trim().toLowerCase()
  return accounts.find((account) => account.email.toLowerCase() === wanted)
}
