import { isWeb } from '@/core/platform'

import { takeLeave } from '../farewell'
import { openAdapter, probeIdentityServer, type Adapter } from '../identityServer'
import { replaceCurrentRoute } from '../navigation'
import { clearProfileHints } from '../profileHint'
import { markSignedOut } from '../signedOutMark'
import { withWebSessionLock } from '../webSessionLock'
import { webTokenStorage, type StoredWebTokens } from '../webTokenStorage'
import { dropSession } from './ending'
import type { Session } from './state'
import { installTokens } from './tokens'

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

/** Offline sessions have no adapter, but tokens that the identity server would go on accepting. */
async function openStoredSession(stored: StoredWebTokens): Promise<Adapter | null> {
  try {
    const adapter = await openAdapter()
    installTokens(adapter, stored, stored.storedAt)
    return adapter
  } catch (error) {
    console.warn('[auth] the identity server was not told of the sign-out:', error)
    return null
  }
}

export async function signOut(session: Session, redirectPath?: string): Promise<void> {
  const identityId = session.identityId()
  const found = webTokenStorage.read()
  const stored = found?.ownerIdentityId === identityId ? found : null
  const current = session.adapter.value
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
    (current ?? stored) !== null && probeIdentityServer(),
    identityId && forgetTokensOf(identityId),
  ])
  const adapter = isServerThere ? (current ?? (stored && (await openStoredSession(stored)))) : null
  if (adapter) {
    await adapter.logout({ redirectUri: location.origin + (redirectPath ?? '') })
    if (isWeb()) return // the browser is leaving for the identity server
  }
  await replaceCurrentRoute(redirectPath ?? '/welcome')
  session.isSigningOut.value = false
}
