import { request, type BrowserContext, type Page } from '@playwright/test'

import type { Exercise, ExercisePage } from '@/domain/exercise'
import { defaultPrescriptionForType } from '@/domain/prescription'
import type { ProgramSummary } from '@/domain/program'

import { findClient, readBody } from '../../journeys/support/answers'
import { Session } from '../../journeys/support/session'
import { findLongTask } from './longTask'
import type { Measurement } from './outbox'

const EXERCISES = 20
const SETS = 5
const SLOWDOWN = 4

/** Gives a client a program of two days as full as they come, and its page. */
async function fillProgram(trainer: Session): Promise<string> {
  const clientId = await findClient(trainer, { searchTerm: 'Гвоздева' })
  const former = await readBody<ProgramSummary[]>(trainer.get(`programs?clientId=${clientId}`))
  for (const { id } of former) await trainer.delete(`programs/${id}`)
  const program = { clientId, name: 'Полная', splitId: 1, startDate: '2030-01-07', weeks: 4 }
  const path = `programs/${await readBody<string>(trainer.post('programs/from-scratch', program))}`
  const { items } = await readBody<ExercisePage<Exercise>>(
    trainer.get(`exercises?pageSize=${EXERCISES}&exerciseTypeId=1`),
  )
  const targets = { ...defaultPrescriptionForType(1), weight: 60, rpe: 8, rir: 2 }
  const individualSetPrescriptions = Array.from({ length: SETS }, (_, index) => ({
    ...targets,
    setNumber: index + 1,
  }))
  const work = { ...targets, sets: SETS, intensityTechniqueId: 0, individualSetPrescriptions }
  for (const name of ['Первый', 'Второй']) {
    const day = { name, dayOfWeek: 1, timesPerWeek: null }
    const dayId = await readBody<string>(trainer.post(`${path}/days`, day))
    for (let number = 0; number < EXERCISES; number += 1) {
      const exerciseId = items[number % items.length]?.id
      await readBody(trainer.post(`${path}/days/${dayId}/exercises`, { ...work, exerciseId }))
    }
  }
  return `/clients/${clientId}/program`
}

async function openDay(page: Page, name: string): Promise<void> {
  await page.locator('li button', { hasText: name }).click()
  await page.locator('h3', { hasText: name }).waitFor()
  await page
    .locator('article')
    .nth(EXERCISES - 1)
    .waitFor()
}

/** Somebody has to be signed in as this trainer. */
export async function measureDayEditor(
  context: BrowserContext,
  origin: string,
  email: string,
): Promise<Measurement[]> {
  const requests = await request.newContext()
  const path = await fillProgram(await Session.start(requests, email, origin))
  await requests.dispose()
  const page = await context.newPage()
  await page.goto(origin + path)
  await openDay(page, 'Первый')
  await page.waitForLoadState('networkidle')

  const opening = await findLongTask(page, () => openDay(page, 'Второй'))

  await page.locator('article [data-edit]').first().click()
  await page.locator('article input').first().focus()
  const session = await context.newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  const typing = await findLongTask(page, () => page.keyboard.type('1234', { delay: 300 }))

  const day = `${EXERCISES} exercises of ${SETS} sets`
  return [
    { name: `opening a day of ${day}: long task, ms`, value: opening },
    { name: `typing in one of ${day}, slowed ×${SLOWDOWN}: long task, ms`, value: typing },
  ]
}
