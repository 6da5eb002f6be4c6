/*
 * Checks that the browser's stored launch data takes in a change made elsewhere. The page and
 * `trainer` are separate sessions of one account: the page stores its copy, the other session
 * renames a training day, and the page then opens that program. With the API down, the launch page
 * must show the new name.
 */
import type { AssignedProgram, ProgramSummary } from '@/domain/program'

import { findClient, readBody } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'
import { waitUntilStored } from './support/stored'

test('a plan changed elsewhere is shown without a server, once its program was opened', async ({
  page,
  request,
}) => {
  const path = '/api/v1.0/workout-launch'
  const countLaunches = async (): Promise<number> =>
    (await readBody<object[]>(request.get(`/_control/requests?path=${path}`))).length
  await signIn(page, 'trainer@palvano.test')
  await expect.poll(countLaunches).toBe(1)
  // The old plan has to be stored before the change, or the copy might hold the new name from the
  // start.
  await waitUntilStored(page, 'workout-launch')

  const trainer = await Session.start(request, 'trainer@palvano.test')
  const clientId = await findClient(trainer, { searchTerm: 'Ковалёва' })
  const programs = await readBody<ProgramSummary[]>(trainer.get(`programs?clientId=${clientId}`))
  const programPath = `programs/${programs.find(({ status }) => status === 'Active')?.id}`
  const { trainingDays } = await readBody<AssignedProgram>(trainer.get(programPath))
  const { id, dayOfWeek, timesPerWeek } = trainingDays[0] ?? {}
  // Sends the day's other values back unchanged, so that only the name differs.
  const day = { name: 'Ноги и плечи', dayOfWeek, timesPerWeek }
  expect((await trainer.put(`${programPath}/days/${id}`, day)).status()).toBe(204)

  await page.locator('a[href="/clients"]:visible').first().click()
  await page.getByRole('searchbox').fill('Ковалёва')
  await page.getByText('Анна Ковалёва').first().click()
  await page.locator('a[href$="/program"]:visible').first().click()
  await expect(page.getByText(day.name).first()).toBeVisible()
  await page.locator('a[href="/clients"]:visible').first().click()
  await expect(page.getByRole('searchbox')).toBeVisible()
  // Still the one request from the sign-in, so the new name can't come from a second answer for
  // the launch page.
  expect(await countLaunches()).toBe(1)

  await request.post('/_control/outage', { data: { api: true } })
  // Loads a new document, so nothing held in the old page's memory can supply the name.
  await page.goto('/workout-launch')
  await expect(page.getByRole('button', { name: day.name })).toBeVisible()
})
