import ky, {
  HTTPError,
  isNetworkError,
  TimeoutError,
  type KyInstance,
  type Options,
  type ResponsePromise,
} from 'ky'

import { getAppConfig, type AppConfig } from '../config'
import { doubtServer } from '../connectivity'
import { getIdentitySignal } from '../identityChange'
import { parseRecord } from '../isRecord'
import type { SafePath } from '../path'
import { sendSignedIn, type IdentitySource } from './signedInRequest'
import { endWith, sendReported, type Fetch } from './transport'

const CALL_BUDGET = 10_000
/** Until the service has confirmed who is signed in, each request first waits for two others. */
const UNCONFIRMED_BUDGET = 3 * CALL_BUDGET
const SUBMIT_BUDGET = 30_000
const UPLOAD_BUDGET = 120_000

type Send = <Text extends string>(path: SafePath<Text>, options?: Options) => ResponsePromise

/** Accepts literal paths and those built by `pathTo`, which encodes ids. */
export interface ApiClient extends Record<'get' | 'post' | 'put' | 'patch' | 'delete', Send> {
  extend: (options: Options) => ApiClient
}

/**
 * Unwraps the library's network errors: callers check for the browser's `TypeError`. The library reads
 * problems only if they are declared as JSON, which proxies change.
 */
function explainFailure({ error }: { error: Error }): Error {
  if (error instanceof TimeoutError) doubtServer()
  if (error instanceof HTTPError && typeof error.data === 'string') {
    error.data = parseRecord(error.data) ?? error.data
  }
  return isNetworkError(error) && error.cause instanceof Error ? error.cause : error
}

interface ClientOptions {
  prefix?: string
  /** Milliseconds for a call with all its attempts and waits. */
  budget?: number
  retryMethods?: string[]
  /** Called once for each call. Returns the function that sends each attempt. */
  begin: (options: Options) => Fetch
}

/** All attempts share one deadline, so there is a single retry without a delay. */
function createClient({
  prefix = getAppConfig().apiUrl,
  budget = CALL_BUDGET,
  retryMethods = ['get', 'head', 'options'],
  begin,
}: ClientOptions): KyInstance {
  return ky.create({
    prefix,
    timeout: false,
    totalTimeout: budget,
    retry: {
      limit: retryMethods.length > 0 ? 1 : 0,
      methods: retryMethods,
      statusCodes: [502, 503, 504],
      afterStatusCodes: [],
      delay: () => 0,
    },
    hooks: {
      init: [
        (options) => {
          const send = begin(options)
          options.fetch = (input) => {
            const request = new Request(input)
            return endWith(request.signal, send(request))
          }
        },
      ],
      beforeError: [explainFailure],
    },
  })
}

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

/** A call is aborted when the person who made it signs out. */
export function createApiClient({
  getAuth = currentIdentitySource,
  fetch,
  prefixUrl: prefix,
}: ApiClientOptions = {}): ApiClient {
  return createClient({
    prefix,
    begin(options) {
      const { signal, context = {} } = options
      const identity = getIdentitySignal()
      options.signal = signal ? AbortSignal.any([signal, identity]) : identity
      if (!getAuth().isAuthorizationScopeVerifiedOnline) {
        options.totalTimeout = Math.max(Number(options.totalTimeout), UNCONFIRMED_BUDGET)
      }
      return (request) => sendSignedIn(request, getAuth(), context, fetch)
    },
  })
}

interface PublicClientOptions {
  totalBudgetMs?: number
  fetch?: Fetch
  prefixUrl?: string
  retryMethods?: string[]
}

export function createPublicApiClient({
  totalBudgetMs: budget,
  fetch,
  prefixUrl: prefix,
  retryMethods,
}: PublicClientOptions = {}): ApiClient {
  return createClient({
    prefix,
    budget,
    retryMethods,
    begin: () => (request) => sendReported(request, fetch),
  })
}

export function createUploadPostClient(
  options: Omit<PublicClientOptions, 'retryMethods'> = {},
): Pick<ApiClient, 'post'> {
  return createPublicApiClient({ totalBudgetMs: UPLOAD_BUDGET, ...options, retryMethods: [] })
}

/** The address of version 2 of the API, beside that of version 1. */
export function versionTwoBase(apiUrl: string): string {
  return apiUrl.replace(/\/v1(\.0)?\/?$/, '/v2.0')
}

/**
 * Creates the client on first use, when the configuration is loaded, and again after the configuration has
 * changed.
 */
function once<T>(build: () => T): () => T {
  let built: { config: AppConfig; client: T } | undefined
  return () => {
    const config = getAppConfig()
    if (built?.config !== config) built = { config, client: build() }
    return built.client
  }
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
