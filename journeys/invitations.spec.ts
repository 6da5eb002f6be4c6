/*
 * A trainer reads, ensures and resends the invitations of three clients that start out in
 * different states, all over HTTP. Closures bound to one client's path let the same requests be
 * repeated after each step. The first invitation is kept until the end, where another trainer
 * tries to resend it.
 */
import { expect } from '@playwright/test'

import type { Invitation } from '@/domain/invitation'

import { findClient, readBody, statusOf } from './support/answers'
import { test } from './support/signedIn'

test('a client without an account gets a link, and a new one when it no longer works', async ({
  signIn,
}) => {
  const trainer = await signIn('trainer')
  const open = async (searchTerm: string) => {
    const path = `invitations/client/${await findClient(trainer, { searchTerm })}`
    return {
      read: () => readBody<Invitation>(trainer.get(path)),
      ensure: () => statusOf(trainer.post(`${path}/ensure`)),
      status: () => statusOf(trainer.get(path)),
    }
  }
  const invited = await open('Михаил')
  expect(await invited.status()).toBe(204)
  expect(await invited.ensure()).toBe(204)
  const first = await invited.read()
  expect(Date.parse(first.expiryDate)).toBeGreaterThan(Date.now())
  // A second ensure must leave a working invitation alone: the whole object is compared, so even a
  // moved expiry date would fail.
  await invited.ensure()
  expect(await invited.read()).toEqual(first)

  const late = await open('Жанна')
  const expired = await late.read()
  expect(expired.statusId).toBe(3)
  expect(await statusOf(trainer.post(`invitations/${expired.id}/resend`))).toBe(204)
  // Resending keeps the code and only moves statusId from 3 to 1.
  expect(await late.read()).toMatchObject({ code: expired.code, statusId: 1 })

  const unfinished = await open('Руслан')
  const accepted = await unfinished.read()
  expect(accepted.statusId).toBe(2)
  expect(await statusOf(trainer.post(`invitations/${accepted.id}/resend`))).toBe(409)
  // Where resend answers 409, ensure brings an invitation with another code.
  await unfinished.ensure()
  expect((await unfinished.read()).code).not.toBe(accepted.code)

  const other = await signIn('trainer2')
  expect(await statusOf(other.post(`invitations/${first.id}/resend`))).toBe(404)
})
