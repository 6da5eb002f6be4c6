import { useEventListener } from '@vueuse/core'
import { onScopeDispose } from 'vue'

interface Input {
  /** Stores the input as far as possible. */
  store?: () => unknown
  /** Whether some input would still be lost after `store`. */
  isAtRisk?: () => boolean
}

const inputs = new Set<Input>()

/** Registers input that is lost by a sign-out, but not by going to another page. */
export function guardAtSignOut(input: Input): void {
  inputs.add(input)
  onScopeDispose(() => inputs.delete(input))
}

/** Registers input that is also lost when the page is closed; then the browser asks first. */
export function guardInput(isAtRisk: () => boolean): void {
  guardAtSignOut({ isAtRisk })
  useEventListener('beforeunload', (event) => {
    if (isAtRisk()) event.preventDefault()
  })
}

/** Call this before a sign-out. Stores input, and resolves to true if some would still be lost. */
export async function wouldLoseInput(): Promise<boolean> {
  await Promise.allSettled([...inputs].map(async ({ store }) => store?.()))
  return [...inputs].some(({ isAtRisk }) => isAtRisk?.())
}
