import { deviceValues } from '@/core/webStorage'

const KEY = 'palvano.auth.signed-out'

/**
 * Set when somebody signs out here, until the next sign-in: an identity server that has not heard of
 * it, or not yet, would sign them in again without asking.
 */
export const markSignedOut = (): void => void deviceValues.write(KEY, '1')

export const wasSignedOut = (): boolean => deviceValues.read(KEY) !== null

export const clearSignedOutMark = (): void => deviceValues.remove(KEY)
