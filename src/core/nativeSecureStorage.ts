import type { SecureStoragePluginPlugin } from 'capacitor-secure-storage-plugin'

import { createNativeDoor } from './nativeDoor'

/** The phone's encrypted storage, which other applications can't read. */
export type SecureStorage = Omit<SecureStoragePluginPlugin, 'getPlatform'>

export const [provideSecureStorage, getSecureStorage] = createNativeDoor<SecureStorage>()
