/*
 * Drives the HTTP clients and readers through a fake fetch and a fake session, without a network.
 * A test queues its answers, makes calls, and then inspects the recorded requests, the error or
 * the connectivity state. Session, queue and record are rebuilt before each test, while
 * connectivity outlives a test and is therefore reset afterwards. Tests of deadlines fake the
 * clock and start their expectation before moving it.
 */
import { HTTPError } from 'ky'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'

import { isConnectivityImpaired, markServerHealthy, useConnectivity } from '../connectivity'
import { ApiError, getErrorMessage } from '../errors'
import { endIdentity, RequestIdentityChangedError } from '../identityChange'
import {
  createApiClient,
  createPublicApiClient,
  createUploadPostClient,
  versionTwoBase,
  type ApiClient,
} from './clients'
import { readJson, readJsonOrNull, readList } from './readers'
import { asPersonOfNow, type IdentitySource } from './signedInRequest'

type Answer = (request: Request) => Response | Promise<Response>

let session: IdentitySource & { accessToken: string | null }
let sent: Request[]
let answers: Answer[]
let client: ApiClient

const send = async (request: Request): Promise<Response> => {
  sent.push(request)
  // The last answer stays in the queue and serves later requests too: with [503, 200], the first
  // request gets 503, the second and third get 200. An empty queue gives a plain success.
  const answer = answers.length > 1 ? answers.shift() : answers[0]
  return answer ? answer(request) : Response.json({ ok: true })
}

/**
 * Builds a new response for each request, because a body can be read only once. The same `detail`
 * is sent with success codes too.
 */
const status =
  (code: number, headers?: HeadersInit): Answer =>
  () =>
    Response.json({ detail: 'Нет' }, { status: code, headers })

/**
 * The same error type and text that `getErrorMessage` recognises as a missing connection.
 */
const noNetwork: Answer = () => Promise.reject(new TypeError('Failed to fetch'))

/** Answers after a delay of the (faked) clock, or fails when the request is aborted before. */
const after =
  (milliseconds: number, answer: Answer): Answer =>
  (request) =>
    new Promise((resolve, reject) => {
      const timer = setTimeout(() => resolve(answer(request)), milliseconds)
      request.signal.addEventListener('abort', () => {
        clearTimeout(timer)
        // Passing on the signal's own reason keeps its name, so a test can tell a timeout from a
        // lost connection.
        reject(request.signal.reason)
      })
    })

beforeEach(() => {
  sent = []
  answers = []
  session = {
    authorizationScopeId: 'scope-1',
    accessToken: 'token-1',
    authMode: 'online',
    isAuthorizationScopeVerifiedOnline: true,
    whenReady: () => Promise.resolve(),
    whenConfirmed: () => Promise.resolve(),
    refreshToken: vi.fn(() => {
      // A different token shows whether a replay was sent with the new one.
      session.accessToken = 'token-2'
      return Promise.resolve(true)
    }),
    handleAuthorizationScopeMismatch: vi.fn(endIdentity),
  }
  // `getAuth` reads the variable at the time of the call, so a test may change the session after
  // the client was created.
  client = createApiClient({ getAuth: () => session, fetch: send, prefixUrl: '/api/v1.0' })
})

afterEach(() => {
  vi.useRealTimers()
  markServerHealthy()
})

test('an answered request leaves nothing behind that waits for the sign-out', async () => {
  // Collects listeners by their function: one that is added and later removed leaves nothing here,
  // one that is forgotten stays.
  const waiting = new Set<unknown>()
  const { addEventListener, removeEventListener } = AbortSignal.prototype
  type Listen = typeof addEventListener
  vi.spyOn(AbortSignal.prototype, 'addEventListener').mockImplementation(function (
    this: AbortSignal,
    ...call: Parameters<Listen>
  ) {
    waiting.add(call[1])
    // The real method still runs, so aborting works as usual during the test.
    addEventListener.apply(this, call)
  })
  vi.spyOn(AbortSignal.prototype, 'removeEventListener').mockImplementation(function (
    this: AbortSignal,
    ...call: Parameters<Listen>
  ) {
    waiting.delete(call[1])
    removeEventListener.apply(this, call)
  })
  await client.get('clients')
  // The cleanup may come shortly after the answer, so the check is repeated until it passes.
  await vi.waitFor(() => expect(waiting.size).toBe(0))
})

