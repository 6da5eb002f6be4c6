/*
 * Opens the recorded results of a training day from the program page, at first while the service
 * fails and then once it answers again. `recordToday` prepares a result and names the program, day
 * and exercise to look for.
 */
import { expect, test } from './support/journey'
import { recordToday } from './support/recordToday'
import { signIn } from './support/signIn'

test('a trainer looks up from the program how a day went, once the service answers', async ({
  page,
  request,
}) => {
  const { program, day, exerciseName } = await recordToday(request)
  await signIn(page, 'trainer@palvano.test')
  await page.goto(`/clients/${program.clientId}/program`)
  // Both requests fail until the faults are deleted, whatever their method.
  for (const path of ['workout-results/day-*', 'programs/*/results']) {
    await request.post('/_control/faults', { data: { path: `/api/v1.0/${path}`, status: 500 } })
  }
  await page.getByRole('button', { name: 'Результаты тренировочного дня' }).click()
  const results = page.getByRole('dialog', { name: `Результаты: ${day.name}` })
  const retry = results.getByRole('button', { name: 'Повторить' })
  await expect(retry).toBeVisible()
  // A failure mustn't look like a day without workouts.
  await expect(results.getByText('Нет записанных тренировок')).toBeHidden()
  await request.delete('/_control/faults')
  await retry.click()
  await expect(retry).toBeHidden()
  const exercise = results.getByRole('listitem').filter({ hasText: exerciseName })
  // The label and the note are separate elements, so their texts join without a space.
  await expect(exercise).toContainText('Заметка клиентаПошло легко')
  await page.keyboard.press('Escape')

  // The second day is opened from its menu, and mustn't show the note recorded for the other day.
  const [, next] = program.trainingDays
  await page.getByRole('button', { name: `Действия с днём ${next?.name}` }).click()
  await page.getByRole('menuitem', { name: 'Результаты' }).click()
  await expect(page.getByRole('dialog')).toContainText(`Результаты: ${next?.name}`)
  await expect(page.getByRole('dialog').getByText('Заметка клиента')).toBeHidden()
})
