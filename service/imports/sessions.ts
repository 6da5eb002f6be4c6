/*
 * Holds the tables of import sessions and consents, and decides which sessions still count as
 * running.
 */
import type { ImportRequest, ImportSession } from '@/domain/programImport'

import { table, type Row } from '../store'

/**
 * The draft is left out because the routes derive it from the status when they answer.
 */
export interface ImportRow extends Omit<ImportSession, 'draft'>, ImportRequest {
  trainerId: string
  createdOnUtc: string
}

export const importSessions = table<ImportRow>('importSessions')

/** When trainers agreed to the import of tables, by the trainer's id. */
export const importConsents = table<Row & { acceptedOnUtc: string }>('importConsents')

/**
 * A session in any other status no longer blocks the trainer's next import.
 */
const UNDER_WAY: readonly string[] = ['pending', 'generating']

export const isUnderWay = ({ status }: ImportRow): boolean => UNDER_WAY.includes(status)

export const hasActiveImport = (trainerId: string): boolean =>
  importSessions.find((session) => session.trainerId === trainerId && isUnderWay(session)) !==
  undefined
