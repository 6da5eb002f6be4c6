/*
 * Plays workouts whose results are held up or contested: by an outage, a refusal, a page left too
 * soon, a second tab or a correction from another device. What the client enters must stay
 * available until the service has taken it or the client deletes it. Requests to `/_control` make
 * the service fail, the browser's offline mode cuts off the page, and separate sessions read the
 * results or act as the trainer. `trainThroughOutage` is shared by the browser test and the
 * shells, which open the workout first.
 */
import { expect, type APIRequestContext, type Page } from '@playwright/test'

import { emptySet } from '@/domain/workout'

import { Session } from './support/session'
import { SHELLS, test as inShell } from './support/shell'
import { test } from './support/signedIn'
import {
  beginToday,
  BENCH,
  CLIENT,
  exercise,
  field,
  press,
  PRESS,
  readIds,
  readResults,
  ROW,
  startWorkout,
} from './support/workout'

const DAY = 24 * 60 * 60 * 1000
const QUEUED = 'В очереди'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * Both parts go down together, so a page reloaded in the outage has to manage without either.
 */
const setOutage = (request: APIRequestContext, isOut: boolean) =>
  request.post('/_control/outage', { data: { api: isOut, identity: isOut } })

/** Call this on the workout's page. */
async function trainThroughOutage(page: Page, request: APIRequestContext, client: Session) {
  await setOutage(request, true)
  // Not marked as done yet, so this entry exists as a draft, which the reload below puts to the
  // test.
  await field(page, BENCH, 'Подход 1, повторения').fill('9')
  await press(page, BENCH, 'Заметка')
  await field(page, BENCH, 'Заметка').fill('Болело плечо')
  await page.reload()
  await expect(page.getByText('Черновик тренировки восстановлен')).toBeVisible()
  await expect(field(page, BENCH, 'Подход 1, повторения')).toHaveValue('9')
  await press(page, BENCH, 'Выполнено')
  await expect(exercise(page, BENCH)).toContainText(QUEUED)

  // The page is now a day ahead, yet what follows must join the same workout.
  await page.clock.setSystemTime(Date.now() + DAY)
  await field(page, ROW, 'Подход 1, повторения').fill('11')
  await press(page, PRESS, 'Пропуск')
  await expect(exercise(page, PRESS)).toContainText(QUEUED)
  await page.reload()
  for (const name of [BENCH, PRESS]) await expect(exercise(page, name)).toContainText(QUEUED)
  await expect(field(page, ROW, 'Подход 1, повторения')).toHaveValue('11')
  // Finishing works without a connection too and records ROW, which was filled in but not marked
  // as done. That is why ROW comes after PRESS in the results.
  await button(page, 'Завершить').click()
  await expect(page.getByText('Отличная работа')).toContainText(QUEUED)

  await setOutage(request, false)
  await page.reload()
  await expect
    .poll(() => readResults(page, client), { timeout: 20_000 })
    .toMatchObject([
      { status: 'Completed', note: 'Болело плечо', sets: [{ reps: 9 }, {}, {}, {}] },
      { status: 'Skipped' },
      { status: 'Completed', sets: [{ reps: 11 }, {}, {}, {}] },
    ])
  await expect(page.getByText(QUEUED)).toHaveCount(0)
}

test('a workout without a connection survives reloads and midnight', async ({ page, request }) => {
  const client = await Session.start(request, CLIENT)
  await startWorkout(page)
  await trainThroughOutage(page, request, client)
})

for (const platform of SHELLS) {
  inShell.describe(platform, () => {
    inShell.use({ platform })
    inShell('so it does in a shell', async ({ page, shell, request, signIn }) => {
      await shell.keepSignedIn(await signIn('client'))
      await shell.launch()
      await beginToday(page)
      await trainThroughOutage(page, request, await signIn('client'))
    })
  })
}

test('an exercise that is recorded as the page is left arrives all the same', async ({
  page,
  request,
}) => {
  const client = await Session.start(request, CLIENT)
  // Registered before the application's listeners, so that the page is left before its databases answer.
  await page.addInitScript(() =>
    addEventListener('pagehide', () =>
      document.querySelector<HTMLElement>('[data-pressed-last]')?.click(),
    ),
  )
  await startWorkout(page)
  await field(page, BENCH, 'Подход 1, повторения').fill('9')
  const done = exercise(page, BENCH).getByRole('button', { name: 'Выполнено', exact: true })
  // The listener above clicks whatever bears this attribute as the reload hides the page. The new
  // document has no such element, so nothing is pressed there.
  await done.evaluate((button) => button.toggleAttribute('data-pressed-last'))
  await page.reload()
  await expect(page.getByText('1/6')).toBeVisible()
  await expect
    .poll(() => readResults(page, client))
    .toMatchObject([{ status: 'Completed', sets: [{ reps: 9 }, {}, {}, {}] }])
})

test('two tabs share a workout', async ({ page, context, request }) => {
  const client = await Session.start(request, CLIENT)
  await startWorkout(page)
  // A page of the same context shares its storage, as a second tab does; one from a new context
  // would not.
  const other = await context.newPage()
  await other.goto(page.url())
  await field(page, BENCH, 'Подход 1, повторения').fill('9')
  await expect(field(other, BENCH, 'Подход 1, повторения')).toHaveValue('9')
  await field(other, ROW, 'Подход 1, повторения').fill('11')
  await press(page, BENCH, 'Выполнено')
  await expect(exercise(other, BENCH).getByRole('textbox')).toHaveCount(0)
  await expect(field(page, ROW, 'Подход 1, повторения')).toHaveValue('11')
  // ROW was typed in the other tab, and finishing here records it with those 11 repetitions.
  await button(page, 'Завершить').click()
  await expect(exercise(other, ROW).getByRole('textbox')).toHaveCount(0)
  await expect
    .poll(() => readResults(page, client))
    .toMatchObject([{ sets: [{ reps: 9 }, {}, {}, {}] }, { sets: [{ reps: 11 }, {}, {}, {}] }])
})

