/*
 * Plays two workouts on one phone during an outage, the trainer's own and a client's, and checks
 * that both reach the server afterwards. Programs are read through API sessions first, because
 * nothing can be read once the outage starts. The page then has to keep typed values over reloads,
 * queue finished exercises and lead back through the rest timer. When the outage ends, `readToday`
 * polls the stored results, and the last part leaves feedback on the trainer's own workout.
 */
import type { Page } from '@playwright/test'

import type { AssignedProgram, SelfTrainingProgram } from '@/domain/program'
import type { WorkoutResult } from '@/domain/workout'

import { readBody } from './support/answers'
import { expect } from './support/journey'
import type { Session } from './support/session'
import { test } from './support/signedIn'
import { signIn as openAs } from './support/signIn'
import { press } from './support/workout'

/**
 * String names match as substrings here. The patterns with `^` are needed where a word also occurs
 * inside another label: 'Толкай' is part of 'Результаты: Толкай'.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })
/**
 * `exercise` is the zero-based position of the exercise on the page, so 0 is the first one.
 */
const field = (page: Page, exercise: number, label: string) =>
  page.getByRole('article').nth(exercise).getByLabel(label)
const nameOf = (page: Page, exercise: number) =>
  page.getByRole('article').nth(exercise).getByRole('heading').innerText()

/** Today's stored results. */
async function readToday(
  person: Session,
  area: string,
  { id: programId, trainingDays }: Pick<AssignedProgram, 'id' | 'trainingDays'>,
): Promise<WorkoutResult[]> {
  // The address takes one training day, so each day is asked for separately. `Promise.all` keeps
  // the order of the days, and the flattened results follow it.
  const lists = trainingDays.map(({ id: trainingDayId }) => {
    const day = new URLSearchParams({ programId, trainingDayId })
    return readBody<WorkoutResult[]>(person.get(`${area}/workout-results/day-results?${day}`))
  })
  // 'sv' gives YYYY-MM-DD, which is compared with `recordedDate` as text. The time zone fixes
  // which day counts as today.
  const today = new Date().toLocaleDateString('sv', { timeZone: 'Europe/Moscow' })
  return (await Promise.all(lists)).flat().filter(({ recordedDate }) => recordedDate === today)
}

