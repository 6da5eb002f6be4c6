/*
 * Drives the trainer's start page and the pages it links to in a real browser. Each test signs in
 * for itself and then finds elements by role and Russian label, so a changed wording breaks a test
 * just as a changed behaviour does. Counts are read from the page before an action and compared
 * with the page afterwards, which spares the triage test a fixed number of signals. On a phone, a
 * client's signals have to be unfolded before their buttons can be pressed.
 */
import type { Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { signIn, skipTour } from './support/signIn'
import { waitUntilStored } from './support/stored'

const TRAINER = 'trainer@palvano.test'

/**
 * Without `exact`, Playwright takes a name as a case-insensitive substring, and a longer label
 * could match too.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

test('a trainer sees who needs them, and triages the signals', async ({ page, isMobile }) => {
  await signIn(page, TRAINER)
  await expect(page.getByRole('heading', { level: 1, name: /^Добр.*, Марина\.$/ })).toBeVisible()
  await expect(page.getByText(/^Сегодня: \d+ чек-/)).toBeVisible()
  const card = page.getByRole('region', { name: 'Требуют внимания' })
  // A card with "5 новых · 2 в работе" gives "5" and "2", and after one signal is taken up it has
  // to show 4 and 3. The checks below compare just the stem "новы", since its ending changes with
  // the number.
  const [, newCount = '', inWorkCount = ''] =
    /(\d+) новы[йх] · (\d+) в работе/.exec(await card.innerText()) ?? []

  const clients = card.getByRole('button', { name: /^Сигналы: / })
  if (isMobile) await clients.first().click()
  await button(page, 'В работу').first().click()
  await expect(page.getByText('Сигнал взят в работу')).toBeVisible()
  await expect(card).toContainText(`${Number(newCount) - 1} новы`)
  await expect(card).toContainText(`${Number(inWorkCount) + 1} в работе`)

  if (isMobile) await clients.last().click()
  await button(page, 'Отложить').last().click()
  const panel = page.getByRole('dialog', { name: 'Отложить' })
  await panel.getByRole('button', { name: 'Неделя' }).click()
  await panel.getByRole('textbox', { name: 'Заметка' }).fill('Вернуться после отпуска')
  // Looked up inside the panel, because the button that opened it has the same name.
  await panel.getByRole('button', { name: 'Отложить', exact: true }).click()
  await expect(page.getByText('Сигнал отложен')).toBeVisible()
  await expect(page).toHaveURL('/') // the buttons don't trigger the link below them
})

test('a trainer finds a client at risk by the status of the signal', async ({ page, isMobile }) => {
  await signIn(page, TRAINER)
  await page.getByRole('link', { name: 'Открыть список всех клиентов с риском' }).click()
  await button(page, 'В работе').click()
  const client = page.getByRole('listitem').filter({ hasText: /Кристина Лебедева.*В работе/ })
  if (isMobile) await client.getByRole('button', { name: /^Сигналы: / }).click()
  await expect(client).toContainText('Позвонить в пятницу')
  await client.getByRole('link', { name: 'Открыть карточку: Кристина Лебедева' }).click()
  await expect(page).toHaveURL(/\/clients\/[\w-]+\/overview$/)
  await page.goBack()
  await expect(page.getByRole('heading', { level: 1, name: 'Клиенты с риском' })).toBeVisible()
})

test('an outage leaves the last summary on the page, until there is a new one', async ({
  page,
  request,
}) => {
  // Has to come before the page loads, so that the page's timers run on the clock that is moved
  // forward below.
  await page.clock.install()
  await signIn(page, TRAINER)
  const card = page.getByRole('region', { name: 'Требуют внимания' })
  await expect(card).toBeVisible()
  // The reload during the outage can show the summary only if it was stored before.
  await waitUntilStored(page, '"dashboard"')
  await request.post('/_control/outage', { data: { api: true } })
  await page.reload()
  await expect(card).toBeVisible()
  await page.clock.fastForward(60_000)
  const saved = page.getByText('Показаны сохранённые данные.')
  await expect(saved).toBeVisible()
  await request.post('/_control/outage', { data: { api: false } })
  // The clock runs on by itself after the jump, so this waits in real time for the page to find
  // the service again.
  await expect(saved).toBeHidden({ timeout: 15_000 })
  await expect(card).toBeVisible()
})

test('a new trainer waits for the demo client, and can look at all of their card', async ({
  page,
}) => {
  await signIn(page, 'new@palvano.test')
  await button(page, 'Даю согласие').click()
  await skipTour(page)
  await expect(page.getByText('Сегодня всё проверено.')).toBeVisible()
  await page.getByRole('link', { name: 'Открыть карточку демо' }).click()
  await expect(page).toHaveURL(/\/clients\/[\w-]+\/overview$/)
  await page.getByRole('link', { name: 'Прогресс', exact: true }).click()
  await expect(page.getByRole('button', { name: /^Открыть фото/ }).first()).toBeVisible()
  const changes = page.getByRole('main').getByRole('button', {
    name: /^(Записать|Назначить|Изменить|Удалить|Загрузить)/,
  })
  // A count of zero would also hold on a page that is still loading, which is why a photo is
  // awaited first.
  await expect(changes).toHaveCount(0)
})

test('the catalogue of signals is read from its contents', async ({ page }) => {
  await signIn(page, TRAINER)
  await page.getByRole('link', { name: 'Что значат эти сигналы' }).click()
  const signal = page.getByRole('heading', { level: 2, name: 'Нет фото' })
  await expect(signal).not.toBeInViewport()
  await page.getByRole('link', { name: '09 Нет фото' }).click()
  await expect(signal).toBeInViewport()
  await page.reload()
  await expect(signal).toBeInViewport()
})
