import type Keycloak from 'keycloak-js'

import { sendBeacon } from '@/core/beacon'
import { completeAppConfig, getAppConfig } from '@/core/config'
import { isWeb } from '@/core/platform'
import { withTimeout } from '@/core/timeout'

import { MissingAdapterError } from './errors'

/** Milliseconds after which the identity server counts as unreachable. */
export const PATIENCE = 10_000
export const OIDC_SCOPE = 'openid profile email'

export type Adapter = Keycloak

export function realmUrl(): string {
  const { keycloakUrl, keycloakRealm } = getAppConfig()
  return `${keycloakUrl.replace(/\/$/, '')}/realms/${encodeURIComponent(keycloakRealm)}`
}

export const endpointUrl = (name: string): string => `${realmUrl()}/protocol/openid-connect/${name}`

/** In production, token requests go through a proxy on the page's own origin. */
export function tokenEndpoint(): string {
  const usesRelay = isWeb() && getAppConfig().iosSameOriginTokenRelayEnabled
  return usesRelay ? new URL('/_auth/token', location.origin).href : endpointUrl('token')
}

/** Not in the first script: visitors don't need it before they sign in. */
let loadAdapterClass = async (): Promise<typeof Keycloak> => {
  try {
    return (await import('keycloak-js')).default
  } catch (cause) {
    throw new MissingAdapterError('The sign-in could not be loaded', { cause })
  }
}

/** Native shells hand in an adapter that signs in without leaving the page. */
export function setAdapterClass(Shell: typeof Keycloak): void {
  loadAdapterClass = async () => Shell
}

/** Called at the start of a signed-in visit, which needs the adapter soon. */
export const fetchAdapterClass = (): void => void loadAdapterClass().catch(() => undefined)

/** Registration uses the same protocol with another address for the identity server's page. */
async function createAdapter(page: 'auth' | 'registrations' = 'auth'): Promise<Adapter> {
  const [AdapterClass] = await Promise.all([loadAdapterClass(), completeAppConfig()])
  return new AdapterClass({
    clientId: getAppConfig().keycloakClientId,
    oidcProvider: {
      issuer: realmUrl(),
      authorization_endpoint: endpointUrl(page),
      token_endpoint: tokenEndpoint(),
      userinfo_endpoint: endpointUrl('userinfo'),
      end_session_endpoint: endpointUrl('logout'),
      check_session_iframe: endpointUrl('login-status-iframe.html'),
    },
  })
}

const START_OPTIONS = {
  checkLoginIframe: false,
  pkceMethod: 'S256',
  responseMode: 'fragment',
  scope: OIDC_SCOPE,
} as const

/** Answers such as "login_required", which only mean that nobody is signed in. */
const isSignInRefusal = (error: unknown): boolean =>
  typeof error === 'object' && error !== null && !(error instanceof Error) && 'error' in error

/**
 * Starts the adapter. Also completes a sign-in: reads the code from the page's address and exchanges it for
 * tokens.
 */
export async function openAdapter(page?: 'registrations'): Promise<Adapter> {
  const adapter = await createAdapter(page)
  try {
    await adapter.init(START_OPTIONS)
  } catch (error) {
    if (!isSignInRefusal(error)) throw error
  }
  return adapter
}

/** Asks the identity server in a hidden frame whether the person is still signed in there. */
export async function signInSilently(): Promise<Adapter | null> {
  const adapter = await createAdapter()
  const asking = adapter.init({
    ...START_OPTIONS,
    onLoad: 'check-sso',
    silentCheckSsoRedirectUri: `${location.origin}/silent-sign-in.html`,
  })
  const isSignedIn = await withTimeout(asking, 2 * PATIENCE, 'Silent sign-in timeout')
  return isSignedIn ? adapter : null
}

export function hasOidcCallbackInUrl(url = location.href): boolean {
  const fragment = new URLSearchParams(new URL(url).hash.slice(1))
  return fragment.has('state') && (fragment.has('code') || fragment.has('error'))
}

/** Any HTTP answer counts as reachable. */
export async function probeIdentityServer(): Promise<boolean> {
  await completeAppConfig()
  try {
    const signal = AbortSignal.timeout(PATIENCE)
    await fetch(realmUrl(), { mode: 'no-cors', cache: 'no-store', signal })
    return true
  } catch {
    return false
  }
}

type AuthPhase =
  | 'callback-detected'
  | 'login-navigation'
  | 'registration-navigation'
  | 'login-click'
  | 'registration-click'
  | 'login-link-ready'
  | 'login-link-click'
  | 'login-navigation-timeout'

export const sendAuthPhaseBeacon = (phase: AuthPhase): void => sendBeacon({ auth_phase: phase })
