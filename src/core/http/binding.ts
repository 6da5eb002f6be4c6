/*
 * Ties a request to the session under which it began. A binding is either captured from the
 * current session or built for a given owner, travels inside the request's context under one key,
 * and is later compared with a new capture from the session. Any difference in identity, scope or
 * owner key ends the request with `RequestIdentityChangedError`.
 */
import { RequestIdentityChangedError } from '../identityChange'

/** What the clients need of the signed-in session; the auth store provides it. */
export interface IdentitySource {
  readonly user: { readonly identityId: string } | null
  readonly authorizationScopeId: string | null
  readonly requestOwnerKey: string
  readonly isInitialized: boolean
  readonly isSessionExpired: boolean
  readonly accessToken: string | null
  readonly authMode: 'online' | 'offline'
  readonly isAuthorizationScopeVerifiedOnline: boolean
  whenReady: () => Promise<void>
  refreshToken: () => Promise<boolean>
  handleSessionExpired: () => void
  handleAuthorizationScopeMismatch: (requestOwnerKey: string) => Promise<boolean>
}

/** The session that a request belongs to; a request whose session moved on is dropped. */
export interface RequestBinding {
  originIdentityId: string | null
  originAuthorizationScopeId: string | null
  originRequestOwnerKey: string | null
  /** Sent in place of the session's token; an empty text sends none. */
  boundAccessToken?: string
  /**
   * True for work bound by `createBoundRequestContext`, false for a binding captured from the
   * session.
   */
  suppressAuthRefresh: boolean
}

export type RequestContext = Record<string, unknown>

const BINDING_KEY = 'palvanoAuthRequest'

const isTextOrNull = (value: unknown): boolean => value === null || typeof value === 'string'

/**
 * The origin fields must be present, as null or text: an absent one is undefined and fails the
 * check. Only the token may be left out.
 */
function isRequestBinding(value: unknown): value is RequestBinding {
  if (typeof value !== 'object' || value === null) return false
  const binding: Partial<Record<keyof RequestBinding, unknown>> = value
  return (
    isTextOrNull(binding.originIdentityId) &&
    isTextOrNull(binding.originAuthorizationScopeId) &&
    isTextOrNull(binding.originRequestOwnerKey) &&
    (binding.boundAccessToken === undefined || typeof binding.boundAccessToken === 'string') &&
    typeof binding.suppressAuthRefresh === 'boolean'
  )
}

/**
 * Gives null both when the context has no binding and when the value there has another shape.
 */
export function readRequestBinding(context: RequestContext): RequestBinding | null {
  const value = context[BINDING_KEY]
  return isRequestBinding(value) ? value : null
}

/**
 * Changes the given context in place and replaces a binding that it already has.
 */
export function setRequestBinding(context: RequestContext, binding: RequestBinding): void {
  context[BINDING_KEY] = binding
}

/** For work that is sent strictly as its owner, or not at all. */
export function createBoundRequestContext(
  identityId: string | null,
  authorizationScopeId: string | null,
  requestOwnerKey: string | null,
  accessToken?: string,
): RequestContext {
  const context: RequestContext = {}
  // The token is compared with undefined because an empty text has a meaning of its own; a check
  // for truthiness would drop it, and the session's token would be used.
  setRequestBinding(context, {
    originIdentityId: identityId,
    originAuthorizationScopeId: authorizationScopeId,
    originRequestOwnerKey: requestOwnerKey,
    ...(accessToken !== undefined && { boundAccessToken: accessToken }),
    suppressAuthRefresh: true,
  })
  return context
}

export function captureBinding(source: IdentitySource): RequestBinding {
  return {
    originIdentityId: source.user?.identityId ?? null,
    originAuthorizationScopeId: source.authorizationScopeId,
    originRequestOwnerKey: source.requestOwnerKey,
    suppressAuthRefresh: false,
  }
}

/**
 * Tokens aren't compared, so a refreshed token keeps the binding valid. Null equals null: a
 * request begun while signed out passes until someone signs in.
 */
export function assertRequestBinding(source: IdentitySource, binding: RequestBinding): void {
  const now = captureBinding(source)
  const isSame =
    now.originIdentityId === binding.originIdentityId &&
    now.originAuthorizationScopeId === binding.originAuthorizationScopeId &&
    now.originRequestOwnerKey === binding.originRequestOwnerKey
  if (!isSame) throw new RequestIdentityChangedError()
}