describe('what a request carries', () => {
  test('headers of a verified session', async () => {
    await client.get('clients')
    expect(Object.fromEntries(sent[0]?.headers ?? [])).toMatchObject({
      authorization: 'Bearer token-1',
      'x-palvano-authorization-scope': 'scope-1',
      'x-palvano-client-capabilities': 'authorization-scope-v2',
      'x-palvano-time-zone': 'Europe/Moscow',
    })
  })

  test('until the server has said who the person is, only that is asked; a slow word is no failure', async () => {
    vi.useFakeTimers()
    Object.assign(session, { isAuthorizationScopeVerifiedOnline: false })
    let confirm = (): void => undefined
    session.whenConfirmed = () => new Promise((resolve) => (confirm = resolve))
    // Not awaited: this request has to stay held back while the next one goes through.
    const save = client.post('clients')
    await client.get('auth/me')
    expect(sent.map(({ url }) => new URL(url).pathname)).toEqual(['/api/v1.0/auth/me'])
    expect(sent[0]?.headers.has('x-palvano-authorization-scope')).toBe(false)

    // 12 seconds exceed the 10 after which other calls here time out, so waiting for the
    // confirmation must not use up the request's deadline.
    await vi.advanceTimersByTimeAsync(12_000)
    // The flag changes before the promise resolves, so the resumed request finds a verified
    // session.
    Object.assign(session, { isAuthorizationScopeVerifiedOnline: true })
    confirm()
    await save
    expect(sent[1]?.headers.get('x-palvano-authorization-scope')).toBe('scope-1')
  })

  test('a session resumed without a server sends nothing, as if there was no network', async () => {
    Object.assign(session, { authMode: 'offline', isAuthorizationScopeVerifiedOnline: false })
    const failure = await client.post('clients').catch((error: unknown) => error)
    // This text requires a `TypeError` whose message looks like a failed connection; another error
    // would give the general text.
    expect(getErrorMessage(failure)).toMatch(/^Не удалось подключиться к серверу/)
    expect(sent).toEqual([])
  })

  // An empty token isn't a missing one: the session has `token-1`, yet neither that nor the scope
  // may be sent.
  test('an empty bound token goes without a bearer', async () => {
    await client.get('clients', asPersonOfNow(''))
    expect(sent[0]?.headers.has('authorization')).toBe(false)
    expect(sent[0]?.headers.has('x-palvano-authorization-scope')).toBe(false)
  })
})

