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
  /** Fills in the identity server's form. */
  loginHint?: string
  /** Asks for the credentials again, also when the server still knows the person. */
  promptLogin?: boolean
}

const returnAddress = (path: string): string => location.origin + path

const isSignedInOnline = ({ authMode, isAuthenticated }: Session): boolean =>
  authMode.value === 'online' && isAuthenticated.value

/** Browsers have left the page by now, native shells sign in beside it; false when people changed their mind. */
function continueHere(session: Session, adapter: Adapter): boolean {
  if (!adapter.authenticated) return false
  storeNewTokens(session, adapter)
  publishOnlineSession(session, adapter, 'bootstrap')
  return true
}

/** Resolves only where that is possible without leaving the page: true when somebody is signed in. */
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

/** Asks the identity server, without a word to the person, whether it knows them. */
export async function silentLogin(session: Session, redirectPath = '/'): Promise<void> {
  if (!session.adapter.value) return
  const url = await session.adapter.value.createLoginUrl({
    prompt: 'none',
    scope: OIDC_SCOPE,
    redirectUri: returnAddress(redirectPath),
  })
  // In the place of this page: the back button would lead here, and so to the same question again.
  location.replace(url)
  await new Promise(() => undefined) // nothing goes on while the page leaves
}

/** The way to the identity server as a link, shown only when it leads exactly where it has to. */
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
