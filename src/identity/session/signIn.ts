import { getAppConfig } from '@/core/config'
import { withTimeout } from '@/core/timeout'

import {
  endpointUrl,
  OIDC_SCOPE,
  openAdapter,
  sendAuthPhaseBeacon,
  type Adapter,
} from '../identityServer'
import { wasSignedOut } from '../signedOutMark'
import { publishOnlineSession } from './online'
import type { Session } from './state'
import { storeNewTokens } from './tokens'

const LINK_TIMEOUT = 8000

export interface LoginOptions {
  /** Prefills the e-mail field on the identity server's page. */
  loginHint?: string
  /** Asks for the password even if the identity server has a session. */
  promptLogin?: boolean
}

const returnAddress = (path: string): string => location.origin + path

const isSignedInOnline = ({ authMode, isAuthenticated }: Session): boolean =>
  authMode.value === 'online' && isAuthenticated.value

/** Reached in native shells only: browsers have left the page. False when the person closed the window. */
function continueHere(session: Session, adapter: Adapter): boolean {
  if (!adapter.authenticated) return false
  storeNewTokens(session, adapter)
  publishOnlineSession(session, adapter, 'bootstrap')
  return true
}

/** In browsers this leaves the page, and never resolves. In native shells, true after a sign-in. */
export async function login(
  session: Session,
  redirectPath = '/',
  { loginHint, promptLogin = wasSignedOut() }: LoginOptions = {},
): Promise<boolean> {
  if (!promptLogin && isSignedInOnline(session)) return true
  const adapter = await openAdapter()
  sendAuthPhaseBeacon('login-navigation')
  await adapter.login({
    redirectUri: returnAddress(redirectPath),
    loginHint,
    ...(promptLogin && { prompt: 'login' }),
  })
  return continueHere(session, adapter)
}

export async function register(session: Session, redirectPath = '/'): Promise<boolean> {
  if (isSignedInOnline(session)) return true
  const adapter = await openAdapter('registrations')
  sendAuthPhaseBeacon('registration-navigation')
  await adapter.login({ redirectUri: returnAddress(redirectPath) })
  return continueHere(session, adapter)
}

/** Signs in without a form if the identity server has a session. Leaves the page. */
export async function silentLogin(session: Session, redirectPath = '/'): Promise<void> {
  if (!session.adapter.value) return
  const url = await session.adapter.value.createLoginUrl({
    prompt: 'none',
    scope: OIDC_SCOPE,
    redirectUri: returnAddress(redirectPath),
  })
  // `replace`, since the back button would otherwise return here and start the same redirect again.
  location.replace(url)
  await new Promise(() => undefined) // callers must not continue while the page is being left
}

/** The address for a sign-in link. Rejects if the created address isn't exactly as expected. */
export async function prepareWebLoginUrl(redirectPath = '/'): Promise<string> {
  const redirect = new URL(redirectPath, location.origin)
  if (redirect.origin !== location.origin) throw new Error('Invalid login redirect')
  const adapter = await openAdapter()
  const link = await withTimeout(
    adapter.createLoginUrl({
      redirectUri: redirect.href,
      ...(wasSignedOut() && { prompt: 'login' as const }),
    }),
    LINK_TIMEOUT,
    'Login link preparation timed out',
  )
  redirect.hash = '' // the adapter keeps it for the return, as identity servers refuse it
  if (!isLoginLink(link, redirect.href)) throw new Error('Invalid prepared login link')
  return link
}

function isLoginLink(link: string, redirectUri: string): boolean {
  const url = new URL(link)
  const query = (name: string): string => url.searchParams.get(name) ?? ''
  return (
    url.origin + url.pathname === endpointUrl('auth') &&
    !url.username &&
    !url.password &&
    !url.hash &&
    query('client_id') === getAppConfig().keycloakClientId &&
    query('redirect_uri') === redirectUri &&
    query('response_type') === 'code' &&
    query('response_mode') === 'fragment' &&
    query('code_challenge_method') === 'S256' &&
    /^[\w-]{43}$/.test(query('code_challenge')) &&
    query('state') !== '' &&
    query('nonce') !== '' &&
    query('scope').split(' ').includes('openid')
  )
}
