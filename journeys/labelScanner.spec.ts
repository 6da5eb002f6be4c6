/*
 * Sends photographed food labels through the scanner's HTTP interface and checks what becomes of
 * them. A scan opens a session, uploads a photo for each slot, submits, waits for the outcome and
 * returns the finished session. The tests vary what the label tells and who asks, and look at the
 * resulting food or at the refusal.
 */
import { createHash, randomUUID } from 'node:crypto'

import { expect } from '@playwright/test'

import type { CatalogItem } from '@/domain/food'
import type { FoodScannerSession } from '@/domain/labelScan'

import { readBody, statusOf } from './support/answers'
import { barcodePhoto, tablePhoto, type Photo, type PrintedLabel } from './support/labelPhotos'
import type { Session } from './support/session'
import { test } from './support/signedIn'

/**
 * Shared by the scans, which lets the second one meet the food that the first has published.
 */
const CODE = '2900000099999'

const printed: PrintedLabel = {
  name: 'Сырок глазированный «Пенка»',
  brand: 'Лугодар',
  macrosPer100: { calories: 407, protein: 8.5, fat: 27.8, carbs: 32, fiber: null },
  quantityUnit: 'g',
  servingAmount: 40,
}

const startSession = (person: Session): Promise<{ sessionId: string }> =>
  readBody(person.secondVersion.post('food-scanner/sessions', { clientGtin: null }))

/**
 * An upload takes three requests: a grant for the announced size and hash, the file itself to the
 * granted address, and the commit. Only the status of the commit is returned, for the caller to
 * judge.
 */
async function send(person: Session, sessionId: string, slot: string, photo: Photo) {
  const path = `food-scanner/sessions/${sessionId}/evidence`
  const sizeBytes = photo.buffer.length
  const sha256 = createHash('sha256').update(photo.buffer).digest('hex')
  const request = { slot, contentType: 'image/jpeg', sizeBytes, sha256 }
  const grant = await readBody<{ uploadUrl: string; fields: Record<string, string> }>(
    person.secondVersion.post(`${path}/grant`, request),
  )
  const form = new FormData()
  // The granted fields go in ahead of the file, as form uploads to object storage commonly
  // disregard what follows it.
  for (const [name, value] of Object.entries(grant.fields)) form.append(name, value)
  form.append('file', new File([new Uint8Array(photo.buffer)], `${slot}.jpg`))
  // A plain fetch carries nothing of the person's session, so the granted fields alone must be
  // enough for the upload.
  expect((await fetch(grant.uploadUrl, { method: 'POST', body: form })).status).toBe(204)
  return statusOf(person.secondVersion.post(`${path}/${slot}/commit`))
}

async function scan(person: Session, label: PrintedLabel, code = CODE) {
  const { sessionId } = await startSession(person)
  const path = `food-scanner/sessions/${sessionId}`
  // One key serves every submit of this scan, which makes the later calls repeats of the same
  // submission.
  const submission = { idempotencyKey: randomUUID(), clientGtin: code }
  const submit = () => statusOf(person.secondVersion.post(`${path}/submit`, submission))
  await send(person, sessionId, 'front', await barcodePhoto(code))
  await send(person, sessionId, 'barcode', await barcodePhoto(code))
  // Without the nutrition photo the submission is refused, and the same key must still work once
  // the photo is there.
  expect(await submit()).toBe(409)
  expect(await send(person, sessionId, 'nutrition', await tablePhoto(label))).toBe(204)
  // The second submit is a repeat and has to succeed like the first.
  expect([await submit(), await submit()]).toEqual([204, 204])
  const read = (): Promise<FoodScannerSession> => readBody(person.secondVersion.get(path))
  // The outcome is reached some time after the submit was answered. Either final status ends the
  // wait; the tests decide which one is right.
  await expect.poll(async () => (await read()).status).toMatch(/Published|NeedsReview/)
  // Cancelling a finished session is accepted but must change nothing: the session is read again
  // afterwards, and the tests expect its outcome there.
  expect(await statusOf(person.secondVersion.post(`${path}/cancel`))).toBe(204)
  return read()
}

test('a label that is read in full becomes a food of this practice', async ({ signIn }) => {
  const client = await signIn('client')
  const { status, catalogItemId } = await scan(client, printed)
  expect(status).toBe('Published')
  const read = async (name: string) =>
    (await signIn(name)).secondVersion.get(`my/food/${catalogItemId}`)
  const food = await readBody<CatalogItem>(read('dmitry'))
  expect(food).toMatchObject({ barcode: CODE, names: { ru: printed.name }, servingAmount: 40 })
  expect(await statusOf(read('client2'))).toBe(404)

  // The same code under a different name must lead to the same catalogItemId, not to a second
  // food.
  const again = await scan(client, { ...printed, name: 'Другое имя' })
  expect(again).toMatchObject({ status: 'Published', catalogItemId })
})

test('a label that is read in part comes back to be completed', async ({ signIn }) => {
  // The label leaves out the nutrition facts, so the parsed macros are null and the session names
  // that as the reason.
  const session = await scan(await signIn('trainer'), { name: printed.name, servingAmount: 40 })
  expect(session).toMatchObject({
    status: 'NeedsReview',
    parsed: { gtin: CODE, name: printed.name, macrosPer100: null, servingAmount: 40 },
    gateReasons: ['NutritionFactsMissing'],
  })
})

test('only who may scan has sessions, and only their own', async ({ signIn }) => {
  const client = await signIn('client')
  const { sessionId } = await startSession(client)
  const path = `food-scanner/sessions/${sessionId}`
  expect(await statusOf((await signIn('dmitry')).secondVersion.get(path))).toBe(404)
  // Someone who may scan gets 404 for another person's session, while someone who may not scan at
  // all gets 403.
  expect(await statusOf((await signIn('ekaterina')).secondVersion.get(path))).toBe(403)
  expect(await statusOf(client.secondVersion.post(`${path}/cancel`))).toBe(204)
  const photo = { slot: 'front', contentType: 'image/jpeg', sizeBytes: 1, sha256: '0'.repeat(64) }
  // Once cancelled, a session gives out no more grants, so the refusal comes before any upload.
  expect(await statusOf(client.secondVersion.post(`${path}/evidence/grant`, photo))).toBe(409)
})
