import { NotSentError } from '../errors'
import { getIdentitySignal, RequestIdentityChangedError } from '../identityChange'
import { getTimeZone } from '../timeZone'
import { sendReported, type Fetch } from './transport'

/** Implemented by the auth store. */
export interface IdentitySource {
  readonly accessToken: string | null
  readonly authMode: 'online' | 'offline'
  readonly authorizationScopeId: string | null
  readonly isAuthorizationScopeVerifiedOnline: boolean
  /** Resolves when the stored session has been read. */
  whenReady: () => Promise<void>
  /** Resolves when the service has confirmed the person as trainer or client, or when that has failed. */
  whenConfirmed: () => Promise<void>
  /** Resolves to false when the session has ended. */
  refreshToken: () => Promise<boolean>
  /** Called when the service refuses a request's authorization scope. */
  handleAuthorizationScopeMismatch: () => void
}

const TOKEN_KEY = 'palvanoBoundToken'

/**
 * Options for a request that must not be repeated after a token refresh: a 401 is returned to the caller.
 * `token` replaces the session's token; an empty one sends none.
 */
export const asPersonOfNow = (token?: string) => ({
  signal: getIdentitySignal(),
  context: { [TOKEN_KEY]: token ?? null },
})

const SCOPE_HEADER = 'X-Palvano-Authorization-Scope'
const SCOPE_CHANGED_HEADER = 'X-Palvano-Authorization-Scope-Changed'

/** These requests confirm the person, so they can't wait for the confirmation. */
const BOOTSTRAP_PATH = /^\/api\/v1(\.0)?\/(auth\/(me|permissions)|trainers\/register-self)$/

function reportsChangedScope(response: Response): boolean {
  if (response.status === 428) return true
  const changed = response.headers.get(SCOPE_CHANGED_HEADER)
  return response.status === 409 && changed?.toLowerCase() === 'true'
}

function address(original: Request, source: IdentitySource, boundToken: unknown): Request {
  const request = original.clone() // a request's body can be read only once, and a second attempt needs it
  const token = typeof boundToken === 'string' ? boundToken : source.accessToken
  const scope = source.isAuthorizationScopeVerifiedOnline ? source.authorizationScopeId : null
  const timeZone = getTimeZone()
  request.headers.set('X-Palvano-Client-Capabilities', 'authorization-scope-v2')
  if (timeZone) request.headers.set('X-Palvano-Time-Zone', timeZone)
  if (!token) return request

  if (!scope && !BOOTSTRAP_PATH.test(new URL(request.url).pathname)) {
    // Offline, the person hasn't changed, and must see that the request has failed.
    if (source.authMode === 'offline') throw new NotSentError()
    throw new RequestIdentityChangedError()
  }
  request.headers.set('Authorization', `Bearer ${token}`)
  if (scope) request.headers.set(SCOPE_HEADER, scope)
  return request
}

/** After a 401, refreshes the token and sends the request once more. */
export async function sendSignedIn(
  original: Request,
  source: IdentitySource,
  { [TOKEN_KEY]: boundToken }: Record<string, unknown>,
  send?: Fetch,
): Promise<Response> {
  async function attempt(): Promise<Response> {
    const response = await sendReported(address(original, source, boundToken), send)
    if (!reportsChangedScope(response)) return response
    original.signal.throwIfAborted()
    source.handleAuthorizationScopeMismatch()
    throw new RequestIdentityChangedError()
  }

  await source.whenReady().catch(() => undefined) // the request itself then fails below
  const isAnonymous = boundToken === '' || BOOTSTRAP_PATH.test(new URL(original.url).pathname)
  if (!isAnonymous) await source.whenConfirmed()
  original.signal.throwIfAborted()
  const response = await attempt()
  const isFinal = response.status !== 401 || boundToken !== undefined
  return isFinal || !(await source.refreshToken()) ? response : attempt()
}
