import type { EvidenceRequest, FoodScannerSession, LabelSlot } from '@/domain/labelScan'

import { table, type Row } from '../../store'
import type { Eater } from '../foods'

interface Photo extends Pick<EvidenceRequest, 'sha256'> {
  storageKey: string
  /** The upload is complete. */
  isCommitted: boolean
}

/** The photos of one package. Each opening of the scanner starts a session. */
export interface LabelSession extends Row, Eater, FoodScannerSession {
  photos: Partial<Record<LabelSlot, Photo>>
  /** The idempotency key of the accepted submission, by which a repetition is recognised. */
  submissionKey: string | null
  submittedOnUtc: string | null
}

export const labelSessions = table<LabelSession>('labelSessions')