test('what was refused is found again on another day, changed and sent from its card', async ({
  page,
  request,
}) => {
  const client = await Session.start(request, CLIENT)
  await startWorkout(page)
  // `times: 1` refuses the first attempt and lets the corrected one through.
  await request.post('/_control/faults', {
    data: {
      method: 'POST',
      path: '/api/v1.0/my/workout-results',
      status: 400,
      body: { detail: 'Такого веса не бывает' },
      times: 1,
    },
  })
  const url = new URL(page.url())
  // Puts the workout on a past date, so that the refusal has to be found through the alert on the
  // start page.
  url.searchParams.set('date', '2021-03-01')
  await page.goto(url.href)
  await field(page, BENCH, 'Подход 1, вес, кг').fill('950')
  await press(page, BENCH, 'Выполнено')
  await expect(exercise(page, BENCH)).toContainText('Не отправлено')
  await page.goto('/c')
  await page.getByRole('alert').getByRole('link', { name: '1 мар. 2021' }).click()
  await press(page, BENCH, 'Изменить')
  await expect(exercise(page, BENCH)).toContainText('Такого веса не бывает')
  await field(page, BENCH, 'Подход 1, вес, кг').fill('95')
  await press(page, BENCH, 'Сохранить')
  await expect
    .poll(() => readResults(page, client))
    .toMatchObject([{ sets: [{ weight: 95 }, {}, {}, {}] }])
  await expect(exercise(page, BENCH)).not.toContainText(QUEUED)
})

test('a form that was open before covers nothing that another device has corrected', async ({
  page,
  signIn,
}) => {
  const trainer = await signIn('trainer')
  const client = await signIn('client')
  await startWorkout(page)
  await press(page, BENCH, 'Выполнено')
  await press(page, BENCH, 'Изменить')
  await field(page, BENCH, 'Подход 1, повторения').fill('5')
  const [result] = await readResults(page, client)
  const sets = [{ ...emptySet(1), weight: 60, reps: 3 }]
  await trainer.put(`workout-results/${result?.id}`, { sets })
  await page.reload()
  await expect(field(page, BENCH, 'Подход 1, повторения')).toHaveValue('5')
  await press(page, BENCH, 'Сохранить')
  // The form was opened before the trainer's change, so saving is refused: the draft still shows
  // 5, but the service keeps the trainer's single set of 3.
  await expect(exercise(page, BENCH)).toContainText('Результат уже изменён')
  expect(await readResults(page, client)).toMatchObject([{ sets: [{ reps: 3 }] }])
})

test('a correction that comes too late waits for its author, until its program is gone', async ({
  page,
  signIn,
}) => {
  const client = await signIn('client')
  const trainer = await signIn('trainer')
  await startWorkout(page)
  await press(page, BENCH, 'Выполнено')
  await press(page, BENCH, 'Изменить')
  await field(page, BENCH, 'Подход 1, повторения').fill('5')
  const [result] = await readResults(page, client)
  // Call this with the edit form open and filled in. The order matters: the correction is queued
  // offline, the trainer then changes the result, and once back online the queued correction meets
  // a newer version. The trainer's session is not part of the browser context, so offline mode
  // does not touch it.
  const correctMeanwhile = async (note: string) => {
    await page.context().setOffline(true)
    await press(page, BENCH, 'Сохранить')
    await expect(exercise(page, BENCH)).toContainText(QUEUED)
    await trainer.put(`workout-results/${result?.id}`, { note })
    await page.context().setOffline(false)
  }
  await correctMeanwhile('Тренер: хорошо')
  // A locator looks its element up anew at each use, so this one serves both rounds.
  const alert = page.getByRole('alert').filter({ hasText: 'Не отправлено: 1' })
  await expect(alert).toBeVisible()
  await press(page, BENCH, 'Изменить')
  await expect(exercise(page, BENCH)).toContainText('Результат уже изменён')
  await expect(field(page, BENCH, 'Подход 1, повторения')).toHaveValue('5')
  // The client has now been shown that the result changed, so saving again goes through and the
  // alert disappears.
  await press(page, BENCH, 'Сохранить')
  await expect
    .poll(() => readResults(page, client))
    .toMatchObject([{ sets: [{ reps: 5 }, {}, {}, {}] }])
  await expect(alert).toBeHidden()

  await press(page, BENCH, 'Изменить')
  await field(page, BENCH, 'Подход 1, повторения').fill('4')
  await correctMeanwhile('Тренер: отлично')
  await expect(alert).toBeVisible()
  // With the program gone the correction has nowhere to go; the alert outlasts the workout's page
  // and lets the client discard it.
  await trainer.delete(`programs/${readIds(page).programId}`)
  await page.reload()
  await expect(page.getByText('Тренировочный день не найден')).toBeVisible()
  await alert.getByRole('button', { name: 'Удалить' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Удалить' }).click()
  await expect(alert).toBeHidden()
  await page.getByRole('link', { name: 'Назад' }).click()
  await expect(page.getByText('Нет активной программы')).toBeVisible()
  // After the deletion no unfinished workout may be offered either.
  await expect(page.getByRole('link', { name: 'Продолжить тренировку' })).toBeHidden()
})
