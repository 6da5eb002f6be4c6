import ky, {
  isNetworkError,
  TimeoutError,
  type KyInstance,
  type Options,
  type ResponsePromise,
} from 'ky'

import { getAppConfig, type AppConfig } from '../config'
import { doubtServer } from '../connectivity'
import { getIdentitySignal } from '../identityChange'
import type { SafePath } from '../path'
import { sendSignedIn, type IdentitySource } from './signedInRequest'
import { endWith, sendReported, type Fetch } from './transport'

const CALL_BUDGET = 10_000
/** Until the service has said who sends them, requests wait for two other answers first. */
const UNCONFIRMED_BUDGET = 3 * CALL_BUDGET
const SUBMIT_BUDGET = 30_000
const UPLOAD_BUDGET = 120_000

type Send = <Text extends string>(path: SafePath<Text>, options?: Options) => ResponsePromise

/** Takes no path into which ids were written by hand. */
export interface ApiClient extends Record<'get' | 'post' | 'put' | 'patch' | 'delete', Send> {
  extend: (options: Options) => ApiClient
}

/** Callers tell failures apart by the platform's own errors. */
function explainFailure({ error }: { error: Error }): Error {
  if (error instanceof TimeoutError) doubtServer()
  return isNetworkError(error) && error.cause instanceof Error ? error.cause : error
}

interface ClientOptions {
  prefix?: string
  /** For all attempts of a call, and for all that they wait for. */
  budget?: number
  retryMethods?: string[]
  /** Begins a call, and gives what sends each of its attempts. */
  begin: (options: Options) => Fetch
}

/** Within the one deadline of a call a second try helps at once or not at all. */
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

/** Every call belongs to the person of the moment in which it was made, and ends with them. */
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
      if (!getAuth().isAuthorizationScopeVerifiedOnline) options.totalTimeout = UNCONFIRMED_BUDGET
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

/** The version-2 interface lies beside the first one. */
export function versionTwoBase(apiUrl: string): string {
  return apiUrl.replace(/\/v1(\.0)?\/?$/, '/v2.0')
}

/** Built on first use, when the configuration is there, and again for another one. */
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
