import { withTimeout } from '@/core/timeout'

const PATIENCE = 3000

type Farewell = () => Promise<void>

const farewells = new Set<Farewell>()

/**
 * Registers a request to send before a sign-out, while the tokens are valid. Returns the function that
 * removes it.
 */
export function onFarewell(say: Farewell): () => void {
  farewells.add(say)
  return () => farewells.delete(say)
}

/** Runs the requests one after the other. A sign-out waits at most `PATIENCE` for them. */
export async function takeLeave(): Promise<void> {
  const deadline = Date.now() + PATIENCE
  for (const say of farewells) {
    try {
      await withTimeout(say(), deadline - Date.now(), 'The service does not answer')
    } catch (error) {
      console.warn('[auth] farewell failed:', error)
    }
  }
}
