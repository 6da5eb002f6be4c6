/*
 * Empties the key-value store between tests, by deleting all keys it lists.
 */
import { delMany, keys } from '@/core/keyValues'

export const clearKeyValues = async (): Promise<void> => delMany(await keys())
