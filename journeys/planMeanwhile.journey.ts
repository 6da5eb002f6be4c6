/*
 * Two journeys in which a trainer's API session changes a program while the client is in the
 * middle of a workout in the browser. In each, the client records one exercise and types into
 * another, and then the trainer deletes what the typed value belongs to. The page must keep that
 * value and still let it be recorded. Both end by polling the stored results.
 */
import type { AssignedProgram } from '@/domain/program'

import { readBody } from './support/answers'
import { expect } from './support/journey'
import { test } from './support/signedIn'
import {
  BENCH,
  exercise,
  field,
  press,
  readIds,
  readResults,
  startWorkout,
  STRETCH,
} from './support/workout'

test('what the trainer changes takes nothing of what was done without a connection', async ({
  page,
  context,
  signIn,
}) => {
  const [trainer, client] = [await signIn('trainer'), await signIn('client')]
  await startWorkout(page)
  const { programId, trainingDayId } = readIds(page)
  const program = await readBody<AssignedProgram>(trainer.get(`programs/${programId}`))
  const planned = program.trainingDays.find(({ id }) => id === trainingDayId)?.exercises
  const find = (name: string) => planned?.find(({ exerciseName }) => exerciseName === name)
  // A name that isn't in the plan gives a path ending in "undefined" instead of an error here, so
  // the constants must match the seeded exercise names exactly.
  const pathOf = (name: string) =>
    `programs/${programId}/days/${trainingDayId}/exercises/${find(name)?.id}`

  // Only the browser context is cut off. The trainer's two calls below still have to reach the
  // server, so that both changes are stored before the client's queued record arrives.
  await context.setOffline(true)
  await press(page, STRETCH, 'Выполнено')
  await expect(exercise(page, STRETCH)).toContainText('В очереди')
  // This is typed but not recorded, so the value exists only in the page when the exercise is
  // deleted.
  await field(page, BENCH, 'Подход 1, повторения').fill('9')
  const technique = { intensityTechniqueId: 0, individualSetPrescriptions: [] }
  // The spread keeps the rest of the current prescription, and the later keys override it with
  // five sets of 90 seconds.
  const longer = { ...find(STRETCH)?.prescription, sets: 5, holdSeconds: 90, ...technique }
  await trainer.put(`${pathOf(STRETCH)}/prescription`, longer)
  await trainer.delete(pathOf(BENCH))
  await context.setOffline(false)

  // There is no reload: the page has to find out about the deletion by itself once it is online
  // again, hence the long timeout.
  await expect(exercise(page, BENCH)).toContainText('Упражнения больше нет в программе', {
    timeout: 20_000,
  })
  await expect(field(page, BENCH, 'Подход 1, повторения')).toHaveValue('9')
  await press(page, BENCH, 'Выполнено')
  // The stretch counts as it was done, two sets of 30 seconds, although the plan now asks for five
  // of 90. toMatchObject compares array lengths, so five sets or a doubled record would fail,
  // while {} accepts any set.
  const hold = { holdSeconds: 30 }
  await expect
    .poll(() => readResults(page, client))
    .toMatchObject([{ sets: [hold, hold] }, { sets: [{ reps: 9 }, {}, {}, {}] }])
})

test('what is typed of a training day can be recorded when the trainer has removed the day', async ({
  page,
  signIn,
}) => {
  const [trainer, client] = [await signIn('trainer'), await signIn('client')]
  await startWorkout(page)
  const workout = readIds(page)
  await press(page, STRETCH, 'Выполнено')
  await field(page, BENCH, 'Подход 1, повторения').fill('9')
  await page.getByRole('link', { name: 'Назад' }).click()
  const goOn = page.getByRole('link', { name: 'Продолжить тренировку' })
  await expect(goOn).toBeVisible()
  await trainer.delete(`programs/${workout.programId}/days/${workout.trainingDayId}`)
  // The reload drops whatever the page held in memory, so the 9 expected below must have been kept
  // elsewhere.
  await page.reload()
  await goOn.click()
  await expect(field(page, BENCH, 'Подход 1, повторения')).toHaveValue('9')
  await page.getByRole('button', { name: 'Завершить' }).click()
  await expect(page.getByRole('heading', { name: 'Тренировка завершена!' })).toBeVisible()
  await expect
    .poll(() => readResults(page, client))
    .toMatchObject([{}, { sets: [{ reps: 9 }, {}, {}, {}] }])
})
