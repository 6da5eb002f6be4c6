import { useAuthStore } from '@/identity/authStore'
import { readStoredWebTokens } from '@/identity/webTokenStorage'
import { hasStoredRegistration } from '@/push/presence'
import { hasStoredRestTimer } from '@/rest-timer/presence'

/**
 * Ends pushes and rest signals after a session that has ended without a sign-out on this device. Otherwise
 * whoever holds it would go on reading the former person's news.
 */
export async function endLeftSignals(): Promise<void> {
  if (!hasStoredRegistration() && !hasStoredRestTimer()) return
  try {
    const auth = useAuthStore()
    await auth.whenReady()
    if (!auth.user) await auth.recover() // on slow lines, the page opens before the server has answered
    // Stored tokens mean that the identity server hasn't refused the session, but can't be reached.
    if (auth.user || readStoredWebTokens()) return
    if (hasStoredRegistration()) await (await import('@/push/device')).endAllPushes()
    if (hasStoredRestTimer()) await (await import('@/rest-timer/lifecycle')).endLeftTimer()
  } catch (error) {
    console.warn('[auth] signals of the former session go on:', error) // until the next start
  }
}
