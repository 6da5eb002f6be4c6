import { delMany, getMany, keys, set } from '@/core/keyValues'
import { KEPT_FOR } from '@/core/queryPersistence'

import type { DeliveredWrite } from './queuedWrite'

const PREFIX = 'palvano-delivered:'
const beginningOf = (scope: string): string => `${PREFIX}${encodeURIComponent(scope)}:`

const isOld = (key: string): boolean => Date.now() - Number(key.split(':').at(-1)) > KEPT_FOR

/**
 * Reads the delivered writes of a person and deletes expired ones of everybody. Losing them is harmless:
 * the results then appear with the next answer of the service.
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

/** The key includes the time, since a correction has the same id as the write that it corrects. */
const toKey = (scope: string, { opId, deliveredAt }: DeliveredWrite): string =>
  `${beginningOf(scope)}${opId}:${deliveredAt}`

export const storeDelivered = (scope: string, write: DeliveredWrite): Promise<void> =>
  set(toKey(scope, write), write).catch(() => undefined)

export const forgetDelivered = (scope: string, writes: DeliveredWrite[]): Promise<void> =>
  delMany(writes.map((write) => toKey(scope, write))).catch(() => undefined)
