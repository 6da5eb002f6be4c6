import type { TrainerBrandingUpdate } from '@/domain/trainer'

import { table, type Row } from '../store'

/** By the trainer's id. */
export const brandings = table<TrainerBrandingUpdate & Row>('brandings')

/** By the account's id. */
export const emailVerifications = table<Row & { sentOnUtc: string }>('emailVerifications')

const READING_TIME = 5000

/** No letters leave this service: the link in one counts as followed a few seconds later. */
export function isEmailVerified(accountId: string): boolean {
  const sentOnUtc = emailVerifications.get(accountId)?.sentOnUtc
  return sentOnUtc !== undefined && Date.now() - Date.parse(sentOnUtc) > READING_TIME
}
