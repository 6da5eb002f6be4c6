import Keycloak, { type KeycloakConfig } from 'keycloak-js'

import { getAppConfig } from '@/core/config'
import { isWeb } from '@/core/platform'
import { withTimeout } from '@/core/timeout'

const INIT_TIMEOUT = 3000
export const TOKEN_RELAY_PATH = '/_auth/token'
export const OIDC_SCOPE = 'openid profile email'

export type Adapter = Keycloak

const usesTokenRelay = (): boolean => isWeb() && getAppConfig().iosSameOriginTokenRelayEnabled

export function realmUrl(): string {
  const { keycloakUrl, keycloakRealm } = getAppConfig()
  return `${keycloakUrl.replace(/\/$/, '')}/realms/${encodeURIComponent(keycloakRealm)}`
}

export const endpointUrl = (name: string): string => `${realmUrl()}/protocol/openid-connect/${name}`

const relayUrl = (): string => new URL(TOKEN_RELAY_PATH, location.origin).href

export function tokenEndpoint(): string {
  return usesTokenRelay() ? relayUrl() : endpointUrl('token')
}

/** With the relay the adapter knows no realm: its sign-in address decides what page opens. */
export function createAdapter(forRegistration = false): Adapter {
  const { keycloakUrl: url, keycloakRealm: realm, keycloakClientId: clientId } = getAppConfig()
  const config: KeycloakConfig = usesTokenRelay()
    ? {
        clientId,
        oidcProvider: {
          issuer: realmUrl(),
          authorization_endpoint: endpointUrl(forRegistration ? 'registrations' : 'auth'),
          token_endpoint: relayUrl(),
          userinfo_endpoint: endpointUrl('userinfo'),
          end_session_endpoint: endpointUrl('logout'),
          check_session_iframe: endpointUrl('login-status-iframe.html'),
        },
      }
    : { url, realm, clientId }
  return new Keycloak(config)
}

/** Takes a sign-in callback out of the address and exchanges its code. */
export async function startAdapter(adapter: Adapter, timeout = INIT_TIMEOUT): Promise<void> {
  const starting = adapter.init({
    checkLoginIframe: false,
    pkceMethod: 'S256',
    responseMode: 'fragment',
    scope: OIDC_SCOPE,
  })
  await withTimeout(starting, timeout, 'Keycloak init timeout')
}

export async function navigateToRegistration(adapter: Adapter, redirectUri: string): Promise<void> {
  if (usesTokenRelay()) await adapter.login({ redirectUri })
  else await adapter.register({ redirectUri })
}

export const needsOwnRegistrationAdapter = usesTokenRelay

export function hasOidcCallbackInUrl(url = location.href): boolean {
  const fragment = new URLSearchParams(new URL(url).hash.slice(1))
  return fragment.has('state') && (fragment.has('code') || fragment.has('error'))
}

/** Any answer will do: it only tells that the server is there. */
export async function probeIdentityServer(url = realmUrl(), timeout = 2500): Promise<boolean> {
  try {
    const signal = AbortSignal.timeout(timeout)
    await fetch(url, { mode: 'no-cors', cache: 'no-store', signal })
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

export function sendAuthPhaseBeacon(phase: AuthPhase): void {
  const query = new URLSearchParams({ auth_phase: phase, t: String(Date.now()) })
  new Image(1, 1).src = `/favicon.svg?${query}`
}
