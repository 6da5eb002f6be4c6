import { withTimeout } from '@/core/timeout'

const PATIENCE = 3000

let sayFarewell = (): Promise<void> => Promise.resolve()

/** Start-up hands in what the service has to hear while the person may still ask it. */
export function setFarewell(say: () => Promise<void>): void {
  sayFarewell = say
}

/** Nobody is kept by it for long. */
export async function takeLeave(): Promise<void> {
  try {
    await withTimeout(sayFarewell(), PATIENCE, 'The service does not answer')
  } catch (error) {
    console.warn('[auth] farewell before the sign-out failed:', error)
  }
}
