import type { TriageStatus } from '@/domain/redFlag'

import { table, type Row } from '../store'

/** A trainer's decision on an episode. Episodes aren't stored, but computed from the client's data. */
export interface Triage extends Row {
  clientId: string
  status: TriageStatus
  note: string | null
  snoozedUntilDate: string | null
}

export const triages = table<Triage>('redFlagTriages')
