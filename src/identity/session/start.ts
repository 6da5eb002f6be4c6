import { isConnectivityImpaired } from '@/core/connectivity'
import { getIdentitySignal } from '@/core/identityChange'
import { endsWithin } from '@/core/timeout'
import { tabValues } from '@/core/webStorage'

import { SessionEndedError } from '../errors'
import {
  hasOidcCallbackInUrl,
  openAdapter,
  probeIdentityServer,
  sendAuthPhaseBeacon,
  type Adapter,
} from '../identityServer'
import type { LeaseGuard } from '../lease'
import { clearProfileHints } from '../profileHint'
import { withWebSessionLock } from '../webSessionLock'
import { readStoredWebTokens } from '../webTokenStorage'
import { expireSession } from './ending'
import { enterOfflineSession } from './offline'
import { publishOnlineSession } from './online'
import { recover } from './recovery'
import { login } from './signIn'
import type { Session } from './state'
import { clearStoredTokens, isOverElsewhere, renewTokens, storeNewTokens } from './tokens'

const START_BUDGET = 3000
const CALLBACK_BUDGET = 15_000
/** Marks that a failed sign-in was repeated once, so that a lasting failure causes no endless redirects. */
const SIGNED_IN_AGAIN = 'palvano.auth.signed-in-again'

/** Resolves to true for a signed-in person, online or offline. */
export async function startWebSession(session: Session): Promise<boolean> {
  const hasCallback = hasOidcCallbackInUrl()
  if (hasCallback) sendAuthPhaseBeacon('callback-detected')
  else if (isConnectivityImpaired() && enterOfflineSession(session, 'offline_session')) return true

  const starting = start(session)
  session.starting = starting
  const isSlow = !(await endsWithin(starting, hasCallback ? CALLBACK_BUDGET : START_BUDGET))
  try {
    if (!isSlow) {
      const isSignedIn = await starting
      if (hasCallback) tabValues.remove(SIGNED_IN_AGAIN)
      return isSignedIn
    }
  } catch (error) {
    console.warn('[auth] session start was inconclusive:', error)
  }
  if (hasCallback) await signInAgain(session)
  // With a slow identity server or a busy lock, the page starts offline with the stored data.
  if (!enterOfflineSession(session, 'bootstrap_failed')) {
    session.hasSignInFailed.value = hasCallback
    return false
  }
  session.isCutOff.value = !isSlow
  void recover(session, 'bootstrap') // the slow start may still succeed
  return true
}

/**
 * Repeats a sign-in whose last answer was lost, since its code works only once. The identity server still
 * has the session, and issues a new code without asking for the password.
 */
async function signInAgain(session: Session): Promise<void> {
  if (tabValues.read(SIGNED_IN_AGAIN)) return tabValues.remove(SIGNED_IN_AGAIN)
  if (!(await probeIdentityServer())) return
  tabValues.write(SIGNED_IN_AGAIN, '1')
  await login(session, location.pathname + location.search, { promptLogin: false })
}

async function start(session: Session): Promise<boolean> {
  const identity = getIdentitySignal()
  const adapter = await withWebSessionLock((guard) => authenticate(session, guard))
  const isOpenOffline = session.authMode.value === 'offline'
  const staysOffline = isOpenOffline && (isConnectivityImpaired() || !adapter.authenticated)
  if (identity.aborted || staysOffline) return session.isAuthenticated.value
  if (adapter.authenticated) publishOnlineSession(session, adapter, 'bootstrap')
  else session.adapter.value = adapter
  return adapter.authenticated
}

async function authenticate(session: Session, guard: LeaseGuard): Promise<Adapter> {
  const adapter = await openAdapter()
  const stored = readStoredWebTokens()
  if (adapter.authenticated) storeNewTokens(session, adapter)
  else if (stored) await continueStored(session, adapter, stored.ownerIdentityId, guard)
  if (isOverElsewhere(session, readStoredWebTokens())) adapter.clearToken() // signed out during the start
  return adapter
}

async function continueStored(
  session: Session,
  adapter: Adapter,
  identityId: string,
  guard: LeaseGuard,
): Promise<void> {
  try {
    await renewTokens(session, adapter, guard)
  } catch (error) {
    if (!(error instanceof SessionEndedError)) throw error
    if (session.user.value) return expireSession(session, 'bootstrap') // the page is open offline
    session.report.sessionInvalid('bootstrap')
    clearStoredTokens(session)
    clearProfileHints(identityId)
    adapter.clearToken()
  }
}