test('a trainer trains between two clients, without a network', async ({
  page,
  request,
  signIn,
  isMobile,
}) => {
  test.skip(!isMobile, 'they have their phone with them')
  const trainer = await signIn('trainer')
  const client = await signIn('client')
  const own = await readBody<SelfTrainingProgram>(trainer.get('my-training'))
  // The two defaults let the destructuring pass when no program is active; `annasId` is then an
  // empty string.
  const [{ id: annasId = '' } = {}] = (
    await readBody<AssignedProgram[]>(client.get('my/program'))
  ).filter(({ status }) => status === 'Active')
  const annas = await readBody<AssignedProgram>(client.get(`my/program/${annasId}`))

  await openAs(page, 'trainer@palvano.test')
  await button(page, 'Ещё').click()
  await page.getByRole('link', { name: 'Моя тренировка' }).click()
  await button(page, /^Толкай/).click()
  await button(page, 'Разгрузочная').click()
  // The word is cut before its ending, so its different case forms are caught too.
  await expect(page.getByRole('alertdialog')).not.toContainText('уведомлени')
  await button(page, 'Другое').click()
  await expect(page.getByText('веса снижены на 20%.')).toBeVisible()
  // The deload has already lowered the weights; 51 replaces the suggested value and marks the
  // first exercise in the checks below.
  await field(page, 0, 'Подход 1, вес, кг').fill('51')
  // The names are kept because the client's workout is opened in between; `second` later proves
  // that the timer led back to the right one.
  const [first, second] = [await nameOf(page, 0), await nameOf(page, 1)]

  await request.post('/_control/outage', { data: { api: true, identity: true } })
  // The outage stops the API and the sign-in service but not the static files, so the page can
  // load again. The 51 can then come only from what the device kept.
  await page.reload()
  await expect(field(page, 0, 'Подход 1, вес, кг')).toHaveValue('51')
  await press(page, first, 'Выполнено')
  await expect(page.getByRole('article').first()).toContainText('В очереди')
  // This exercise is filled in but not marked as done, which leaves it to the finishing of the
  // workout.
  await field(page, 1, 'Подход 1, вес, кг').fill('22')
  // The timer is started in the trainer's own workout, so that there is a way back to it from the
  // client's.
  await button(page, /^Запустить отдых/)
    .first()
    .click()
  await page.getByRole('link', { name: 'Назад к программе' }).click()
  await expect(button(page, /^Толкай/)).toContainText(/Записано сегодня.*В очереди/)

  await page.getByRole('link', { name: 'Запись', exact: true }).click()
  await page
    .getByRole('article')
    .filter({ hasText: 'Анна Ковалёва' })
    .getByRole('button', { name: /^Записать/ })
    .filter({ visible: true })
    .click()
  // In the client's workout 77 is marked as done, while 66 stays a draft that must survive the
  // reload.
  await field(page, 0, 'Подход 1, вес, кг').fill('77')
  await press(page, await nameOf(page, 0), 'Выполнено')
  await field(page, 1, 'Подход 1, вес, кг').fill('66')
  await page.reload()
  await expect(field(page, 1, 'Подход 1, вес, кг')).toHaveValue('66')

  // The rest timer leads back to its workout.
  await button(page, 'Вернуться к тренировке').click()
  await expect(page.getByRole('heading', { name: second })).toBeVisible()
  await expect(field(page, 1, 'Подход 1, вес, кг')).toHaveValue('22')
  // Finishing also records the second exercise: its 22 was never confirmed with 'Выполнено', yet
  // it is expected among the stored results.
  await button(page, 'Завершить').click()
  await expect(page.getByRole('heading', { name: 'Тренировка завершена!' })).toBeVisible()
  await expect(page.getByRole('timer', { name: 'Таймер отдыха' })).toBeHidden()
  await button(page, 'Вернуться к программе').click()

  // Nothing is pressed after the network returns, so the queue has to be sent by the page itself,
  // which is why the poll below waits up to 30 seconds.
  await request.post('/_control/outage', { data: { api: false, identity: false } })
  await expect
    .poll(() => readToday(trainer, 'my-training', own), { timeout: 30_000 })
    .toMatchObject([
      { isDeload: true, sets: [{ weight: 51 }, {}, {}, {}] },
      { isDeload: true, sets: [{ weight: 22 }, {}, {}] },
    ])
  // One result is expected: the confirmed 77 was sent, and the draft 66 was not, since this
  // workout was never finished.
  await expect
    .poll(() => readToday(client, 'my', annas))
    .toMatchObject([{ sets: [{ weight: 77 }, {}, {}, {}] }])
  await button(page, 'Результаты: Толкай').click()
  // The 2 in '2/5' agrees with the two results found on the server.
  await expect(page.getByRole('dialog')).toContainText('2/5')
  await expect(page.getByRole('dialog')).toContainText('Разгрузка · Другое')
  // Trainers can note for themselves what to watch, also when the answer is lost.
  await request.post('/_control/faults', { data: { path: '*/feedback', drop: 'after', times: 1 } })
  await page.getByLabel('Фидбек').first().fill('Держать локти ближе')
  await button(page, 'Отправить фидбек').click()
  // The server keeps the feedback though its answer is dropped, and the page must still report
  // success.
  await expect(page.getByText('Фидбек отправлен')).toBeVisible()
  await expect(page.getByRole('dialog').getByText('Держать локти ближе')).toBeVisible()
  await page.keyboard.press('Escape')
  await page.getByRole('link', { name: 'Главная' }).click()
  // Waiting for this text first ensures that the list has loaded; otherwise the check for absence
  // below could pass on an empty page.
  await expect(page.getByRole('main')).toContainText('Ждут проверки')
  await expect(page.getByRole('main')).not.toContainText('Толкай')
})
