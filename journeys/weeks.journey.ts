/*
 * Plays one training day through four weeks in the browser, with the trainer changing the plan
 * over HTTP in between. `plan` writes the prescription, `begin` moves service and page to a later
 * week and opens the workout, and `finish` ends it and waits until nothing is queued. The plan
 * names no weight, so the weights offered come from earlier weeks, while sets and repetitions
 * follow the plan. The weeks build on one another and must run in this order.
 */
import type { Page } from '@playwright/test'

import type { AssignedProgram } from '@/domain/program'

import { readBody } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'
import { BENCH, CLIENT, exercise, field, press, readIds, startWorkout } from './support/workout'

const WEEK = 7 * 24 * 60 * 60 * 1000

/** Weights and repetitions of an exercise's sets, such as "80×8". */
async function readSets(page: Page, name: string): Promise<string[]> {
  // `all` does not wait for fields to appear, so callers first wait for something in the
  // exercise's card.
  const read = async (measure: string) => {
    const fields = await exercise(page, name)
      .getByLabel(new RegExp(`^Подход \\d, ${measure}`))
      .all()
    return Promise.all(fields.map((field) => field.inputValue()))
  }
  const [weights, reps] = [await read('вес'), await read('повторения')]
  return weights.map((weight, index) => `${weight}×${reps[index]}`)
}

test.afterEach(({ service }) => service.restart('SIGTERM'))

test('four weeks of one training day, with a deload and changes of the plan', async ({
  page,
  request,
  service,
  isMobile,
}) => {
  test.skip(!isMobile, 'the fields hold the same on a desktop')
  await startWorkout(page)
  const { programId, trainingDayId } = readIds(page)

  // Later spreads win: unless `changes` says otherwise, a call goes back to 3 sets of 8, while
  // fields outside `targets`, such as `restSeconds`, keep what is stored.
  const plan = async (changes: object) => {
    const trainer = await Session.start(request, 'trainer@palvano.test')
    const program = await readBody<AssignedProgram>(trainer.get(`programs/${programId}`))
    const day = program.trainingDays.find(({ id }) => id === trainingDayId)
    const entry = day?.exercises.find(({ exerciseName }) => exerciseName === BENCH)
    const path = `programs/${programId}/days/${trainingDayId}/exercises/${entry?.id}/prescription`
    const equal = { intensityTechniqueId: 0, individualSetPrescriptions: [] }
    const targets = { weight: null, sets: 3, repsMin: 8, repsMax: 8, ...equal }
    await trainer.put(path, { ...entry?.prescription, ...targets, ...changes })
  }
  const begin = async (week: number) => {
    await service.restart('SIGTERM', 7 * week)
    // Counted from the test's own clock, so the weeks do not add up: `begin(3)` is 21 days from
    // now, not from the week before.
    await page.clock.setSystemTime(Date.now() + week * WEEK)
    await signIn(page, CLIENT)
    await page.goto(`/c/workout/${programId}/${trainingDayId}`)
    await expect(exercise(page, BENCH)).toContainText('Прошлый раз')
  }
  const finish = async () => {
    await page.getByRole('button', { name: 'Завершить', exact: true }).click()
    await expect(page.getByText('Тренировка завершена!')).toBeVisible()
    await expect(page.getByText('В очереди')).toHaveCount(0)
  }

  await plan({})
  await page.reload()
  for (const [index, weight] of [100, 95, 90].entries()) {
    await field(page, BENCH, `Подход ${index + 1}, вес`).fill(String(weight))
  }
  await finish()

  await plan({ repsMin: 10, repsMax: 10 })
  await begin(1)
  expect(await readSets(page, BENCH)).toEqual(['100×10', '95×10', '90×10'])
  await field(page, BENCH, 'Подход 1, вес').fill('102,5')
  await finish()

  await begin(2)
  await plan({ repsMin: 10, repsMax: 10, sets: 4 })
  await page.reload()
  await page.getByRole('button', { name: 'Разгрузочная' }).click()
  await page.getByRole('button', { name: 'Общее утомление' }).click()
  await expect(field(page, BENCH, 'Подход 1, вес')).toHaveValue('82,5')
  // The values fit four fifths of the last weights, rounded to 2,5: 102,5 gives 82, shown as 82,5,
  // and 95 gives 76, shown as 75. The fourth set, new in the plan, takes the third's weight.
  expect(await readSets(page, BENCH)).toEqual(['82,5×10', '75×10', '72,5×10', '72,5×10'])
  await press(page, BENCH, 'Выполнено')
  await finish()

  await plan({ repsMin: 10, repsMax: 10, sets: 4, restSeconds: 200 })
  await begin(3)
  await expect(field(page, BENCH, 'Подход 1, вес')).toHaveValue('102,5')
  // The light week is passed over: these are the weights of week 1.
  expect(await readSets(page, BENCH)).toEqual(['102,5×10', '95×10', '90×10', '90×10'])
})
