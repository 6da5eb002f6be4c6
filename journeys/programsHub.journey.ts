/*
 * Drives the trainer's programs page in a browser, through its tabs, cards, filters and dialogs.
 * Where a test needs particular programs, it first arranges them over HTTP with a `Session`, so
 * that the page already loads with them. `openHub` then signs in and waits for a full first page
 * of cards, and the locator helpers find cards by heading inside the open tab panel. One test
 * instead makes a request fail before the page opens and lifts the fault midway.
 */
import type { Locator, Page } from '@playwright/test'

import type { ProgramListItem } from '@/domain/program'
import type { Page as ListPage } from '@/domain/programRequests'

import { findClient, readBody } from './support/answers'
import { expect, test } from './support/journey'
import { pressUnlessGone } from './support/pressUnlessGone'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'

/**
 * `place` may be a dialog, which keeps a button of the same name on the page behind it from
 * matching. Playwright ignores `exact` when the name is a regular expression.
 */
const button = (place: Page | Locator, name: string | RegExp) =>
  place.getByRole('button', { name, exact: true })
const tab = (page: Page, name: string) => page.getByRole('tab', { name })
const cards = (page: Page) => page.getByRole('tabpanel').getByRole('article')
/**
 * The exact heading keeps "Сушка к лету" from also matching its copy, "Сушка к лету (копия)".
 */
const card = (page: Page, name: string) =>
  cards(page).filter({ has: page.getByRole('heading', { name, exact: true }) })

async function openHub(page: Page): Promise<void> {
  await signIn(page, TRAINER)
  await page.goto('/programs')
  // Waits until the list is drawn, so that a test does not act on a page that is still loading. At
  // least twelve programs must be there to fill it.
  await expect(cards(page)).toHaveCount(12)
}

test('a client is found by keyboard, gets a template, and shows up among those who train', async ({
  page,
  request,
}) => {
  const trainer = await Session.start(request, TRAINER)
  const drafts = await readBody<ListPage<ProgramListItem>>(
    trainer.get('programs/list?status=draft'),
  )
  // Deletes the listed drafts one after another, before the hub is opened.
  for (const { id } of drafts.items) await trainer.delete(`programs/${id}`)

  await openHub(page)
  await button(page, 'Назначить программу').press('Enter')
  const search = page.getByPlaceholder('Найти клиента...')
  // `keyboard.type` sends its keys to whatever has the focus, so the search field must have it
  // first.
  await expect(search).toBeFocused()
  await page.keyboard.type('нет таких')
  await expect(page.getByText('Клиент не найден.')).toBeVisible()
  // The lower-case surname must still find the client, and Enter alone then chooses the match.
  await search.fill('гвоздева')
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL(/\/clients\/[^/]+\/program$/)

  await button(page, 'Создать программу').click()
  const dialog = page.getByRole('dialog', { name: 'Создать программу' })
  await dialog.getByRole('tab', { name: 'Из шаблона' }).click()
  await button(dialog, /^Сушка к лету/).click()
  await button(dialog, 'Назначить').click()
  // Assigning leaves a draft; it has to be activated before the hub can show it as "Активна" among
  // those who train.
  await button(page, 'Активировать').click()
  await expect(page.getByRole('region', { name: 'Сушка к лету' })).toContainText('Активна')

  await page.goto('/programs')
  await expect(card(page, 'Сушка к лету')).toContainText('Тамара Гвоздева')
  await card(page, 'Сушка к лету').click()
  await expect(page.getByRole('heading', { name: 'Тамара Гвоздева' })).toBeVisible()
})

test('a draft’s card opens the draft, not the program that the client trains by', async ({
  page,
  request,
}) => {
  const trainer = await Session.start(request, TRAINER)
  const clientId = await findClient(trainer, { searchTerm: 'Соколова' })
  // The Swedish locale writes a date as YYYY-MM-DD in local time. `toISOString` would give the UTC
  // date, which near midnight can be a different day.
  const period = { weeks: 4, startDate: new Date().toLocaleDateString('sv') }
  await trainer.post('programs/from-scratch', { clientId, name: 'Весна', splitId: 5, ...period })
  await openHub(page)
  await tab(page, 'Черновики').click()
  await card(page, 'Весна').click()
  const draft = page.getByRole('region', { name: 'Весна' })
  await expect(draft).toContainText('Черновик')
  // After a reload the page must still show the draft and not fall back to the client's active
  // program.
  await page.reload()
  await expect(draft).toBeVisible()
})

