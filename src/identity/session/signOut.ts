import { isWeb } from '@/core/platform'

import { takeLeave } from '../farewell'
import { probeIdentityServer } from '../identityServer'
import { replaceCurrentRoute } from '../navigation'
import { clearProfileHints } from '../profileHint'
import { markSignedOut } from '../signedOutMark'
import { withWebSessionLock } from '../webSessionLock'
import { webTokenStorage } from '../webTokenStorage'
import { dropSession } from './ending'
import type { Session } from './state'

/** Milliseconds to wait for another tab that holds the session lock. */
const LOCK_PATIENCE = 3000

/** Also removes tokens that another tab has refreshed meanwhile, but never those of another person. */
async function forgetTokensOf(identityId: string): Promise<void> {
  const forget = async () => webTokenStorage.clear({ expectedIdentityId: identityId })
  try {
    await withWebSessionLock(forget, LOCK_PATIENCE)
  } catch (error) {
    console.warn('[auth] web persistence cleanup on logout failed:', error)
    await forget() // safe without the lock: its holder doesn't write when the old tokens are gone
  }
}

export async function signOut(session: Session, redirectPath?: string): Promise<void> {
  const identityId = session.identityId()
  const adapter = session.adapter.value
  session.isSigningOut.value = true
  session.claim = null
  markSignedOut()
  // Removing the tokens ends the session in other tabs, before the slow requests below.
  webTokenStorage.clear({ expectedIdentityId: identityId })
  await takeLeave()
  clearProfileHints(identityId)
  session.isSessionExpired.value = false
  dropSession(session)

  const [isServerThere] = await Promise.all([
    adapter !== null && probeIdentityServer(),
    identityId && forgetTokensOf(identityId),
  ])
  if (adapter && isServerThere) {
    await adapter.logout({ redirectUri: location.origin + (redirectPath ?? '') })
    if (isWeb()) return // the browser is leaving for the identity server
  }
  await replaceCurrentRoute(redirectPath ?? '/welcome')
  session.isSigningOut.value = false
}
