import { isNative } from '@/core/platform'
import { deviceValues } from '@/core/webStorage'

/**
 * A refresh token works once, even if the answer was lost. Browsers then sign in silently, which native
 * shells can't. So they remember lost answers: a refusal after one doesn't mean that the session has ended.
 */
const KEY = 'palvano.auth.lost-refresh'

const asUsedUp = (generation: string): string => `${generation} used up`

/** Call this before a refresh with these tokens. True if the answer to an earlier one was lost. */
export function beginRefresh(generation: string | undefined): boolean {
  if (!generation || !isNative()) return false
  const wasLost = deviceValues.read(KEY) === generation
  deviceValues.write(KEY, generation) // means nothing any more once the next tokens are stored
  return wasLost
}

/** Call this when the refusal proves that the tokens were not renewed. */
export const noteRefusal = (): void => deviceValues.remove(KEY)

export const noteUsedUp = (generation: string): void =>
  void deviceValues.write(KEY, asUsedUp(generation))

/** Whether these tokens are known to be refused, and only a new sign-in helps. */
export const areUsedUp = (generation: string | undefined): boolean =>
  generation !== undefined && deviceValues.read(KEY) === asUsedUp(generation)
