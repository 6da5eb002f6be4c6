/*
 * Tests how a deletion is requested, repeated and looked up afterwards, along with the receipt
 * store and the secrets beneath it. The handler given to the fake session logs path, key and body
 * of each request and then answers by endpoint: from the queue `answers.request`, or through
 * `answers.mine` and `answers.recover`. The order of the logged paths is what most cases check.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import { signInAsTrainer } from '@/testing/fakeSession'

import type { AuthStore } from '../authStore'
import { accountDeletionReceiptStore } from './receiptStore'
import { requestAccountDeletion } from './requestAccountDeletion'
import { computeRecoveryHash, generateDeletionSecret } from './secrets'

const RECEIPT = {
  statusToken: 'code',
  status: 'Requested',
  canRetry: false,
  completesWithinHours: 24,
}

const ok = () => Response.json(RECEIPT)
const refuse = (status: number, error_code?: string) => () =>
  Response.json({ error_code }, { status })
/**
 * Rejects with a `TypeError`, as `fetch` does when the network fails, so it counts as a lost
 * answer and not as a refusal.
 */
const lose = () => Promise.reject(new TypeError('Failed to fetch'))

type Answer = () => Response | Promise<Response>
let answers: { request: Answer[]; mine: Answer; recover: Answer }
let requests: { path: string; key: string | null; body: unknown }[]
let auth: AuthStore

const paths = () => requests.map(({ path }) => path)

beforeEach(async () => {
  requests = []
  answers = { request: [], mine: lose, recover: lose }
  const signedIn = await signInAsTrainer((path, body, headers) => {
    requests.push({ path, key: headers.get('Idempotency-Key'), body })
    if (path.endsWith('/mine')) return answers.mine()
    if (path.endsWith('/recover')) return answers.recover()
    // An empty queue loses the request, so `[]` stands for a service that never answers.
    return (answers.request.shift() ?? lose)()
  })
  auth = signedIn.auth
  return () => {
    auth.$dispose()
    vi.unstubAllGlobals()
  }
})

const deleteAccount = () =>
  requestAccountDeletion({ role: 'client', password: 'secret', confirmation: '' })

const REQUEST = 'my/account/deletion-requests'
const ALREADY = refuse(409, 'Accounts.DeletionAlreadyRequested')

test('the service can tell the secret from its hash', async () => {
  const secret = 'AAECAwQFBgcICQoLDA0ODxAREhMUFRYXGBkaGxwdHh8'
  // The expected value is fixed: another encoding or digest would give a hash by which the service
  // could not recognise the secret.
  expect(await computeRecoveryHash(secret)).toBe('Yw3NKWbEM2aRElRIu7JbT/QSpJxzLbLIq8G4WBvXEN0=')
  expect(generateDeletionSecret()).toMatch(/^[\w-]{43}$/)
})

test('a lost answer is asked for again with the same keys', async () => {
  // Four entries use up the permitted attempts. The last one succeeds, so `mine` is not asked.
  answers.request = [lose, refuse(500), refuse(504), ok]
  expect(await deleteAccount()).toEqual(RECEIPT)
  expect(paths()).toEqual([REQUEST, REQUEST, REQUEST, REQUEST])
  const sent = requests.map(({ key, body }) => JSON.stringify([key, body]))
  // A set of size one proves that key and body were the same in all four requests.
  expect(new Set(sent).size).toBe(1)
})

// The columns are name, queued answers, `mine`, `recover`, expected order and extra fields. In the
// last row the second attempt meets the conflict, which ends the loop; `mine` then fails with 401
// and `recover` delivers.
test.each([
  ['answers that never come', [], ok, lose, [REQUEST, REQUEST, REQUEST, REQUEST, 'mine'], {}],
  ['a request made before', [ALREADY], ok, lose, [REQUEST, 'mine'], { existingRequest: true }],
  [
    'a request made before by a session that has ended',
    [lose, ALREADY],
    refuse(401),
    ok,
    [REQUEST, REQUEST, 'mine', 'recover'],
    { existingRequest: true },
  ],
] as const)(
  'after %s the service tells what became of it',
  async (...[, first, mine, recover, order, more]) => {
    // Copies the queue, because `shift` would otherwise empty the row of the table.
    answers = { request: [...first], mine, recover }
    expect(await deleteAccount()).toEqual({ ...RECEIPT, ...more })
    const wanted = order.map((path) => (path === REQUEST ? path : `account-deletions/${path}`))
    expect(paths()).toEqual(wanted)
  },
)

test.each([401, 429, 503])('a refusal with %i ends the attempts', async (status) => {
  answers.request = [refuse(status)]
  await expect(deleteAccount()).rejects.toMatchObject({ status })
  expect(requests).toHaveLength(1)
})

test('once another identity has taken over nobody is asked about the deletion', async () => {
  answers.request = [ALREADY]
  answers.recover = ok
  // The identity changes while `mine` is being answered. Neither its good answer nor `recover` may
  // be used, and the aborted signal keeps `recover` from reaching the service.
  answers.mine = () => {
    auth.handleAuthorizationScopeMismatch()
    return ok()
  }
  await expect(deleteAccount()).rejects.toThrow('identity changed')
  expect(paths()).toEqual([REQUEST, 'account-deletions/mine'])
})

test('only who asked gets the keys of a request without an answer again', async () => {
  const keysOf = async (identityId: string) =>
    (await accountDeletionReceiptStore.prepare(identityId)).idempotencyKey
  const first = await keysOf('anna')
  expect(await keysOf('anna')).toBe(first)
  const other = await keysOf('boris')
  expect(other).not.toBe(first)
  await accountDeletionReceiptStore.saveReceipt({ statusToken: 'code' })
  // Once a status token is stored, that request has been answered, so even the same person gets
  // new keys, and the new receipt starts without the old token.
  expect(await keysOf('boris')).not.toBe(other)
  expect((await accountDeletionReceiptStore.read())?.statusToken).toBeUndefined()
})

// Broken JSON, JSON that is no object, and a secret that does not have 43 characters.
test.each(['{', 'null', '{"idempotencyKey":"a","recoverySecret":"short"}'])(
  'a damaged receipt counts as none: %s',
  async (text) => {
    localStorage.setItem('palvano:account-deletion', text)
    expect(await accountDeletionReceiptStore.read()).toBeNull()
  },
)
