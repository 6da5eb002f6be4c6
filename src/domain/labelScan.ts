import type { QuantityUnit } from './food'
import type { Macros } from './nutrition'

/** What the photos of one package show. */
export type LabelSlot = 'front' | 'barcode' | 'nutrition' | 'ingredients'

/** What the service has read in the photos of a package. */
export interface ParsedLabel {
  gtin: string | null
  name: string | null
  macrosPer100: Macros | null
  quantityUnit: QuantityUnit | null
  servingAmount: number | null
  netAmount: number | null
}

export interface FoodScannerSession {
  status: 'Open' | 'Reading' | 'Published' | 'NeedsReview' | 'Cancelled' | 'Revoked'
  /** The food that was published from the photos. */
  catalogItemId?: string | null
  parsed?: ParsedLabel | null
  /** Why nothing was published. */
  gateReasons?: string[] | null
  /** The barcode's number as read on the client's device. */
  clientGtin: string | null
}

export interface EvidenceRequest {
  slot: LabelSlot
  contentType: string
  sizeBytes: number
  sha256: string
}

export interface LabelSubmission {
  /** The same for every try to submit one label scan. */
  idempotencyKey: string
  clientGtin: string | null
}

/** A label that the user has to complete. */
export interface LabelScanReview extends Omit<ParsedLabel, 'netAmount'> {
  gateReasons: string[]
}
