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

/** Who signs out does not wait for a tab that talks to a slow identity server. */
const LOCK_PATIENCE = 3000

/** Also what another tab has refreshed since, but never the tokens of somebody else. */
async function forgetTokensOf(identityId: string): Promise<void> {
  const forget = async () => webTokenStorage.clear({ expectedIdentityId: identityId })
  try {
    await withWebSessionLock(forget, LOCK_PATIENCE)
  } catch (error) {
    console.warn('[auth] web persistence cleanup on logout failed:', error)
    await forget() // the tab that holds the lock writes nothing into an emptied storage
  }
}

export async function signOut(session: Session, redirectPath?: string): Promise<void> {
  const identityId = session.identityId()
  const adapter = session.adapter.value
  session.isSigningOut.value = true
  session.claim = null
  markSignedOut()
  // Ends the other tabs at once, whatever the servers take for the rest.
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
    if (isWeb()) return // the page stays as it is until the browser has left it
  }
  await replaceCurrentRoute(redirectPath ?? '/welcome')
  session.isSigningOut.value = false
}