describe('tries and the deadline they share', () => {
  test('a GET is tried again at once, a POST is not', async () => {
    // The test runs on the real clock, so obeying the 60 seconds of `Retry-After` would keep it
    // from finishing in time.
    answers = [status(503, { 'Retry-After': '60' }), status(200)]
    expect((await client.get('clients')).status).toBe(200)
    answers = [status(503), status(200)]
    await expect(client.post('clients', { json: {} })).rejects.toThrow(HTTPError)
    // Two requests for the GET and one for the POST.
    expect(sent).toHaveLength(3)
  })

  test('the second try gets only the time that is left', async () => {
    vi.useFakeTimers()
    // The first try fails after 9 seconds, and the second would need 2 more. Only 1 is left of the
    // 10, so the call times out; a fresh deadline would let it succeed at 11 seconds.
    answers = [after(9000, noNetwork), after(2000, status(200))]
    // The expectation is attached before the clock moves; otherwise the rejection would happen
    // while nothing handles it.
    const call = expect(client.get('clients')).rejects.toMatchObject({ name: 'TimeoutError' })
    await vi.advanceTimersByTimeAsync(10_001)
    await call
    expect(sent).toHaveLength(2)
    expect(isConnectivityImpaired()).toBe(true)
  })

  test('a session that never gets ready ends the call in time, without sending it', async () => {
    vi.useFakeTimers()
    // This promise never settles, so only the deadline can end the call.
    session.whenReady = () => new Promise(() => {})
    const call = expect(client.get('clients')).rejects.toMatchObject({ name: 'TimeoutError' })
    await vi.advanceTimersByTimeAsync(10_001)
    await call
    expect(sent).toHaveLength(0)
  })

  test('an answer without content is a healthy one', async () => {
    // Browsers return a 204 with a body, which `new Response` would reject.
    answers = [() => Object.defineProperty(new Response(''), 'status', { value: 204 })]
    expect((await client.post('clients')).status).toBe(204)
    expect(useConnectivity().status.value).toBe('online')
  })

  test("failures keep the platform's error, an abort is not a failure of the server", async () => {
    answers = [noNetwork]
    await expect(client.post('clients')).rejects.toBeInstanceOf(TypeError)
    // Clears the effect of the lost connection above, so the last check sees that of the abort
    // alone.
    markServerHealthy()
    answers = [after(1000, status(200))]
    // The caller's own signal fires after 20 ms, long before the answer. The error is also named
    // `TimeoutError`, but connectivity must not suffer from it.
    const call = client.get('clients', { signal: AbortSignal.timeout(20) })
    await expect(call).rejects.toMatchObject({ name: 'TimeoutError' })
    expect(useConnectivity().status.value).toBe('online')
  })
})

describe('another identity that takes over', () => {
  test.each<[string, Answer]>([
    ['an answer', status(200)],
    ['an error', status(500)],
    ['a lost connection', noNetwork],
  ])('drops %s that comes afterwards', async (_, answer) => {
    answers = [
      (request) => {
        // The identity ends while the request is under way, so the check before sending has passed
        // and only one made afterwards can drop the outcome.
        endIdentity()
        return answer(request)
      },
    ]
    await expect(client.post('clients')).rejects.toThrow(RequestIdentityChangedError)
  })
})

describe('401', () => {
  test('one refresh, one replay with the new token; a second 401 stands', async () => {
    answers = [status(401), status(200)]
    await client.post('clients', { json: { name: 'Анна' } })
    expect(sent[1]?.headers.get('authorization')).toBe('Bearer token-2')
    // The body has to survive the first try, since a request's body can't be read twice.
    expect(await sent[1]?.json()).toEqual({ name: 'Анна' })

    // A single queued 401 answers both the first try and its replay.
    answers = [status(401)]
    await expect(readJson(client.get('clients'))).rejects.toMatchObject({ status: 401 })
    // Counts both calls of this test: one refresh each, and none for the replay that got a 401
    // again.
    expect(session.refreshToken).toHaveBeenCalledTimes(2)
  })

  test('work bound to its owner never refreshes, and ends with them for good', async () => {
    answers = [status(401)]
    // The binding is made once here and applies to both requests below, so it doesn't follow the
    // session when the identity ends.
    const bound = client.extend(asPersonOfNow('token-1'))
    await expect(bound.get('clients')).rejects.toThrow(HTTPError)
    expect(session.refreshToken).not.toHaveBeenCalled()
    endIdentity()
    await expect(bound.get('clients')).rejects.toThrow(RequestIdentityChangedError)
    // The second call failed before anything was sent.
    expect(sent).toHaveLength(1)
  })
})

