import type { TriageStatus } from '@/domain/redFlag'

import { table, type Row } from '../store'

/** What a trainer decided on an episode; the episodes themselves follow from the client's data. */
export interface Triage extends Row {
  clientId: string
  status: TriageStatus
  note: string | null
  snoozedUntilDate: string | null
}

export const triages = table<Triage>('redFlagTriages')
