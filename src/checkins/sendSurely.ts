import { ApiError, isNetworkFailure } from '@/core/errors'
import type { Checkin } from '@/domain/checkin'

/** The work may have been done and its answer lost, now or at an earlier try that closed the check-in. */
const leavesDoubt = (error: unknown): boolean =>
  isNetworkFailure(error) || (error instanceof ApiError && error.isConflict)

/** Fails only when the check-in, read again, doesn't hold what was sent. */
export async function sendSurely(
  send: () => Promise<void>,
  readAgain: () => Promise<Checkin | null>,
  holdsIt: (checkin: Checkin) => boolean,
): Promise<void> {
  try {
    await send()
  } catch (error) {
    const checkin = leavesDoubt(error) ? await readAgain().catch(() => undefined) : undefined
    if (!checkin || !holdsIt(checkin)) throw error
  }
}
