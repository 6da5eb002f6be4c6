/*
 * Follows a trainer's deletion request through the HTTP interface, without a page: refusals first,
 * then the accepted request, its completion and what remains for the client. One random secret
 * runs through the whole test, hashed in the request and sent in the clear for the recovery. The
 * order matters, as the request can be accepted once and the trainer's session ends with it.
 */
import { createHash, randomBytes } from 'node:crypto'

import { expect } from '@playwright/test'

import type { AccountDeletionStatus, DeletionReceipt } from '@/domain/accountDeletion'

import { readBody, statusOf } from './support/answers'
import { PASSWORD } from './support/session'
import { test } from './support/signedIn'

test('a trainer asks once, and the clients keep their own history', async ({ signIn, request }) => {
  const trainer = await signIn('trainer')
  const client = await signIn('client')
  const secret = randomBytes(32)
  // The secret is the same in each call, so two calls with equal arguments send equal bodies, as a
  // repeat under one key requires.
  const ask = (key: string, confirmation = 'УДАЛИТЬ', password = PASSWORD) => {
    const recoveryHash = createHash('sha256').update(secret).digest('base64')
    const body = { password, confirmation, recoveryHash }
    return trainer.post('trainers/me/deletion-requests', body, { 'Idempotency-Key': key })
  }
  expect(await statusOf(trainer.get('account-deletions/mine'))).toBe(404)
  expect(await statusOf(ask('a', 'удалить'))).toBe(422)
  expect(await statusOf(ask('a', 'УДАЛИТЬ', 'wrong'))).toBe(401)

  // Key "a" was refused twice above and still works here, so a refused attempt does not use it up.
  // Repeating it returns the same receipt, while key "b" gets a 409.
  const receipt = await readBody<DeletionReceipt>(ask('a'))
  expect(await readBody(ask('a'))).toEqual(receipt)
  const again = await ask('b')
  expect([again.status(), (await again.json()).error_code]).toEqual([
    409,
    'Accounts.DeletionAlreadyRequested',
  ])
  expect(await readBody(trainer.get('account-deletions/mine'))).toEqual(receipt)

  const path = '/api/v1.0/account-deletions'
  const readStatus = (code: string) =>
    request.get(`${path}/status`, { headers: { Authorization: `Bearer ${code}` } })
  const stage = async () =>
    (await readBody<AccountDeletionStatus>(readStatus(receipt.statusToken))).status
  // Completion comes in the background, hence the polling for up to 15 seconds.
  await expect.poll(stage, { timeout: 15_000 }).toBe('Completed')
  expect(await statusOf(readStatus('another'))).toBe(401)
  const recover = (recoverySecret: string) =>
    request.post(`${path}/recover`, { data: { recoverySecret } })
  // The request carried the SHA-256 hash in plain base64; here the secret itself goes out as
  // base64url and brings back the status token.
  expect(await readBody(recover(secret.toString('base64url')))).toMatchObject({
    statusToken: receipt.statusToken,
    status: 'Completed',
  })
  expect(await statusOf(recover(randomBytes(32).toString('base64url')))).toBe(404)

  expect(await statusOf(trainer.get('clients'))).toBe(401)
  expect(await readBody(client.get('my/trainer'))).toEqual({
    name: 'Тренер',
    avatarUrl: null,
    telegramHandle: null,
  })
  expect(await statusOf(client.get('my/dashboard'))).toBe(200)
  expect(await readBody(client.get('my/program'))).not.toEqual([])
})
