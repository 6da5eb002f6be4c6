import { reportOperationalEvent } from '@/core/operationalEvents'

interface BarcodeScanReport {
  outcome: 'completed' | 'abandoned'
  /** The reader in use. */
  decoder: string
  elapsedMs: number
  attempts: number
}

/** Reports speed and success, never the code itself. */
export const reportBarcodeScan = ({ outcome, decoder, elapsedMs, attempts }: BarcodeScanReport) =>
  reportOperationalEvent({
    eventType: 'barcode_scan',
    reason: 'none',
    trigger: decoder,
    result: outcome,
    durationMs: elapsedMs,
    attemptCount: attempts,
  })
