import { deviceValues } from '@/core/webStorage'

/** The storage key, and the name of the lock for changes by several tabs. */
export const REGISTRATION_KEY = 'palvano-push-registration-authz-v2'

export const hasStoredRegistration = (): boolean => deviceValues.read(REGISTRATION_KEY) !== null
