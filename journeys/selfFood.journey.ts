/*
 * Takes a trainer through a nutrition plan and a food diary of their own, from consent to a total
 * for the whole day, and then lets another trainer sign in on the same browser. Faults set along
 * the way drop answers or delay them, to show that repeated requests do no harm and that changes
 * appear without waiting for the service.
 */
import type { Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { signIn, signOut, skipTour } from './support/signIn'

const DIARY = '/api/v2.0/my-training/food-diary'
const PLAN = '/api/v1.0/my-training/nutrition'

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true })
const food = (page: Page, name: string) =>
  page.getByRole('main').getByRole('listitem').filter({ hasText: name })

async function openDiary(page: Page): Promise<void> {
  await page.getByRole('navigation').getByRole('button', { name: 'Ещё' }).click()
  await page.getByRole('link', { name: 'Моё питание' }).click()
}

test('a trainer eats by a plan of their own, with more on training days', async ({
  page,
  request,
  isMobile,
}) => {
  test.skip(!isMobile, 'desktops differ only in what the diary shares with that of clients')
  const setFault = (method: string, path: string, fault: object) =>
    request.post('/_control/faults', { data: { method, path, ...fault } })
  // Answers the claim for announcements with nothing, so that none gets in the way of the steps.
  await page.route('**/in-app-announcements/claim?*', (route) => route.fulfill({ status: 204 }))
  await signIn(page, 'trainer2@palvano.test')
  await skipTour(page)
  await openDiary(page)
  await button(page, 'Даю согласие').click()
  await expect(page.getByText('Без цели по калориям')).toBeVisible()
  await page.getByRole('link', { name: 'Задать' }).click()

  // The service acts on the request but its answer is lost. A repeat then meets a plan that
  // already exists, and the page must still report success.
  await setFault('POST', PLAN, { drop: 'after', times: 1 })
  await button(page, 'Создать план питания').click()
  await page.getByLabel('Калории (ккал)').fill('2200')
  await page.keyboard.press('Enter')
  await expect(page.getByText('План питания создан')).toBeVisible()

  // Changes are visible before the day was read again.
  await setFault('GET', `${DIARY}/day/*`, { delayMs: 3000 })
  await button(page, 'Редактировать макросы').click()
  await page.getByText('Разные КБЖУ в тренировочные дни').click()
  await button(page, 'Из дня отдыха +15%').click()
  await button(page, 'Сохранить').click()
  await expect(page.getByText('Макросы обновлены')).toBeVisible()
  await page.getByRole('link', { name: 'Открыть дневник питания' }).click()
  await expect(page.getByText('Цель 2 200 ккал')).toBeVisible({ timeout: 2000 })
  await button(page, 'Тренировка').click()
  // 15% on top of 2200 is 330, which makes 2530 for a training day.
  await expect(page.getByText('Цель 2 530 ккал')).toBeVisible({ timeout: 2000 })
  await request.delete('/_control/faults')

  // Loses the answer to an entry that was stored, so that the page has to send it again.
  await setFault('POST', `${DIARY}/entries`, { drop: 'after', times: 1 })
  await button(page, 'Добавить в завтрак').click()
  await page.getByRole('searchbox').fill('Банан')
  await button(page, /^Банан/)
    .first()
    .click()
  await page
    .getByRole('dialog', { name: 'Банан' })
    .getByRole('button', { name: 'Добавить' })
    .click()
  await expect(page.getByText(/^Добавлено: Банан/)).toBeVisible()
  await page.reload()
  // One banana after the reload: the repeated request added no second entry.
  await expect(food(page, 'Банан')).toHaveCount(1)
  await expect(page.getByText('Цель 2 530 ккал')).toBeVisible()

  await page.getByRole('link', { name: 'План питания' }).click()
  await button(page, 'Как я веду дневник').click()
  // Changes the diary from meals to one total for the day, which is what "Внести" below fills in.
  await page.getByRole('radio', { name: 'Общий калораж за день' }).check()
  await button(page, 'Сохранить').click()
  await expect(page.getByRole('dialog')).toBeHidden()
  await page.goBack()
  await button(page, 'Внести').click()
  await page.getByLabel('Калории, ккал').fill('1900')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('region', { name: 'Итог за день' })).toContainText('1 900 ккал')

  await signOut(page)
  await signIn(page, 'trainer@palvano.test')
  await openDiary(page)
  // The next trainer sees their own target and a diary by meals, with nothing left over from the
  // one who signed out.
  await expect(page.getByText('Цель 2 050 ккал')).toBeVisible()
  await expect(button(page, 'Добавить в завтрак')).toBeVisible()
})
