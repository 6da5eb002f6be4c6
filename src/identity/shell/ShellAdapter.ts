import Keycloak, {
  type KeycloakConfig,
  type KeycloakInitOptions,
  type KeycloakLoginOptions,
} from 'keycloak-js'

import { reportOperationalEvent } from '@/core/operationalEvents'
import { isIOS } from '@/core/platform'
import { settings } from '@/core/settings'

import { endpointUrl, OIDC_SCOPE, PATIENCE } from '../identityServer'
import { getTokenPairOwner } from '../jwt'
import { installTokens } from '../session/tokens'
import type { WebTokens } from '../webTokenStorage'
import { openAuthSession, openInBrowser, type SignInPlugins } from './signInWindow'

const REDIRECT_URI = `${settings.urlScheme}://callback`

const toBase64Url = (bytes: Uint8Array): string =>
  btoa(String.fromCharCode(...bytes))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replaceAll('=', '')

const drawText = (length: number): string =>
  toBase64Url(crypto.getRandomValues(new Uint8Array(length)))

async function digest(text: string): Promise<string> {
  const bytes = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text))
  return toBase64Url(new Uint8Array(bytes))
}

const send = (url: string, clientId: string, fields: Record<string, string>): Promise<Response> =>
  fetch(url, {
    method: 'POST',
    body: new URLSearchParams({ client_id: clientId, ...fields }),
    signal: AbortSignal.timeout(PATIENCE),
  })

/** The code in the address that leads back, when the address answers this very question. */
function readCode(callbackUrl: string, state: string): string {
  const query = new URL(callbackUrl).searchParams
  if (query.get('state') !== state) throw new Error('state mismatch — possible CSRF')
  const error = query.get('error')
  if (error) throw new Error(`OAuth error: ${error} — ${query.get('error_description') ?? ''}`)
  const code = query.get('code')
  if (!code) throw new Error('callback missing authorization code')
  return code
}

async function exchangeCode(code: string, verifier: string, clientId: string): Promise<WebTokens> {
  const response = await send(endpointUrl('token'), clientId, {
    grant_type: 'authorization_code',
    code,
    redirect_uri: REDIRECT_URI,
    code_verifier: verifier,
  })
  if (!response.ok) throw new Error(`token exchange failed: HTTP ${response.status}`)
  const answer = (await response.json()) as Record<string, unknown>
  const { access_token: token, refresh_token: refreshToken, id_token: idToken } = answer
  if (typeof token !== 'string') throw new Error('access_token missing in token response')
  if (typeof refreshToken !== 'string') throw new Error('token exchange missing refresh_token')
  const tokens = { token, refreshToken, ...(typeof idToken === 'string' && { idToken }) }
  if (!getTokenPairOwner(tokens)) throw new Error('token exchange names no single person')
  return tokens
}

/** Tells operations how signing in goes on an iPhone, where nothing else does. */
async function report<Result>(signIn: () => Promise<Result>): Promise<Result> {
  const startedAt = performance.now()
  const tell = (step: 'started' | 'succeeded' | 'failed', code?: string): void =>
    reportOperationalEvent({
      eventType: `auth_session_${step}`,
      code,
      reason: 'none',
      trigger: 'explicit_login',
      result: step,
      durationMs: Math.round(performance.now() - startedAt),
    })
  tell('started')
  try {
    const result = await signIn()
    tell('succeeded')
    return result
  } catch (error) {
    tell('failed', readErrorCode(error) ?? 'FAILED')
    throw error
  }
}

const ERROR_CODES = [
  'CANCELLED',
  'IN_PROGRESS',
  'INVALID_CALLBACK',
  'PRESENTATION_FAILED',
  'TIMEOUT',
] as const

const readErrorCode = (error: unknown) =>
  ERROR_CODES.find((code) => error instanceof Error && 'code' in error && error.code === code)

/** Signs in and out beside the page, where a browser would leave it. */
export function createShellAdapter(plugins: SignInPlugins): typeof Keycloak {
  return class ShellAdapter extends Keycloak {
    readonly #isForRegistration: boolean

    constructor(config: KeycloakConfig | string) {
      super(config)
      const provider = typeof config === 'object' && 'oidcProvider' in config && config.oidcProvider
      this.#isForRegistration =
        typeof provider === 'object' &&
        provider.authorization_endpoint === endpointUrl('registrations')
    }

    /** A shell has no frame in which the identity server could be asked without a word. */
    override async init(options: KeycloakInitOptions = {}): Promise<boolean> {
      return options.onLoad ? false : super.init(options)
    }

    /** Whoever changes their mind is not signed in, and nothing has failed. */
    override async login(options: KeycloakLoginOptions = {}): Promise<void> {
      const signIn = (): Promise<WebTokens> => this.#signIn(options)
      try {
        const tokens = await (isIOS() ? report(signIn) : signIn())
        installTokens(this, tokens, Date.now())
      } catch (error) {
        if (readErrorCode(error) !== 'CANCELLED') throw error
      }
    }

    async #signIn({ prompt, loginHint }: KeycloakLoginOptions): Promise<WebTokens> {
      const clientId = this.clientId ?? ''
      const verifier = drawText(48)
      const state = drawText(24)
      const codeChallenge = await digest(verifier)
      const promptLogin = prompt === 'login'
      const query = new URLSearchParams({
        client_id: clientId,
        redirect_uri: REDIRECT_URI,
        response_type: 'code',
        scope: `${OIDC_SCOPE} offline_access`,
        state,
        code_challenge: codeChallenge,
        code_challenge_method: 'S256',
        ...(promptLogin && { prompt }),
        ...(loginHint && { login_hint: loginHint }),
      })
      const callbackUrl = isIOS()
        ? await openAuthSession(
            {
              flow: this.#isForRegistration ? 'register' : 'login',
              state,
              codeChallenge,
              uiLocale: 'ru',
              ...(promptLogin && { promptLogin }),
            },
            plugins,
          )
        : await openInBrowser(
            `${endpointUrl(this.#isForRegistration ? 'registrations' : 'auth')}?${query}`,
            plugins,
          )
      return exchangeCode(readCode(callbackUrl, state), verifier, clientId)
    }

    override async logout(): Promise<void> {
      const { clientId = '', refreshToken } = this
      if (!refreshToken) return
      // The phone has forgotten the person already, whatever the server makes of it.
      await send(endpointUrl('logout'), clientId, { refresh_token: refreshToken }).catch(
        () => undefined,
      )
    }
  }
}
