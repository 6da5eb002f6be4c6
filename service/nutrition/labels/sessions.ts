import type { EvidenceRequest, FoodScannerSession, LabelSlot } from '@/domain/labelScan'

import { table, type Row } from '../../store'
import type { Eater } from '../foods'

interface Photo extends Pick<EvidenceRequest, 'sha256'> {
  storageKey: string
  /** Has arrived whole. */
  isCommitted: boolean
}

/** One package, photographed in one opening of the scanner. */
export interface LabelSession extends Row, Eater, FoodScannerSession {
  photos: Partial<Record<LabelSlot, Photo>>
  /** Of the submission that counts; it may come again when its answer was lost. */
  submissionKey: string | null
  submittedOnUtc: string | null
}

export const labelSessions = table<LabelSession>('labelSessions')
