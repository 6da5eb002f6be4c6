import { delMany, getMany, keys, set } from '@/core/keyValues'

import type { DeliveredWrite } from './queuedWrite'

/** As long as answers are kept on the device. */
const WEEK = 7 * 24 * 60 * 60 * 1000

const PREFIX = 'palvano-delivered:'
const beginningOf = (scope: string): string => `${PREFIX}${encodeURIComponent(scope)}:`

const isOld = (key: string): boolean => Date.now() - Number(key.split(':').at(-1)) > WEEK

/**
 * Without these, what has arrived is merely missing until the service is asked again. What is old goes,
 * also of people who have not come back.
 */
export async function readDelivered(scope: string): Promise<DeliveredWrite[]> {
  try {
    const stored = (await keys()).filter((key) => key.startsWith(PREFIX))
    await delMany(stored.filter(isOld))
    const own = stored.filter((key) => key.startsWith(beginningOf(scope)))
    const writes = await getMany<DeliveredWrite>(own)
    return writes.filter((write) => write !== undefined)
  } catch {
    return []
  }
}

/** A correction has the id of what it corrects, but its own time. */
export const storeDelivered = (scope: string, write: DeliveredWrite): Promise<void> =>
  set(`${beginningOf(scope)}${write.opId}:${write.deliveredAt}`, write).catch(() => undefined)
