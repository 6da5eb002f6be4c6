import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'

import { table } from '../store'

/** An account of the identity server. Its `id` is the tokens' subject. */
export interface Account {
  id: string
  email: string
  passwordHash: string
  firstName: string
  lastName: string
  /**
   * Signed up with a trainer's invitation. Never becomes a trainer, even after being removed by the
   * trainer.
   */
  isClient: boolean
  /** Lacks the permissions for scanning food labels. */
  withoutScanner?: true
}

export const accounts = table<Account>('accounts')

const HASH_BYTES = 32

export function hashPassword(password: string): string {
  const salt = randomBytes(16)
  return `${salt.toString('base64url')}.${scryptSync(password, salt, HASH_BYTES).toString('base64url')}`
}

/** Hashing is slow on purpose, so all seeded accounts share one hash. */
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
