/*
 * Works through a trainer's list of clients: paging, search and filters, changes from the menu of
 * a row, loading ahead, an outage and notes. The small locator functions at the top find buttons,
 * rows and figures by what a user sees, and openRoster brings a test to a fully loaded first page.
 * Outages, delays and failures are set through control, and the request log under /_control tells
 * which lists were really asked for. The expected page numbers rest on 25 clients to a page.
 */
import type { APIRequestContext, Page } from '@playwright/test'

import { addClients } from './support/addClients'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'

/**
 * Exact, since a name as short as "Все" would otherwise match any button that contains it.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true })
const search = (page: Page) => page.getByRole('searchbox', { name: 'Поиск клиентов по имени' })
const client = (page: Page, name: string) => page.getByRole('link', { name, exact: true })
/**
 * Takes table rows as well as list items, so that counting works whichever of the two is drawn.
 */
const clients = (page: Page) =>
  page.getByRole('region', { name: 'Клиенты' }).locator('tbody tr, li')
/**
 * Finds the pair by its label and returns the value next to it. Labels are anchored with ^, so the
 * word further on in another pair doesn't match.
 */
const figure = (page: Page, label: RegExp) =>
  page.locator('dl > div').filter({ hasText: label }).locator('dd')

async function openRoster(page: Page): Promise<void> {
  await signIn(page, TRAINER)
  await page.goto('/clients')
  await expect(clients(page)).toHaveCount(25)
}

/**
 * The entry is sought on the whole page, so it doesn't matter where the menu is placed. Names are
 * exact in both steps.
 */
async function choose(page: Page, name: string, entry: string): Promise<void> {
  await button(page, `Действия с клиентом ${name}`).click()
  await page.getByRole('menuitem', { name: entry, exact: true }).click()
}

const control = (request: APIRequestContext, name: string, data: object) =>
  request.post(`/_control/${name}`, { data })

/** The queries of the requests for clients. */
async function listSearches(page: Page): Promise<object[]> {
  // The log also holds other methods on this path; what remains are the searches in the order they
  // were made.
  const answer = await page.request.get('/_control/requests?path=/api/v1.0/clients')
  const requests: { method: string; query: object }[] = await answer.json()
  return requests.filter(({ method }) => method === 'GET').map(({ query }) => query)
}

test('hundreds of clients are searched, filtered and paged', async ({
  page,
  playwright,
  service,
}) => {
  // Adds clients through a context of its own, apart from the sign-in of the page.
  const context = await playwright.request.newContext({ baseURL: service.origin })
  // 151 clients fill six pages of 25 and leave one on a seventh, which the deletion below depends
  // on.
  await addClients(await Session.start(context, TRAINER), 151)
  await context.dispose()
  await openRoster(page)
  // Read from the page, because the trainer has other clients besides those just added.
  const total = Number(await figure(page, /^Всего/).textContent())
  await expect(page.getByText(`Показано 1–25 из ${total}`)).toBeVisible()
  const pages = page.getByRole('navigation', { name: 'Страницы' })
  await expect(pages.getByText('...')).toHaveCount(1)

  await button(page, 'Страница 2').click()
  await expect(page.getByText(`Показано 26–50 из ${total}`)).toBeVisible()
  // The newest come first, so page 1 holds 151 down to 127 and page 2 goes on with 126.
  await expect(client(page, 'Инна Новая-126')).toBeVisible()

  // Typed key by key with short pauses, yet the log below may show one request with the whole
  // term. It fits the numbers 070 to 079, hence ten clients.
  await search(page).pressSequentially('новая-07', { delay: 30 })
  await expect(page.getByText('Показано 1–10 из 10 клиентов')).toBeVisible()
  await button(page, 'Архив').click()
  await expect(page.getByText('Клиенты не найдены')).toBeVisible()
  await expect(pages).toBeHidden()
  await button(page, 'Все').click()
  await button(page, 'Очистить поиск').click()
  await expect(page.getByText(`Показано 1–25 из ${total}`)).toBeVisible()
  // Four requests for more than four views: going back to "Все" and clearing the search show lists
  // that were read before, without asking again.
  expect(await listSearches(page)).toEqual([
    { page: '1', pageSize: '25' },
    { page: '2', pageSize: '25' },
    { page: '1', pageSize: '25', searchTerm: 'новая-07' },
    { page: '1', pageSize: '25', searchTerm: 'новая-07', statusId: '5' },
  ])

  // Deleting its only client removes the last page.
  await search(page).fill('новая')
  await expect(page.getByText('Показано 1–25 из 151 клиента')).toBeVisible()
  await button(page, 'Страница 7').click()
  await expect(clients(page)).toHaveCount(1)
  await choose(page, 'Вера Новая-001', 'Удалить')
  await button(page, 'Удалить').click()
  // With 150 left there is no page 7, so the list must fall back to page 6, which covers 126 to
  // 150.
  await expect(page.getByText('Показано 126–150 из 150 клиентов')).toBeVisible()
  await expect(client(page, 'Глеб Новая-002')).toBeVisible()

  await page.getByRole('combobox', { name: 'Количество строк на странице' }).click()
  await page.getByRole('option', { name: '100' }).click()
  await expect(page.getByText('Показано 1–100 из 150 клиентов')).toBeVisible()
  await expect(clients(page)).toHaveCount(100)
})

