import { RequestIdentityChangedError } from '../identityChange'
import { getTimeZone } from '../timeZone'
import {
  assertRequestBinding,
  captureBinding,
  readRequestBinding,
  type IdentitySource,
  type RequestBinding,
  type RequestContext,
} from './binding'
import { fenceResponse, fetchWithin, waitWithin, type Fetch } from './transport'

/** The server reported another authorization scope and the session accepted it. */
export const AUTHORIZATION_SCOPE_RECONCILE_EVENT = 'palvano:authorization-scope-reconcile'

const SCOPE_HEADER = 'X-Palvano-Authorization-Scope'
const SCOPE_CHANGED_HEADER = 'X-Palvano-Authorization-Scope-Changed'

/** These find out who the person is, so they are sent before that is verified. */
const BOOTSTRAP_PATH = /^\/api\/v1(\.0)?\/(auth\/(me|permissions)|trainers\/register-self)$/

function reportsChangedScope(response: Response): boolean {
  if (response.status === 428) return true
  const changed = response.headers.get(SCOPE_CHANGED_HEADER)
  return response.status === 409 && changed?.toLowerCase() === 'true'
}

/** One call to the API with all its attempts: they share its deadline and its binding. */
export class SignedInCall {
  readonly #captured: RequestBinding | null
  #binding: RequestBinding | null

  constructor(
    private readonly source: IdentitySource,
    private readonly send: Fetch,
    private readonly deadlineAt: number,
    context: RequestContext,
  ) {
    this.#binding = readRequestBinding(context)
    this.#captured = this.#binding ?? (source.isInitialized ? captureBinding(source) : null)
  }

  /** Ends the call when the session it was started in has moved on. */
  assertOwner(): void {
    const binding = this.#binding ?? this.#captured
    if (binding) assertRequestBinding(this.source, binding)
  }

  async attempt(request: Request): Promise<Response> {
    const binding = await this.#bind(request)
    const prepared = this.#prepare(request, binding)
    const response = await this.#receive(await this.#fetch(prepared))
    if (response.status !== 401 || !this.#mayRefresh(binding)) return response

    const refreshed = await waitWithin(this.deadlineAt, request, this.source.refreshToken())
    this.assertOwner()
    if (!refreshed) {
      this.source.handleSessionExpired()
      return response
    }
    const replay = prepared.clone()
    this.#authorize(replay, this.source.accessToken)
    return this.#receive(await this.#fetch(replay))
  }

  async #bind(request: Request): Promise<RequestBinding> {
    if (!this.#binding) {
      try {
        await waitWithin(this.deadlineAt, request, this.source.whenReady())
      } catch {
        // The request itself tells what is wrong: a passed deadline, or a server that is away.
      }
      this.#binding = this.#captured ?? captureBinding(this.source)
    }
    assertRequestBinding(this.source, this.#binding)
    return this.#binding
  }

  #prepare(original: Request, binding: RequestBinding): Request {
    const { source } = this
    const request = original.clone()
    const token = binding.boundAccessToken ?? source.accessToken
    const isVerified = source.authMode === 'online' && source.isAuthorizationScopeVerifiedOnline
    const scope = isVerified ? binding.originAuthorizationScopeId : null
    const isAuthenticated = Boolean(token && source.user)

    if (isAuthenticated && !scope && !BOOTSTRAP_PATH.test(new URL(request.url).pathname)) {
      // Nobody else has signed in: people must learn that what they did was not sent.
      if (source.authMode === 'offline') throw new TypeError('Failed to fetch')
      throw new RequestIdentityChangedError()
    }
    const timeZone = getTimeZone()
    request.headers.set('X-Palvano-Client-Capabilities', 'authorization-scope-v2')
    if (timeZone) request.headers.set('X-Palvano-Time-Zone', timeZone)
    this.#authorize(request, token)
    if (isAuthenticated && scope) request.headers.set(SCOPE_HEADER, scope)
    else request.headers.delete(SCOPE_HEADER)
    return request
  }

  #authorize(request: Request, token: string | null): void {
    if (token) request.headers.set('Authorization', `Bearer ${token}`)
    else request.headers.delete('Authorization')
  }

  /** The request stays usable for a replay: only a copy is sent. */
  #fetch(request: Request): Promise<Response> {
    return fetchWithin(this.deadlineAt, request.clone(), this.send)
  }

  async #receive(response: Response): Promise<Response> {
    this.assertOwner()
    if (reportsChangedScope(response)) await this.#reconcileAuthorizationScopeChange()
    return fenceResponse(response, () => this.assertOwner())
  }

  async #reconcileAuthorizationScopeChange(): Promise<never> {
    const ownerKey = this.#binding?.originRequestOwnerKey
    if (ownerKey && (await this.source.handleAuthorizationScopeMismatch(ownerKey))) {
      window.dispatchEvent(new Event(AUTHORIZATION_SCOPE_RECONCILE_EVENT))
    }
    throw new RequestIdentityChangedError()
  }

  #mayRefresh(binding: RequestBinding): boolean {
    const { isInitialized, isSessionExpired, authMode } = this.source
    return (
      !binding.suppressAuthRefresh && isInitialized && !isSessionExpired && authMode !== 'offline'
    )
  }
}
