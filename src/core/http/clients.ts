import ky, { isNetworkError, type KyInstance, type Options } from 'ky'

import { getAppConfig } from '../config'
import type { IdentitySource } from './binding'
import { SignedInCall } from './signedInRequest'
import { fetchWithin, type Fetch } from './transport'

const CALL_BUDGET = 10_000
const SUBMIT_BUDGET = 30_000
const UPLOAD_BUDGET = 120_000

export type ApiClient = Pick<KyInstance, 'get' | 'post' | 'put' | 'patch' | 'delete' | 'extend'>

const platformFetch: Fetch = (request) => fetch(request)

/** Within the one deadline of a call a second try helps at once or not at all. */
function createClient(prefix: string, methods: string[], hooks: Options['hooks']): KyInstance {
  return ky.create({
    prefix,
    timeout: false,
    retry: {
      limit: methods.length > 0 ? 1 : 0,
      methods,
      statusCodes: [502, 503, 504],
      afterStatusCodes: [],
      delay: () => 0,
    },
    hooks,
  })
}

/** Callers tell failures apart by the platform's own errors. */
const unwrapNetworkError = (error: Error): Error =>
  isNetworkError(error) && error.cause instanceof Error ? error.cause : error

let signedInSource: (() => IdentitySource) | null = null

export function setIdentitySource(getSource: () => IdentitySource): void {
  signedInSource = getSource
}

function currentIdentitySource(): IdentitySource {
  if (!signedInSource) throw new Error('No identity source is set')
  return signedInSource()
}

interface ApiClientOptions {
  getAuth?: () => IdentitySource
  fetch?: Fetch
  prefixUrl?: string
}

export function createApiClient({
  getAuth = currentIdentitySource,
  fetch: send = platformFetch,
  prefixUrl = getAppConfig().apiUrl,
}: ApiClientOptions = {}): ApiClient {
  const calls = new WeakMap<object, SignedInCall>()
  return createClient(prefixUrl, ['get', 'head', 'options', 'trace'], {
    init: [
      (options) => {
        const context = options.context ?? {}
        const call = new SignedInCall(getAuth(), send, Date.now() + CALL_BUDGET, context)
        options.context = context
        options.fetch = (request) => call.attempt(request as Request)
        calls.set(context, call)
      },
    ],
    beforeError: [
      ({ error, options }) => {
        calls.get(options.context)?.assertOwner()
        return unwrapNetworkError(error)
      },
    ],
  })
}

interface PublicClientOptions {
  totalBudgetMs?: number
  fetch?: Fetch
  prefixUrl?: string
  retryMethods?: string[]
}

export function createPublicApiClient({
  totalBudgetMs = CALL_BUDGET,
  fetch: send = platformFetch,
  prefixUrl = getAppConfig().apiUrl,
  retryMethods = ['get', 'head', 'options'],
}: PublicClientOptions = {}): ApiClient {
  return createClient(prefixUrl, retryMethods, {
    init: [
      (options) => {
        const deadlineAt = Date.now() + totalBudgetMs
        options.fetch = (request) => fetchWithin(deadlineAt, request as Request, send)
      },
    ],
    beforeError: [({ error }) => unwrapNetworkError(error)],
  })
}

export function createUploadPostClient(
  options: Omit<PublicClientOptions, 'retryMethods'> = {},
): Pick<ApiClient, 'post'> {
  return createPublicApiClient({ totalBudgetMs: UPLOAD_BUDGET, ...options, retryMethods: [] })
}

/** The version-2 interface lies beside the first one. */
export function versionTwoBase(apiUrl: string): string {
  return apiUrl.replace(/\/v1(\.0)?\/?$/, '/v2.0')
}

/** Built on first use, when the configuration is there, and kept for the life of the page. */
function once<T>(build: () => T): () => T {
  let built: T | undefined
  return () => (built ??= build())
}

function lazily(build: () => ApiClient): ApiClient {
  const client = once(build)
  return {
    get: (...call) => client().get(...call),
    post: (...call) => client().post(...call),
    put: (...call) => client().put(...call),
    patch: (...call) => client().patch(...call),
    delete: (...call) => client().delete(...call),
    extend: (options) => client().extend(options),
  }
}

export const apiClient = lazily(() => createApiClient())
export const apiV2Client = lazily(() =>
  createApiClient({ prefixUrl: versionTwoBase(getAppConfig().apiUrl) }),
)
export const getPublicApiClient = once(() => createPublicApiClient())
export const getPublicSubmitApiClient = once(() =>
  createPublicApiClient({ totalBudgetMs: SUBMIT_BUDGET }),
)
export const getPublicUploadClient = once(() => createUploadPostClient())
