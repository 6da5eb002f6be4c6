import type { SecureStoragePluginPlugin } from 'capacitor-secure-storage-plugin'

import { createNativeDoor } from './nativeDoor'

/** What a phone keeps for the application alone. */
export type SecureStorage = Omit<SecureStoragePluginPlugin, 'getPlatform'>

export const [provideSecureStorage, getSecureStorage] = createNativeDoor<SecureStorage>()