describe('a changed authorization scope', () => {
  // A 428 is enough by itself, while a 409 counts only if the header says true, in whatever letter
  // case. Other conflicts reach the caller as an ordinary `ApiError`.
  test.each([
    [428, {}, true],
    [409, { 'X-Palvano-Authorization-Scope-Changed': 'TRUE' }, true],
    [409, { 'X-Palvano-Authorization-Scope-Changed': 'false' }, false],
    [409, {}, false],
  ])('%i with %o: %s', async (code, headers, isChange) => {
    answers = [status(code, headers)]
    const expected = isChange ? RequestIdentityChangedError : ApiError
    await expect(readJson(client.post('clients'))).rejects.toThrow(expected)
    expect(session.handleAuthorizationScopeMismatch).toHaveBeenCalledTimes(isChange ? 1 : 0)
  })
})

test('public clients send no identity; an upload is never repeated', async () => {
  const open = createPublicApiClient({ fetch: send, prefixUrl: '/api/v1.0' })
  await open.get('public/consent-policy')
  // The names are joined into one text, so a single pattern covers the bearer and the
  // application's own headers.
  expect([...(sent[0]?.headers.keys() ?? [])].join()).not.toMatch(/authorization|x-palvano/)
  answers = [status(503)]
  const upload = createUploadPostClient({ fetch: send, prefixUrl: '/api/v1.0' })
  await expect(upload.post('public/photos')).rejects.toThrow(HTTPError)
  // One request for the policy and one for the upload: the 503 led to no second try.
  expect(sent).toHaveLength(2)
})

test('readers give errors with their problem, and "none" for what is not there', async () => {
  answers = [status(404)]
  await expect(readJson(client.get('x'))).rejects.toMatchObject({ status: 404, message: 'Нет' })
  expect(await readJsonOrNull(client.get('x'))).toBeNull()
})

test.each([200, 201, 204])(
  'a %i without a body is a success, an empty list or none',
  async (code) => {
    // Made anew for each of the three calls; a null body is the only one that `Response` accepts
    // with a 204.
    answers = [() => new Response(null, { status: code })]
    expect(await readJson(client.post('x'))).toBeUndefined()
    expect(await readList(client.get('x'))).toEqual([])
    expect(await readJsonOrNull(client.get('x'))).toBeNull()
  },
)

test('lists whose records tell their place are read in that order', async () => {
  const sets = (...numbers: number[]) => numbers.map((setNumber) => ({ setNumber }))
  const days = [
    { order: 2, exercises: [{ order: 2, sets: sets(3, 1, 2) }, { order: 1 }] },
    { order: 1, exercises: [] },
  ]
  // A place that is null keeps the list as it came; counting it as zero would move the second
  // video to the front.
  const videos = [{ setNumber: 2 }, { setNumber: null }]
  // The cells are arrays, not records with a place, so their order must stay too.
  answers = [() => Response.json({ days, videos, cells: [['b'], ['a']] })]
  expect(await readJson(client.get('x'))).toEqual({
    days: [
      { order: 1, exercises: [] },
      { order: 2, exercises: [{ order: 1 }, { order: 2, sets: sets(1, 2, 3) }] },
    ],
    videos,
    cells: [['b'], ['a']],
  })
})

test("a refusal's reason is read whatever type a proxy gives to it", async () => {
  // A `Response` made from a text is labelled as plain text by default, so the reader has to try
  // JSON regardless of the type.
  answers = [() => new Response('{"detail":"Занято","error_code":"A.B"}', { status: 409 })]
  const problem = { detail: 'Занято', error_code: 'A.B' }
  await expect(readJson(client.post('x'))).rejects.toMatchObject({ problem })
  // A body that isn't JSON still gives an `ApiError`, only without a problem.
  answers = [() => new Response('<h1>Bad gateway</h1>', { status: 409 })]
  await expect(readJson(client.post('x'))).rejects.toMatchObject({ problem: null })
})

// A trailing slash and a short "v1" are accepted, and a base of another version comes back
// unchanged.
test.each([
  ['/api/v1.0', '/api/v2.0'],
  ['https://api.palvano.test/api/v1/', 'https://api.palvano.test/api/v2.0'],
  ['/api/v3', '/api/v3'],
])('the version-2 base of %s is %s', (base, next) => {
  expect(versionTwoBase(base)).toBe(next)
})
