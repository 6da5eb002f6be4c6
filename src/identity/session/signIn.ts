import { getAppConfig } from '@/core/config'
import { withTimeout } from '@/core/timeout'

import {
  createAdapter,
  endpointUrl,
  navigateToRegistration,
  needsOwnRegistrationAdapter,
  OIDC_SCOPE,
  sendAuthPhaseBeacon,
  startAdapter,
  type Adapter,
} from '../identityServer'
import { wasSignedOut } from '../signedOutMark'
import { withWebSessionLock } from '../webSessionLock'
import { publishOnlineSession } from './online'
import type { Session } from './state'
import { assertEpoch, storeNewTokens } from './tokens'

const LINK_TIMEOUT = 8000

export interface LoginOptions {
  /** Fills in the identity server's form. */
  loginHint?: string
  /** Asks for the credentials again, also when the server still knows the person. */
  promptLogin?: boolean
}

const returnAddress = (path: string): string => location.origin + path

/** An adapter to leave for the identity server with; a failure still lets one try. */
async function prepareAdapter(session: Session, forRegistration = false): Promise<Adapter> {
  if (session.adapter.value && !forRegistration) return session.adapter.value
  const adapter = createAdapter(forRegistration)
  try {
    await startAdapter(adapter)
    if (adapter.authenticated) {
      await withWebSessionLock(() => storeNewTokens(session, adapter))
      publishOnlineSession(session, adapter, 'bootstrap')
    }
  } catch (error) {
    console.warn('[auth] passive init failed before explicit auth navigation:', error)
  }
  return adapter
}

const isSignedInWith = (session: Session, adapter: Adapter): boolean =>
  adapter.authenticated && session.adapter.value === adapter

export async function login(
  session: Session,
  redirectPath = '/',
  { loginHint, promptLogin = wasSignedOut() }: LoginOptions = {},
): Promise<void> {
  session.advanceEpoch()
  const adapter = await prepareAdapter(session)
  if (!promptLogin && isSignedInWith(session, adapter)) return
  sendAuthPhaseBeacon('login-navigation')
  await adapter.login({
    redirectUri: returnAddress(redirectPath),
    loginHint,
    ...(promptLogin && { prompt: 'login' }),
  })
}

export async function register(session: Session, redirectPath = '/'): Promise<void> {
  session.advanceEpoch()
  const adapter = await prepareAdapter(session, needsOwnRegistrationAdapter())
  if (isSignedInWith(session, adapter)) return
  sendAuthPhaseBeacon('registration-navigation')
  await navigateToRegistration(adapter, returnAddress(redirectPath))
}

/** Asks the identity server, without a word to the person, whether it knows them. */
export async function silentLogin(session: Session, redirectPath = '/'): Promise<void> {
  await session.adapter.value?.login({
    prompt: 'none',
    scope: OIDC_SCOPE,
    redirectUri: returnAddress(redirectPath),
  })
}

export async function prepareWebLoginUrl(session: Session, redirectPath = '/'): Promise<string> {
  const epoch = session.advanceEpoch()
  const adapter = await prepareAdapter(session)
  assertEpoch(session, epoch)
  const link = await prepareWebLoginLink(adapter, redirectPath)
  assertEpoch(session, epoch)
  return link
}

/** A link is shown only when it leads exactly where a sign-in has to go. */
export async function prepareWebLoginLink(adapter: Adapter, redirectPath: string): Promise<string> {
  const redirect = new URL(redirectPath, location.origin)
  if (redirect.origin !== location.origin) throw new AuthLinkError('Invalid login redirect')
  const link = await withTimeout(
    adapter.createLoginUrl({
      redirectUri: redirect.href,
      ...(wasSignedOut() && { prompt: 'login' as const }),
    }),
    LINK_TIMEOUT,
    'Login link preparation timed out',
  )
  if (!isLoginLink(link, redirect.href)) throw new AuthLinkError('Invalid prepared login link')
  return link
}

class AuthLinkError extends Error {
  override name = 'AuthLinkError'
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
