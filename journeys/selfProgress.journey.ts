/*
 * Follows a trainer on a phone through the progress sections of their own training: weight,
 * girths, mobility and strength. Faults are planted just before the request they should hit, to
 * see a failed load retried and a lost answer recovered. The last part records a workout and
 * returns to the progress pages, where the stretch must have changed and the new squat weight must
 * appear.
 */
import type { Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { signIn } from './support/signIn'
import { press } from './support/workout'

const SQUATS = 'Приседания со штангой'
const STRETCH = 'Поза ребёнка'

/**
 * The link 'Прогресс' has to be on the current page, so callers go back to the program first.
 */
const open = async (page: Page, section: string): Promise<void> => {
  await page.getByRole('link', { name: 'Прогресс' }).click()
  await page.getByRole('button', { name: section, exact: true }).click()
}

test('a trainer follows their own weight, girths and training', async ({
  page,
  request,
  isMobile,
}) => {
  test.skip(!isMobile, 'they have their phone with them')
  // A fault strikes once unless told otherwise. The default path covers the whole progress area,
  // and a caller's own `path` replaces it because `fault` is spread last.
  const fail = (fault: object) =>
    request.post('/_control/faults', {
      data: { path: '/api/v1.0/my-training/progress/*', times: 1, ...fault },
    })
  await signIn(page, 'trainer@palvano.test')
  await page.getByRole('button', { name: 'Ещё' }).click()
  await page.getByRole('link', { name: 'Моя тренировка' }).click()
  // Planted before the section is opened, so the first load fails. The fault is then used up, and
  // the retry succeeds without clearing anything.
  await fail({ method: 'GET', path: '/api/v1.0/my-training/progress/body-weights', status: 500 })
  await open(page, 'Вес')
  const failure = page.getByRole('alert').filter({ hasText: 'Не удалось загрузить историю веса' })
  await failure.getByRole('button', { name: 'Повторить' }).click()
  const chart = page.getByRole('img', { name: /^График веса/ })
  await expect(chart).toBeVisible()
  const weight = page.getByLabel('Записать вес, кг')
  await weight.fill('59,3')
  await weight.press('Enter')
  await expect(page.getByText('Вес записан')).toBeVisible()
  // The weight is typed with a comma and comes back with a point: '59,3' becomes 59.3. The `$`
  // requires the new value to end the chart's name.
  await expect(chart).toHaveAccessibleName(/59\.3\s*кг$/)

  await page.getByRole('button', { name: 'Замеры', exact: true }).click()
  await page.getByLabel('Талия, см').fill('68,4')
  await fail({ method: 'POST', drop: 'after' })
  // Enter in the shoulders field submits the form with the waist value. The server stores it and
  // the answer is lost, yet the page must report success and show 68.4 in one place.
  await page.getByLabel('Плечи, см').press('Enter')
  await expect(page.getByText('Замеры записаны')).toBeVisible()
  await expect(page.getByText('68.4')).toBeVisible()
  await expect(page.getByText('Ошибка записи замеров')).toBeHidden()

  await page.getByRole('button', { name: 'Мобильность', exact: true }).click()
  const stretch = page.getByRole('listitem').filter({ hasText: STRETCH })
  // The text is kept for comparison after the workout. `stretch` itself is a locator, so it is
  // resolved anew when the section is opened again.
  const before = await stretch.innerText()
  await page.getByRole('link', { name: 'Назад' }).click()
  await page.getByRole('button', { name: /^Ноги/ }).click()
  // 151 serves as a marker: it is entered here and looked for under 'Сила' at the end.
  await page.getByLabel('Подход 1, вес, кг').first().fill('151')
  await press(page, SQUATS, 'Выполнено')
  await press(page, STRETCH, 'Выполнено')
  await page.getByRole('link', { name: 'Назад к программе' }).click()
  await open(page, 'Мобильность')
  await expect(stretch).not.toHaveText(before)
  await page.getByRole('button', { name: 'Сила', exact: true }).click()
  await expect(page.getByText('151')).toBeVisible()
})
