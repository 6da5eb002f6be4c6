/*
 * Runs the OAuth authorization code flow with PKCE in a window beside the page. `signIn` draws the
 * secrets, opens the window, checks the returned address and exchanges its code for tokens;
 * nothing is kept between two calls. `authenticateNative` wraps this, adds event reports on iOS
 * and turns the window's error codes into results for the caller. `logoutNative` is independent of
 * that path and only posts the refresh token.
 */
import { getAppConfig } from '@/core/config'
import { ExplainedError } from '@/core/errors'
import { reportOperationalEvent } from '@/core/operationalEvents'
import { isIOS } from '@/core/platform'
import { settings } from '@/core/settings'

import { endpointUrl, OIDC_SCOPE, PATIENCE } from '../identityServer'
import { getTokenPairOwner } from '../jwt'
import type { WebTokens } from '../webTokenStorage'
import { openAuthSession, openInBrowser, type SignInPlugins } from './signInWindow'

/**
 * The code exchange has to repeat the address that the sign-in page was given, so both take it
 * from here.
 */
const REDIRECT_URI = `${settings.urlScheme}://callback`

const toBase64Url = (bytes: Uint8Array): string =>
  btoa(String.fromCharCode(...bytes))
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replaceAll('=', '')

/**
 * `length` counts random bytes, not characters: three bytes become four characters, so 24 bytes
 * give 32.
 */
const drawText = (length: number): string =>
  toBase64Url(crypto.getRandomValues(new Uint8Array(length)))

/**
 * A SHA-256 hash has 32 bytes, which gives 43 characters once the padding is removed.
 */
async function digest(text: string): Promise<string> {
  const bytes = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text))
  return toBase64Url(new Uint8Array(bytes))
}

/**
 * Rejects when the network fails or `PATIENCE` runs out, but resolves for an HTTP error, so
 * callers that care must check `ok`.
 */
const send = (endpoint: string, fields: Record<string, string>): Promise<Response> =>
  fetch(endpointUrl(endpoint), {
    method: 'POST',
    body: new URLSearchParams({ client_id: getAppConfig().keycloakClientId, ...fields }),
    signal: AbortSignal.timeout(PATIENCE),
  })

/** Throws unless the address belongs to the sign-in with this `state`. */
function readCode(callbackUrl: string, state: string): string {
  const query = new URL(callbackUrl).searchParams
  // This comes first, so that neither an error nor a code from a foreign answer is used.
  if (query.get('state') !== state) throw new Error('state mismatch — possible CSRF')
  const error = query.get('error')
  if (error) throw new Error(`OAuth error: ${error} — ${query.get('error_description') ?? ''}`)
  const code = query.get('code')
  if (!code) throw new Error('callback missing authorization code')
  return code
}

async function exchangeCode(code: string, verifier: string): Promise<WebTokens> {
  const response = await send('token', {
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
  // Spreading `false` adds nothing, so `idToken` is absent rather than undefined when the server
  // sent none.
  const tokens = { token, refreshToken, ...(typeof idToken === 'string' && { idToken }) }
  if (!getTokenPairOwner(tokens)) throw new Error('token exchange identity mismatch')
  return tokens
}

interface SignInWishes {
  /** Opens the registration page instead of the sign-in page. */
  register: boolean
  /** Asks for the password even if the identity server has a session. */
  promptLogin: boolean
  loginHint?: string
}

async function signIn(
  { register, promptLogin, loginHint }: SignInWishes,
  plugins: SignInPlugins,
): Promise<WebTokens> {
  // The verifier stays in this call until the exchange; the window only gets its hash. A code that
  // was intercepted on the way back is therefore useless without it.
  const verifier = drawText(48)
  const state = drawText(24)
  const codeChallenge = await digest(verifier)
  const open = (): Promise<string> => {
    // On iOS the plugin gets the parts of the request; elsewhere the full address is built here.
    if (isIOS()) {
      const flow = register ? 'register' : 'login'
      const prompt = promptLogin && { promptLogin }
      return openAuthSession({ flow, state, codeChallenge, uiLocale: 'ru', ...prompt }, plugins)
    }
    const query = new URLSearchParams({
      client_id: getAppConfig().keycloakClientId,
      redirect_uri: REDIRECT_URI,
      response_type: 'code',
      scope: `${OIDC_SCOPE} offline_access`,
      state,
      code_challenge: codeChallenge,
      code_challenge_method: 'S256',
      ...(promptLogin && { prompt: 'login' }),
      ...(loginHint && { login_hint: loginHint }),
    })
    return openInBrowser(`${endpointUrl(register ? 'registrations' : 'auth')}?${query}`, plugins)
  }
  // `readCode` throws before `exchangeCode` runs, so a code with the wrong `state` is never sent
  // to the token endpoint.
  return exchangeCode(readCode(await open(), state), verifier)
}

const ERROR_CODES = [
  'CANCELLED',
  'IN_PROGRESS',
  'INVALID_CALLBACK',
  'PRESENTATION_FAILED',
  'TIMEOUT',
] as const

/**
 * Undefined for errors without a listed code, such as a state mismatch or a failed exchange.
 */
const readErrorCode = (error: unknown) =>
  ERROR_CODES.find((code) => error instanceof Error && 'code' in error && error.code === code)

/** Reports how sign-ins in the iPhone's own window end, since the page can't see into it. */
async function report<Result>(work: () => Promise<Result>): Promise<Result> {
  const startedAt = performance.now()
  const tell = (result: 'started' | 'succeeded' | 'failed', code?: string): void =>
    reportOperationalEvent({
      eventType: `auth_session_${result}`,
      code,
      reason: 'none',
      trigger: 'explicit_login',
      result,
      durationMs: Math.round(performance.now() - startedAt),
    })
  tell('started')
  try {
    const result = await work()
    tell('succeeded')
    return result
  } catch (error) {
    // A closed window is also reported as failed, with the code `CANCELLED`, although
    // `authenticateNative` then returns null. Unlisted errors are reported as `FAILED`, without
    // their message.
    tell('failed', readErrorCode(error) ?? 'FAILED')
    throw error
  }
}

/** Signs in through a separate window. Null when the person closed it, which is no failure. */
export async function authenticateNative(
  wishes: SignInWishes,
  plugins: SignInPlugins,
): Promise<WebTokens | null> {
  const work = (): Promise<WebTokens> => signIn(wishes, plugins)
  try {
    // Without `await`, a rejection would leave this function past the `catch` below.
    return await (isIOS() ? report(work) : work())
  } catch (error) {
    const code = readErrorCode(error)
    if (code === 'CANCELLED') return null
    // Only a timeout gets a text for the person; other errors reach the caller unchanged.
    if (code !== 'TIMEOUT') throw error
    throw new ExplainedError('Время ожидания входа истекло', { cause: error })
  }
}

/** Failures are ignored: the tokens are removed from the phone already. */
export async function logoutNative(refreshToken: string): Promise<void> {
  // The `catch` covers a failed or timed-out request; an HTTP error resolves anyway and isn't
  // looked at.
  await send('logout', { refresh_token: refreshToken }).catch(() => undefined)
}
