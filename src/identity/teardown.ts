import { resetIdentityBoundStores } from '@/core/identityChange'

export interface TeardownOptions {
  /** Whether requests in the name of the departing identity may still be sent. */
  allowAuthenticatedCleanup?: boolean
}

type TeardownStep = (scope: string | null, options: Required<TeardownOptions>) => Promise<void>

const steps = new Map<string, TeardownStep>()

/** For features that keep something of the signed-in person outside the stores. */
export function registerTeardownStep(name: string, step: TeardownStep): void {
  steps.set(name, step)
}

/** Resets all that is bound to a departing authorization scope. Never fails. */
export async function teardownIdentityState(
  scope: string | null,
  { allowAuthenticatedCleanup = true }: TeardownOptions = {},
): Promise<void> {
  resetIdentityBoundStores()
  for (const [name, step] of steps) {
    try {
      await step(scope, { allowAuthenticatedCleanup })
    } catch (error) {
      console.warn(`[auth] ${name} during identity teardown failed:`, error)
    }
  }
}
