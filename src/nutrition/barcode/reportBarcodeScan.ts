import { reportOperationalEvent } from '@/core/operationalEvents'

interface BarcodeScanReport {
  outcome: 'completed' | 'abandoned'
  /** What read the code, or tried to. */
  decoder: string
  elapsedMs: number
  attempts: number
}

/** Tells how well scanning works, never what was scanned. */
export const reportBarcodeScan = ({ outcome, decoder, elapsedMs, attempts }: BarcodeScanReport) =>
  reportOperationalEvent({
    eventType: 'barcode_scan',
    reason: 'none',
    trigger: decoder,
    result: outcome,
    durationMs: elapsedMs,
    attemptCount: attempts,
  })
