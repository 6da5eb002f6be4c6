import { withTimeout } from '@/core/timeout'

const PATIENCE = 3000

type Farewell = () => Promise<void>

const farewells = new Set<Farewell>()

/** For what the service has to hear while the person may still ask it; returns how to take it back. */
export function onFarewell(say: Farewell): () => void {
  farewells.add(say)
  return () => farewells.delete(say)
}

/** In the order in which they were handed in. Nobody is kept by them for long: what is late goes on alone. */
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
