/*
 * Takes a trainer through a client's progress page in a real browser: the daily step target, the
 * weight and the photos. Both tests enter through openProgress and then work on the page as a user
 * would. Failures are arranged through the service's control address before the action that should
 * meet them, and each is limited to one request, so a second try can succeed. The same control
 * address later tells which requests were received.
 */
import type { Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { signIn } from './support/signIn'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

/**
 * Reaches the page by the keyboard search rather than by address. The result is looked up inside
 * the clients region, because the same name may also appear elsewhere on the page, and a click
 * needs a single match.
 */
async function openProgress(page: Page): Promise<void> {
  await signIn(page, 'trainer@palvano.test')
  await page.keyboard.press('Control+k')
  await page.getByRole('textbox', { name: 'Поиск' }).fill('Ковалёва')
  await page
    .getByRole('region', { name: 'Клиенты' })
    .getByRole('button', { name: 'Ковалёва' })
    .click()
  await page
    .getByRole('navigation', { name: 'Разделы клиента' })
    .getByRole('link', { name: 'Прогресс' })
    .click()
}

test('a trainer sets the steps of a day, and the client finds them at home', async ({
  page,
  request,
  browser,
}) => {
  const path = '/api/v1.0/clients/*/daily-target'
  // Has to be set before the page is opened, as the first load is the one that must fail. The star
  // stands for the client's id.
  await request.post('/_control/faults', { data: { method: 'GET', path, status: 500, times: 1 } })
  await openProgress(page)
  await expect(page.getByText('Не удалось загрузить цель и шаги')).toBeVisible()
  // A target that failed to load must not be shown as one that was never set, so the offer to
  // assign one stays away.
  await expect(button(page, 'Назначить цель')).toBeHidden()
  await page.getByRole('alert').getByRole('button', { name: 'Повторить' }).click()

  await button(page, 'Изменить').click()
  const steps = page.getByLabel('Целевое количество шагов')
  // 99 is just below the lower limit of 100. The next value has a space between the thousands and
  // must be read as 12500.
  await steps.fill('99')
  await page.keyboard.press('Enter')
  await expect(page.getByText('Цель должна быть от 100 до 100000 шагов')).toBeVisible()
  await steps.fill('12 500')
  await request.post('/_control/faults', { data: { method: 'PUT', path, status: 500, times: 1 } })
  await page.keyboard.press('Enter')
  await expect(page.getByText('Не удалось сохранить цель')).toBeVisible()
  // Nothing is typed again after the failed save, so success here shows that the field kept its
  // value. Pressing on the locator focuses the field first.
  await steps.press('Enter')
  await expect(page.getByText('Цель обновлена')).toBeVisible()
  await expect(steps).toBeHidden()
  // \s also matches a non-breaking space, which number formatting may put between the thousands.
  await expect(page.getByText(/^12\s500\s*шагов$/)).toBeVisible()

  // A separate context has its own cookies, so the client can sign in while the trainer stays
  // signed in on the first page.
  const context = await browser.newContext({ baseURL: new URL(page.url()).origin })
  const home = await context.newPage()
  await signIn(home, 'client@palvano.test')
  await expect(home.getByText(/\/ 12\s500/)).toBeVisible()
  await context.close()

  await button(page, 'Удалить цель').click()
  await button(page, 'Подтвердить').click()
  await expect(page.getByText('Цель удалена')).toBeVisible()
  await expect(button(page, 'Назначить цель')).toBeVisible()
})

test('a trainer records a weight, and a photo whose answer is lost once only', async ({
  page,
  request,
}) => {
  await openProgress(page)
  await button(page, 'Записать вес').click()
  const weight = page.getByLabel('Вес (кг)')
  // 500,1 is just over the limit, and a comma is accepted as the decimal sign: 61,3 is later shown
  // as 61.3.
  await weight.fill('500,1')
  await page.keyboard.press('Enter')
  await expect(page.getByText('Введите вес больше 0 и не больше 500 кг')).toBeVisible()
  await weight.fill('61,3')
  await page.keyboard.press('Enter')
  await expect(page.getByText('Вес записан')).toBeVisible()
  await expect(
    page
      .getByRole('main')
      .getByText(/^61\.3\s*кг$/)
      .first(),
  ).toBeVisible()

  const photos = page.getByRole('img', { name: /^Сбоку/ }).or(page.getByText('Сбоку'))
  await expect(photos.first()).toBeVisible()
  await button(page, 'Загрузить').click()
  const dialog = page.getByRole('dialog', { name: 'Загрузить фото' })
  // The wait starts before the click and is awaited after it; started later, it could miss the
  // event.
  const chooser = page.waitForEvent('filechooser')
  await button(page, 'Выберите фото').click()
  await (await chooser).setFiles('service/files/labels/front.png')
  await expect(dialog.getByRole('img', { name: 'Выбранное фото' })).toBeVisible()

  const path = '/api/v1.0/photos'
  const post = { method: 'POST', path, times: 1 }
  // Both faults are for the same POST: one answers with status 500, the other cuts the connection
  // after the request was handled. The first press must report a failure and the second must end
  // in success although one answer is lost.
  await request.post('/_control/faults', { data: { ...post, status: 500 } })
  await request.post('/_control/faults', { data: { ...post, drop: 'after' } })
  await dialog.getByRole('button', { name: 'Загрузить' }).click()
  await expect(page.getByText('Не удалось сохранить фото')).toBeVisible()
  await dialog.getByRole('button', { name: 'Загрузить' }).click()
  await expect(page.getByText('Фото загружено')).toBeVisible()
  await expect(dialog).toBeHidden()

  const sent = async (address: string) =>
    (await request.get(`/_control/requests?path=${address}`)).json()
  const saved = (await sent(path)).filter(({ method }: { method: string }) => method === 'POST')
  // Two presses, two POSTs: the lost answer must not cause a third. The single distinct url shows
  // that the retry named the same stored picture.
  expect(saved).toHaveLength(2)
  expect(new Set(saved.map(({ body }: { body: { url: string } }) => body.url)).size).toBe(1)
})
