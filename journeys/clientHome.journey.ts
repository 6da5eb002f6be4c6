/*
 * Drives the client's home screen in a browser: recording steps and weight, starting a workout,
 * and showing what is known while the service cannot be reached. Trouble is arranged beside the
 * page, as a single failed answer through failOnce or as an outage. The tests then check that home
 * keeps what was typed or recorded, and that it neither loses nor repeats a workout once the queue
 * has been sent. Exercises are recorded through the shared workout helpers.
 */
import type { APIRequestContext, Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { signIn } from './support/signIn'
import {
  BENCH,
  CURLS,
  exercise,
  press,
  PRESS,
  ROW,
  startWorkout,
  STRETCH,
  TRICEPS,
} from './support/workout'

const CLIENT = 'client@palvano.test'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })

/**
 * Fails one matching request with status 500; the next one goes through, so a test can simply try
 * again.
 */
const failOnce = (request: APIRequestContext, method: string, path: string) =>
  request.post('/_control/faults', {
    data: { method, path: `/api/v1.0/${path}`, status: 500, times: 1 },
  })

test('a client records steps and weight, also when the service stumbles', async ({
  page,
  request,
}) => {
  await signIn(page, CLIENT)
  await expect(page.getByRole('heading', { level: 1, name: /^Добр.*, Анна!$/ })).toBeVisible()

  // The first saving fails and must leave the form open with its number, so that the second press
  // sends it without retyping.
  await failOnce(request, 'POST', 'my/daily-steps')
  // The label depends on whether steps were already recorded for the day, so both are accepted.
  await button(page, /^(Записать шаги|Изменить запись)$/).click()
  const steps = page.getByLabel('Шаги за день')
  await expect(steps).toBeFocused()
  await steps.fill('8540')
  await button(page, 'Записать').click()
  await expect(page.getByText('Не удалось записать шаги')).toBeVisible()
  await expect(steps).toHaveValue('8540')
  await button(page, 'Записать').click()
  await expect(steps).toBeHidden()
  // 8540 of 10000 is 85.4%, which is shown as 85%.
  await expect(page.getByText('8 540 / 10 000')).toBeVisible()
  await expect(page.getByText('85%')).toBeVisible()

  // Here the recording succeeds and the reading of the dashboard after it fails. The new weight
  // must appear all the same, among data that the page declares to be saved ones.
  await failOnce(request, 'GET', 'my/dashboard')
  await button(page, 'Записать вес').click()
  await page.getByLabel('Вес, кг').pressSequentially('61,7')
  await page.keyboard.press('Enter')
  await expect(page.getByText('Вес записан')).toBeVisible()
  await expect(page.getByText('Показаны сохранённые данные')).toBeVisible()
  await expect(page.getByText('61,7 кг')).toBeVisible()

  await page.reload()
  await expect(page.getByText('61,7 кг')).toBeVisible()
  await expect(button(page, 'Изменить запись')).toBeVisible()
})

test("a client starts today's workout or another day of the program", async ({ page }) => {
  await signIn(page, CLIENT)
  await button(page, 'Начать тренировку').click()
  await expect(page).toHaveURL(/\/c\/workout\/[\w-]+\/[\w-]+\?date=/)
  // Kept for the comparison at the end, because both workouts have addresses of the same form and
  // the pattern alone cannot tell them apart.
  const todaysWorkout = page.url()
  await page.goBack()

  await button(page, 'Записать другой день').click()
  const days = page.getByRole('dialog', { name: 'Выберите тренировку' })
  await days
    .getByRole('button', { name: /упражнени/ })
    .last()
    .click()
  await expect(page).toHaveURL(/\/c\/workout\/[\w-]+\/[\w-]+\?date=/)
  expect(page.url()).not.toBe(todaysWorkout)
})

test('home knows what was recorded without a connection, and when it has arrived', async ({
  page,
  request,
}) => {
  await startWorkout(page)
  await request.post('/_control/outage', { data: { api: true, identity: true } })
  await press(page, BENCH, 'Выполнено')
  await expect(exercise(page, BENCH)).toContainText('В очереди')
  await page.goto('/c')
  // The mark of today is read by its accessible name, which must already say recorded while the
  // exercise is still in the queue.
  const today = page.locator('[aria-current="date"]').getByRole('img')
  const streak = page.getByTitle('Тренировки подряд')
  await expect(today).toHaveAccessibleName('Тренировка записана')
  // The streak as shown before anything was sent. It must read the same afterwards, as it would
  // not if the workout were counted a second time.
  const count = await streak.textContent()
  await button(page, 'Начать тренировку').click()
  for (const name of [ROW, PRESS, CURLS, TRICEPS, STRETCH]) await press(page, name, 'Выполнено')
  await button(page, 'Завершить').click()
  await expect(page.getByText('Отличная работа')).toBeVisible()
  await page.goto('/c')
  await expect(page.getByText('Уже записана')).toBeVisible()

  // New dashboard data arrive late. Until then, the recorded workout must not be offered again.
  await request.post('/_control/faults', {
    data: { path: '/api/v1.0/my/dashboard', delayMs: 2000 },
  })
  // Set up before the outage ends, so that the late answer cannot be missed.
  const told = page.waitForResponse('**/api/v1.0/my/dashboard')
  let wasOffered = false
  // Watches for the button during the whole exchange, since a short flash would escape a check
  // made at the end. A timeout of 0 means no limit, and the promise is not awaited because the
  // button is expected not to appear.
  const offer = button(page, 'Начать тренировку').waitFor({ timeout: 0 })
  offer.then(
    () => (wasOffered = true),
    () => undefined, // the test has ended, and closed the page
  )
  await request.post('/_control/outage', { data: { api: false, identity: false } })
  await told
  await expect(page.getByText('В очереди')).toHaveCount(0)
  await expect(page.getByText('Уже записана')).toBeVisible()
  await expect(streak).toHaveText(count ?? '')
  expect(wasOffered).toBe(false)
})

test('the next morning without a connection, the client sees what is known and trains', async ({
  page,
  request,
}) => {
  // Registered before signing in, as the answer may come during it. The programs must have arrived
  // before the outage, or there would be nothing to train from the next morning.
  const programs = page.waitForResponse('**/api/v1.0/my/program')
  await signIn(page, CLIENT)
  await programs
  await button(page, 'Записать другой день').click()
  await expect(button(page, /упражнени/).first()).toBeVisible()

  await request.post('/_control/outage', { data: { api: true, identity: true } })
  // Moves the clock of the page ahead by 24 hours, so that the reload finds a new day. The clock
  // of the service is not touched.
  await page.clock.setSystemTime(Date.now() + 24 * 60 * 60 * 1000)
  await page.reload()
  await expect(page.getByText('Показаны сохранённые данные')).toBeVisible()
  // Matches a weight such as 61,7 кг. \s also accepts a non-breaking space before the unit.
  await expect(page.getByText(/^\d+,\d\sкг$/)).toBeVisible()
  await button(page, 'Начать тренировку').click()
  await expect(page).toHaveURL(/\/c\/workout\/[\w-]+\/[\w-]+\?date=/)
  await expect(button(page, 'Выполнено').first()).toBeVisible()
})
