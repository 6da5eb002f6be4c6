import type { TrainerBrandingUpdate } from '@/domain/trainer'

import { table, type Row } from '../store'

/** Logo, colour and texts that a trainer has chosen. The row's id is the trainer's. */
export const brandings = table<TrainerBrandingUpdate & Row>('brandings')

/** When the confirmation e-mail was requested, by the account's id. */
export const emailVerifications = table<Row & { sentOnUtc: string }>('emailVerifications')

const READING_TIME = 5000

/** No e-mails are sent. The address counts as confirmed a few seconds after the request. */
export function isEmailVerified(accountId: string): boolean {
  const sentOnUtc = emailVerifications.get(accountId)?.sentOnUtc
  return sentOnUtc !== undefined && Date.now() - Date.parse(sentOnUtc) > READING_TIME
}