test('the list changes clients at once, and its figures follow', async ({ page }) => {
  await openRoster(page)
  await button(page, 'Активные').click()
  const active = Number(await figure(page, /^Активные/).textContent())
  // The text stops at "клиент", so it fits whichever ending the number calls for.
  await expect(page.getByText(`из ${active} клиент`)).toBeVisible()

  await choose(page, 'Юлия Соколова', 'Архивировать')
  await expect(client(page, 'Юлия Соколова')).toBeHidden()
  await expect(figure(page, /^Активные/)).toHaveText(String(active - 1))
  await expect(page.getByText(`из ${active - 1} клиент`)).toBeVisible()

  await button(page, 'Архив').click()
  await choose(page, 'Юлия Соколова', 'Удалить')
  await expect(page.getByText(/хотите удалить клиента «Юлия Соколова»/)).toBeVisible()
  await button(page, 'Отмена').click()
  // Cancelling gives the focus back to the button whose menu led to the dialog, so a keyboard user
  // stays in the same row.
  await expect(button(page, 'Действия с клиентом Юлия Соколова')).toBeFocused()
  await choose(page, 'Юлия Соколова', 'Удалить')
  await button(page, 'Удалить').click()
  await expect(page.getByText('Клиент удалён')).toBeVisible()
  await expect(client(page, 'Юлия Соколова')).toBeHidden()
  // Neither the menu nor the dialogs may have followed the link of the row.
  await expect(page).toHaveURL(/\/clients$/)
})

test('a client who was pointed at is there at once', async ({ page, request }) => {
  await openRoster(page)
  // Focus alone has to make the page load the client and the program ahead of a click.
  await client(page, 'Юлия Соколова').focus()
  const readAnswers = async (path: string) => {
    const answer = await request.get(`/_control/requests?path=/api/v1.0/${path}`)
    return (await answer.json()).map(({ status }: { status: number | null }) => status)
  }
  // Waits until both were answered. A request that is still open has no status yet, so the poll
  // looks for a 200 among the answers.
  for (const path of ['clients/*', 'programs/*']) {
    await expect.poll(() => readAnswers(path)).toContain(200)
  }
  // From here on answers take a minute, so what appears after the click must have been loaded
  // before it.
  await control(request, 'faults', { path: '/api/*', delayMs: 60_000 })
  await client(page, 'Юлия Соколова').click()
  await expect(page.getByRole('heading', { level: 1, name: 'Юлия Соколова' })).toBeVisible()
  await expect(page.getByRole('progressbar', { name: 'Прогресс программы' })).toBeVisible()
  await request.delete('/_control/faults')
})

test('without the service the list says so, and comes once it is back', async ({
  page,
  request,
}) => {
  await openRoster(page)
  await control(request, 'outage', { api: true })
  await button(page, 'На паузе').click()
  await expect(page.getByText('Не удалось загрузить клиентов')).toBeVisible()
  // This list was read before the outage and has to be shown even while the service is away.
  await button(page, 'Все').click()
  await expect(clients(page)).toHaveCount(25)
  // Asks for the missing list during the outage; once the service is back, it must come without
  // another click. The long timeout leaves room for pauses between attempts.
  await button(page, 'На паузе').click()
  await control(request, 'outage', { api: false })
  await expect(client(page, 'Антон Рябов')).toBeVisible({ timeout: 20_000 })
})

test('a note is kept until it is saved', async ({ page, request, isMobile }) => {
  test.skip(isMobile, 'cards only tell that there is a note')
  await openRoster(page)
  await search(page).fill('Никитина')
  // Found by the client's name at each use, so the same locator still works after the reload.
  const row = clients(page).filter({ has: client(page, 'Ольга Никитина') })
  const dialog = page.getByRole('dialog', { name: 'Заметка тренера' })
  await row.getByTitle('Добавить заметку').click()
  await dialog.getByRole('textbox').fill(' Любит плавать ')
  const note = '/api/v1.0/clients/*/trainer-note'
  // Fails the first save only. The second click sends the note without typing it again, so the
  // dialog must have kept the text.
  await control(request, 'faults', { path: note, status: 500, times: 1 })
  await button(page, 'Сохранить').click()
  await expect(page.getByText('Не удалось сохранить заметку')).toBeVisible()
  await button(page, 'Сохранить').click()
  await expect(page.getByText('Заметка сохранена')).toBeVisible()
  await expect(page).toHaveURL(/\/clients$/)

  await page.reload()
  await search(page).fill('Никитина')
  await row.getByTitle('Редактировать заметку').click()
  // The spaces typed around the note are gone after saving.
  await expect(dialog.getByRole('textbox')).toHaveValue('Любит плавать')
  // A note of nothing but spaces counts as none, so the button offers to add one again.
  await dialog.getByRole('textbox').fill('  ')
  await button(page, 'Сохранить').click()
  await expect(row.getByTitle('Добавить заметку')).toBeVisible()
})
