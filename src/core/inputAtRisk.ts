import { useEventListener } from '@vueuse/core'
import { onScopeDispose } from 'vue'

interface Input {
  /** Brings it to safety, as far as that can be done. */
  store?: () => unknown
  /** Whether it would be lost all the same. */
  isAtRisk?: () => boolean
}

const inputs = new Set<Input>()

/** For what goes with the session, but may be left behind by who merely goes to another page. */
export function guardAtSignOut(input: Input): void {
  inputs.add(input)
  onScopeDispose(() => inputs.delete(input))
}

/** For what goes with the page: the browser asks before it closes that, too. */
export function guardInput(isAtRisk: () => boolean): void {
  guardAtSignOut({ isAtRisk })
  useEventListener('beforeunload', (event) => {
    if (isAtRisk()) event.preventDefault()
  })
}

/** Before somebody signs out: stores what can be stored, and tells whether the rest would be lost. */
export async function wouldLoseInput(): Promise<boolean> {
  await Promise.allSettled([...inputs].map(async ({ store }) => store?.()))
  return [...inputs].some(({ isAtRisk }) => isAtRisk?.())
}