test('past programs are narrowed down anew at every visit, templates stay as they were left', async ({
  page,
}) => {
  await openHub(page)
  await tab(page, 'Архив').click()
  await expect(cards(page)).toHaveCount(12)
  await button(page, 'Следующая страница').click()
  // The client filter is set from the second page, so narrowing the list must also bring the pages
  // back to where results exist.
  await expect(page.getByText(/^Показано 13–/)).toBeVisible()
  await page.getByRole('combobox', { name: 'Клиент' }).click()
  await page.getByRole('option', { name: 'Анна Ковалёва' }).click()
  await expect(cards(page).filter({ hasNotText: 'Анна Ковалёва' })).toHaveCount(0)
  await button(page, 'Мои').click()
  await expect(page.getByText('Попробуйте изменить фильтры.')).toBeVisible()
  await button(page, 'Сбросить').click()
  await button(page, 'Мои').click()
  // Finding one card after the reset shows that the client filter was cleared too: together with
  // "Мои" it had left nothing.
  await expect(cards(page)).toHaveCount(1)

  await tab(page, 'Шаблоны').click()
  await page.getByPlaceholder('Найти шаблон...').fill('сил')
  await button(page, 'Верх / Низ').click()
  await expect(cards(page)).toHaveCount(1)
  await tab(page, 'Архив').click()
  // Coming back to the archive starts at the first page with no filter, while the templates tab
  // below keeps both its search text and its split.
  await expect(page.getByText(/^Показано 1–12/)).toBeVisible()
  await tab(page, 'Шаблоны').click()
  await expect(page.getByPlaceholder('Найти шаблон...')).toHaveValue('сил')
  await expect(cards(page)).toHaveCount(1)
})

test('a template is copied and deleted; a roster that can’t be had is no empty one', async ({
  page,
}) => {
  const path = '/api/v1.0/clients'
  // No `times` is given, so the roster keeps failing until the faults are deleted. It is set
  // before the hub opens because the page asks for client names on loading.
  await page.request.post('/_control/faults', { data: { path, status: 500 } })
  await openHub(page)
  await expect(page.getByText('Не удалось загрузить имена клиентов.')).toBeVisible()
  await button(page, 'Назначить программу').click()
  const menu = page.getByRole('dialog', { name: 'Назначить программу' })
  await expect(menu).toContainText('Не удалось загрузить клиентов.')
  // A failed request must not look like a trainer without clients.
  await expect(menu).not.toContainText('У вас ещё нет клиентов.')
  await page.request.delete('/_control/faults')
  await pressUnlessGone(button(menu, 'Повторить'))
  await expect(menu.getByRole('option', { name: /Анна Ковалёва/ })).toBeAttached()
  await menu.getByRole('option', { name: 'Назначить себе' }).click()
  await expect(page).toHaveURL('/self-training')
  await page.goBack()

  await tab(page, 'Шаблоны').click()
  await button(page, 'Действия с программой Сушка к лету').click()
  await page.getByRole('menuitem', { name: 'Дублировать' }).click()
  const copy = card(page, 'Сушка к лету (копия)')
  await expect(copy).toBeVisible()
  // Playwright refuses to click when several elements match, so this relies on the card having a
  // single button.
  await copy.getByRole('button').click()
  await page.getByRole('menuitem', { name: 'Удалить' }).click()
  const question = page.getByRole('alertdialog', { name: 'Удалить шаблон?' })
  // The question must name the copy, which guards against deleting the original template.
  await expect(question).toContainText('Шаблон "Сушка к лету (копия)" будет удалён.')
  await button(question, 'Удалить').click()
  await expect(copy).toBeHidden()
})
