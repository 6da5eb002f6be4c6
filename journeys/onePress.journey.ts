/*
 * Guards against one intention being carried out twice, through a slow screen or a double click.
 * Slowness is created by holding back scripts or delaying an answer, and the control is then
 * checked for being disabled. For double clicks, clickTwice lets the first click take effect
 * before the second lands on whatever has moved under the pointer. Results are counted in stored
 * data, rows or logged requests.
 */
import type { Locator, Page } from '@playwright/test'

import type { CheckinTemplateSummary } from '@/domain/checkin'
import type { ProgramTemplate } from '@/domain/program'

import { readBody } from './support/answers'
import { expect } from './support/journey'
import { test } from './support/signedIn'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

/** A double click whose second half meets what is there when `first` has been done. */
async function clickTwice(page: Page, control: Locator, first: () => Promise<void>): Promise<void> {
  // This leaves the pointer over the control. The mouse is not moved afterwards, so the second
  // press hits the same spot, not the same element.
  await control.click()
  await first()
  // A click count of 2 makes the browser report this press as the second half of a double click,
  // even if the first took a while to settle.
  await page.mouse.down({ clickCount: 2 })
  await page.mouse.up({ clickCount: 2 })
}

test('a new template is made once, however long its list takes to open', async ({
  page,
  signIn: startSession,
}) => {
  await signIn(page, TRAINER)
  await page.goto('/checkin-templates/new')
  await page.getByRole('textbox', { name: 'Название шаблона' }).fill('Отпуск')
  let open = (): void => undefined
  // The executor runs at once, so `open` already holds the real resolver before anything can call
  // it.
  const opening = new Promise<void>((resolve) => (open = resolve))
  // Set after the form has loaded, so it holds back only the scripts requested from now on, until
  // `open` is called.
  await page.route('**/assets/*.js', async (route) => {
    await opening
    await route.continue()
  })
  await button(page, 'Создать').click()
  await expect(page.getByText('Шаблон чек-ина создан')).toBeVisible()
  // The template is saved but the next screen can't load yet. If the button were enabled in this
  // gap, another press would make a second template.
  await expect(page.getByRole('button', { name: 'Создать' })).toBeDisabled()
  open()
  await expect(page.getByText('4 шаблона')).toBeVisible()
  const trainer = await startSession('trainer')
  const stored = await readBody<CheckinTemplateSummary[]>(trainer.get('check-in-templates'))
  expect(stored).toHaveLength(4)
})

test('a day shows that it is being copied, and is copied once', async ({
  page,
  request,
  signIn: startSession,
}) => {
  const trainer = await startSession('trainer')
  const days = [{ name: 'Ноги', dayOfWeek: 1, timesPerWeek: null }]
  const settings = { name: 'Весна', splitId: 5, clientFeedbackModeId: 2, scheduleModeId: 1 }
  const id = await readBody<string>(trainer.post('templates', { ...settings, days }))
  await signIn(page, TRAINER)
  await page.goto(`/programs/${id}`)
  // Three seconds leave time to reopen the menu while the copy is still under way.
  await request.post('/_control/faults', { data: { path: '/api/*/duplicate', delayMs: 3000 } })
  const menu = button(page, 'Действия с днём Ноги')
  const copy = page.getByRole('menuitem', { name: 'Дублировать день' })
  await menu.click()
  await copy.click()
  await expect(menu.getByLabel('День копируется')).toBeVisible()
  await menu.click()
  await expect(copy).toBeDisabled()
  await page.keyboard.press('Escape')
  await expect(page.getByText('День продублирован')).toBeVisible()
  const { trainingDays } = await readBody<ProgramTemplate>(trainer.get(`templates/${id}`))
  // The template began with one day, so one copy makes two; a second copy would make three.
  expect(trainingDays).toHaveLength(2)
})

test('a double click on a bin deletes one row', async ({ page }) => {
  await signIn(page, TRAINER)
  await page.goto('/checkin-templates')
  await page.getByRole('link', { name: 'Отчёт за месяц', exact: true }).click()
  const rows = page.getByRole('textbox', { name: 'Название поля' })
  await expect(rows).toHaveCount(5)
  // Five rows become four after the first click, and the row below moves up under the pointer. A
  // second deletion would leave three.
  await clickTwice(page, button(page, 'Удалить: поле 1'), () => expect(rows).toHaveCount(4))
  await expect(rows).toHaveCount(4)
})

test('a double click on "Готово" settles one signal, not the one that moves up', async ({
  page,
  isMobile,
}) => {
  await signIn(page, TRAINER)
  await page.goto('/clients/at-risk')
  const clients = page.getByRole('button', { name: /^Сигналы: / })
  if (isMobile) for (const place of [1, 0]) await clients.nth(place).click()
  await clickTwice(page, button(page, 'Готово').first(), () =>
    expect(page.getByText('Сигнал обработан')).toBeVisible(),
  )
  await page.getByRole('link', { name: 'Главная' }).click()
  await expect(page.getByText(/^Сегодня: \d+ чек-/)).toBeVisible()
  // Counts the requests that were sent, so a second signal settled by accident shows up even if
  // the screen doesn't reveal it.
  const answer = await page.request.get('/_control/requests?path=/api/*/red-flag-episodes/*')
  expect(await answer.json()).toHaveLength(1)
})
