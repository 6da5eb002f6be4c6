import { openKeyValues } from './keyValues'
import { repeatAfterReturn } from './visit'

/** Reads and writes in one transaction, so that tabs don't overwrite each other's changes. */
export const updateValue = <Value>(
  key: string,
  change: (value: Value | undefined) => Value,
): Promise<void> =>
  repeatAfterReturn(async (hold) => {
    const transaction = (await openKeyValues()).transaction('keyval', 'readwrite')
    hold(transaction)
    const value = (await transaction.store.get(key)) as Value | undefined
    await Promise.all([transaction.store.put(change(value), key), transaction.done])
  })
