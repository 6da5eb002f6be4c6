import type { Client } from '@/domain/client'

import { table } from './store'

export interface Trainer {
  id: string
  /** The account that signs in as this trainer. */
  accountId: string
  firstName: string
  lastName: string
  email: string
  avatarKey: string | null
  telegramUsername: string | null
  onboardingTourCompleted: boolean
  isChecklistArchived?: boolean
  createdOnUtc: string
}

/** A pause, or time in the archive. */
export interface Absence {
  from: string
  /** The last day; missing while it lasts. */
  until?: string
}

/** The stored part of a client. The other fields are computed when the client is read. */
export interface ClientRow extends Omit<
  Client,
  | 'fullName'
  | 'statusName'
  | 'goalName'
  | 'levelName'
  | 'avatarUrl'
  | 'hasClientAccount'
  | 'engagement'
  | 'contraindications'
  | 'checkInAssignments'
> {
  trainerId: string
  /** The account that signs in as this client; null until the client has signed up. */
  accountId: string | null
  avatarKey: string | null
  trainerNote: string | null
  contraindications: string[]
  /** Pauses and time in the archive, oldest first. */
  absences?: Absence[]
}

export const trainers = table<Trainer>('trainers')
export const clients = table<ClientRow>('clients')

export function trainerOf(accountId: string): Trainer | undefined {
  return trainers.find((trainer) => trainer.accountId === accountId)
}

export function clientOf(accountId: string): ClientRow | undefined {
  return clients.find((client) => client.accountId === accountId)
}

export function fullName({
  firstName,
  lastName,
}: {
  firstName: string
  lastName: string | null
}): string {
  return [firstName, lastName].filter(Boolean).join(' ')
}
