import type { APIRequestContext, Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { signIn } from './support/signIn'

const CLIENT = 'client@palvano.test'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })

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

  await failOnce(request, 'POST', 'my/daily-steps')
  await button(page, /^(Записать шаги|Изменить запись)$/).click()
  const steps = page.getByLabel('Шаги за день')
  await expect(steps).toBeFocused()
  await steps.fill('8540')
  await button(page, 'Записать').click()
  await expect(page.getByText('Не удалось записать шаги')).toBeVisible()
  await expect(steps).toHaveValue('8540')
  await button(page, 'Записать').click()
  await expect(steps).toBeHidden()
  await expect(page.getByText('8 540 / 10 000')).toBeVisible()
  await expect(page.getByText('85%')).toBeVisible()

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

test('the next morning without a connection, the client sees what is known and trains', async ({
  page,
  request,
}) => {
  const programs = page.waitForResponse('**/api/v1.0/my/program')
  await signIn(page, CLIENT)
  await programs
  await button(page, 'Записать другой день').click()
  await expect(button(page, /упражнени/).first()).toBeVisible()

  await request.post('/_control/outage', { data: { api: true, identity: true } })
  await page.clock.setSystemTime(Date.now() + 24 * 60 * 60 * 1000)
  await page.reload()
  await expect(page.getByText('Показаны сохранённые данные')).toBeVisible()
  await expect(page.getByText(/^\d+,\d\sкг$/)).toBeVisible()
  await button(page, 'Начать тренировку').click()
  await expect(page).toHaveURL(/\/c\/workout\/[\w-]+\/[\w-]+\?date=/)
  await expect(button(page, 'Выполнено').first()).toBeVisible()
})
