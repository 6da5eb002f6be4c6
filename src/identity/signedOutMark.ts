import { deviceValues } from '@/core/webStorage'

const KEY = 'palvano.auth.signed-out'

/**
 * Set from a sign-out until the next sign-in, which then asks for the password: if the identity server
 * missed the sign-out, it would otherwise sign the person in again.
 */
export const markSignedOut = (): void => void deviceValues.write(KEY, '1')

export const wasSignedOut = (): boolean => deviceValues.read(KEY) !== null

export const clearSignedOutMark = (): void => deviceValues.remove(KEY)
