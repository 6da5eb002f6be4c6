import { deviceValues } from '@/core/webStorage'

const KEY = 'palvano.auth.signed-out'

/**
 * Set when somebody signed out here while the identity server could not be told: it would sign
 * them in again without asking.
 */
export const markSignedOut = (): void => void deviceValues.write(KEY, '1')

export const wasSignedOut = (): boolean => deviceValues.read(KEY) !== null

export const clearSignedOutMark = (): void => deviceValues.remove(KEY)
