import { getIdentitySignal, RequestIdentityChangedError } from '../identityChange'
import { getTimeZone } from '../timeZone'
import { sendReported, type Fetch } from './transport'

/** What the clients need of the signed-in session; the auth store provides it. */
export interface IdentitySource {
  readonly accessToken: string | null
  readonly authMode: 'online' | 'offline'
  readonly authorizationScopeId: string | null
  readonly isAuthorizationScopeVerifiedOnline: boolean
  /** Resolves once it is known who is signed in. */
  whenReady: () => Promise<void>
  /** Resolves once the server has said who that is in the business, or is not going to. */
  whenConfirmed: () => Promise<void>
  /** Tells whether the session goes on. */
  refreshToken: () => Promise<boolean>
  /** The server no longer accepts the scope that a request was sent with. */
  handleAuthorizationScopeMismatch: () => void
}

const TOKEN_KEY = 'palvanoBoundToken'

/**
 * For work that is sent strictly as the person of now, or not at all. A 401 is its answer: it refreshes
 * nothing. The given token is sent in place of the session's; an empty one sends none.
 */
export const asPersonOfNow = (token?: string) => ({
  signal: getIdentitySignal(),
  context: { [TOKEN_KEY]: token ?? null },
})

const SCOPE_HEADER = 'X-Palvano-Authorization-Scope'
const SCOPE_CHANGED_HEADER = 'X-Palvano-Authorization-Scope-Changed'

/** These find out who the person is, so they are sent before that is confirmed. */
const BOOTSTRAP_PATH = /^\/api\/v1(\.0)?\/(auth\/(me|permissions)|trainers\/register-self)$/

function reportsChangedScope(response: Response): boolean {
  if (response.status === 428) return true
  const changed = response.headers.get(SCOPE_CHANGED_HEADER)
  return response.status === 409 && changed?.toLowerCase() === 'true'
}

function address(original: Request, source: IdentitySource, boundToken: unknown): Request {
  const request = original.clone() // the original stays usable for another try
  const token = typeof boundToken === 'string' ? boundToken : source.accessToken
  const scope = source.isAuthorizationScopeVerifiedOnline ? source.authorizationScopeId : null
  const timeZone = getTimeZone()
  request.headers.set('X-Palvano-Client-Capabilities', 'authorization-scope-v2')
  if (timeZone) request.headers.set('X-Palvano-Time-Zone', timeZone)
  if (!token) return request

  if (!scope && !BOOTSTRAP_PATH.test(new URL(request.url).pathname)) {
    // Nobody else has signed in: people must learn that what they did was not sent.
    if (source.authMode === 'offline') throw new TypeError('Failed to fetch')
    throw new RequestIdentityChangedError()
  }
  request.headers.set('Authorization', `Bearer ${token}`)
  if (scope) request.headers.set(SCOPE_HEADER, scope)
  return request
}

/** Sends a request as the signed-in person, once more after a refresh when their token is refused. */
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

  await source.whenReady().catch(() => undefined) // the request itself tells what is wrong
  const isAnonymous = boundToken === '' || BOOTSTRAP_PATH.test(new URL(original.url).pathname)
  if (!isAnonymous) await source.whenConfirmed()
  original.signal.throwIfAborted()
  const response = await attempt()
  const isFinal = response.status !== 401 || boundToken !== undefined
  return isFinal || !(await source.refreshToken()) ? response : attempt()
}
