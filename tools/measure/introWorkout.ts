/*
 * Measures the longest task while a trainer types a set and then a note in a long intro workout,
 * with 50 more workouts kept on the device. The workout is created through the service and opened
 * once, so that the app stores it in the browser. Its stored record is then copied, and the page
 * is reloaded to start with all the copies present. Both fields are typed into on that one slowed
 * page.
 */
import { randomUUID } from 'node:crypto'

import { request, type BrowserContext, type Page } from '@playwright/test'

import type { Exercise, ExercisePage } from '@/domain/exercise'
import { emptySet } from '@/domain/workout'

import { readBody } from '../../journeys/support/answers'
import { Session } from '../../journeys/support/session'
import { findLongTask } from './longTask'
import type { Measurement } from './outbox'

const EXERCISES = 12
const SETS = 5
const OTHERS = 50
const SLOWDOWN = 4

/** Creates an intro workout of the largest usual size and returns its id. */
async function fillDraft(trainer: Session): Promise<string> {
  // The ids of the draft and its entries are made here and sent along, so the later paths can be
  // built without reading them from the answers.
  const id = randomUUID()
  await readBody(trainer.post('client-drafts', { id, firstName: 'Полная' }))
  const { items } = await readBody<ExercisePage<Exercise>>(
    trainer.get(`exercises?pageSize=${EXERCISES}&exerciseTypeId=1`),
  )
  const sets = Array.from({ length: SETS }, (_, index) => ({
    ...emptySet(index + 1),
    id: randomUUID(),
    weight: 60,
    reps: 8,
    feedbackModeId: 1,
  }))
  for (const { id: exerciseId } of items) {
    const entryId = randomUUID()
    const path = `client-drafts/${id}/intro/exercises`
    await readBody(trainer.post(path, { entryId, source: 'trainer', exerciseId }))
    // The sets go in with a second request, which needs the entry that the one before has created.
    await trainer.patch(`${path}/${entryId}`, { sets, note: null })
  }
  return id
}

/** Copies the intro workout on the device, as if the trainer had recorded several of them. */
const copyOnDevice = (page: Page, draftId: string) =>
  page.evaluate(
    ([draftId, count]) =>
      new Promise<void>((resolve, reject) => {
        // These are the default database and store names of idb-keyval. Opening without a version
        // takes the database as it stands.
        const opening = indexedDB.open('keyval-store')
        opening.addEventListener('success', () => {
          const change = opening.result.transaction('keyval', 'readwrite')
          const store = change.objectStore('keyval')
          // The handler runs again after each continue, until a key ends with the draft's id. It
          // does not continue after that match, so the new copies are not visited. If no key
          // matches, nothing is copied and the promise still resolves.
          store.openCursor().addEventListener('success', ({ target }) => {
            const cursor = target instanceof IDBRequest ? target.result : null
            if (!cursor) return
            const key = String(cursor.key)
            if (!key.endsWith(draftId)) return cursor.continue()
            for (let number = 0; number < count; number += 1) {
              const id = crypto.randomUUID()
              const { draft } = cursor.value
              // The new id goes into both the record and its key, so the copies neither overwrite
              // the original nor each other. A key made of a prefix and the draft's id keeps its
              // prefix.
              store.put({ ...cursor.value, draft: { ...draft, id } }, key.replace(draftId, id))
            }
          })
          // Waits for the whole transaction and not for single writes, so that the reload finds
          // all the copies stored.
          change.addEventListener('complete', () => resolve())
          change.addEventListener('error', () => reject(new Error('Not copied')))
        })
      }),
    [draftId, OTHERS] as const,
  )

/** The context must be signed in as this trainer. */
export async function measureIntroWorkout(
  context: BrowserContext,
  origin: string,
  email: string,
): Promise<Measurement[]> {
  const requests = await request.newContext()
  const draftId = await fillDraft(await Session.start(requests, email, origin))
  await requests.dispose()
  const page = await context.newPage()
  const field = page.getByLabel('Подход 1, вес, кг').first()
  const note = page.getByLabel('Комментарий')
  await page.goto(`${origin}/clients/drafts/${draftId}/intro`)
  // The field shows that the app has loaded the workout, whose stored record is the source of the
  // copies.
  await field.waitFor()
  await copyOnDevice(page, draftId)
  await page.reload()
  await page
    .locator('article')
    .nth(EXERCISES - 1)
    .waitFor()
  await page.waitForLoadState('networkidle')
  const session = await context.newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  await field.click()
  // The pause between keys separates their work, so that quick typing does not pile several keys
  // into one task.
  const inSet = await findLongTask(page, () => field.pressSequentially('1234', { delay: 300 }))
  await note.click()
  const inNote = await findLongTask(page, () => note.pressSequentially('Плавал', { delay: 300 }))
  const workout = `an intro workout of ${EXERCISES} exercises with ${SETS} sets`
  return [
    { name: `typing a set of ${workout}, slowed ×${SLOWDOWN}: long task, ms`, value: inSet },
    { name: 'typing a note about the client there: long task, ms', value: inNote },
  ]
}
