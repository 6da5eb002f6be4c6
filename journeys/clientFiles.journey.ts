/*
 * Follows the files of a client through the trainer's history tab: tables are uploaded, viewed,
 * renamed, downloaded and deleted, and one is imported as a program. Each test starts with
 * openHistory, which finds the client over the API, signs the page in and opens the tab. A file
 * has the same menu on its card and on its own page, so choose and remove accept a whole page or a
 * part of it. Delays, lost answers and outages are set through the /_control paths and stay until
 * they are used up, deleted or switched off.
 */
import { readFile } from 'node:fs/promises'

import type { APIRequestContext, Locator, Page } from '@playwright/test'

import { findClient } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'
/**
 * The last star also covers what follows the word, so the pattern matches the list and single
 * files alike. The outage test uses a pattern without it to slow down just the list.
 */
const FILES = '/api/v1.0/clients/*/attachments*'

const button = (place: Page | Locator, name: string) =>
  place.getByRole('button', { name, exact: true })
/**
 * An article counts as the card of a file if it holds a link with exactly this name, so the same
 * words in another card's text do not match.
 */
const card = (page: Page, title: string) =>
  page.getByRole('article').filter({ has: page.getByRole('link', { name: title, exact: true }) })
const cell = (page: Page, name: string) => page.getByRole('gridcell', { name, exact: true })
const dialog = (page: Page, name: string) => page.getByRole('dialog', { name, exact: true })
const renaming = (page: Page) => dialog(page, 'Переименовать файл')

/**
 * Presses the menu button inside the given place but looks for the entry on the whole page, as a
 * menu need not be rendered within its card. A Locator has a page method and a Page has none,
 * which is how the two are told apart.
 */
async function choose(place: Page | Locator, action: string): Promise<void> {
  const page = 'page' in place ? place.page() : place
  await button(place, 'Действия с файлом').click()
  await page.getByRole('menuitem', { name: action, exact: true }).click()
}

/**
 * Uses two sign-ins of the same trainer: an API session to look up the id, and the page itself.
 * The returned path lets a test come back to the tab or open it in a second page.
 */
async function openHistory(
  page: Page,
  request: APIRequestContext,
  client: string,
): Promise<string> {
  const trainer = await Session.start(request, TRAINER)
  const path = `/clients/${await findClient(trainer, { searchTerm: client })}/history`
  await signIn(page, TRAINER)
  await page.goto(path)
  return path
}

async function upload(page: Page, file: { name: string; buffer: Buffer }): Promise<void> {
  await button(page, 'Загрузить файл').first().click()
  const form = dialog(page, 'Загрузить файл')
  await form.locator('input[type="file"]').setInputFiles({ mimeType: '', ...file })
  await button(form, 'Сохранить').click()
  // Waiting for the form to close lets a following upload open a fresh one.
  await expect(form).toBeHidden()
}

/**
 * The second button is sought inside the confirmation, which keeps it apart from others with the
 * same name.
 */
async function remove(page: Page, place: Page | Locator): Promise<void> {
  await choose(place, 'Удалить')
  await button(page.getByRole('alertdialog', { name: 'Удалить файл?' }), 'Удалить').click()
}

test('what a client brings along is kept, read, named and downloaded', async ({
  page,
  request,
}) => {
  await openHistory(page, request, 'Дорохов')
  await expect(page.getByText('Здесь будут лежать таблички с историей')).toBeVisible()
  // Kept in memory because the downloaded file is compared with these bytes further down. The path
  // is relative to the directory in which the tests are run.
  const workbook = await readFile('service/files/tables/gym.xlsx')
  await upload(page, { name: 'Старый зал.xlsx', buffer: workbook })
  // Semicolons divide the cells and the comma is a decimal sign, so 79,5 must stay one cell when
  // the table is opened below.
  await upload(page, { name: 'Вес.csv', buffer: Buffer.from('Дата;Вес\n1 мая;80\n2 мая;79,5') })
  await expect(page.getByRole('article')).toHaveCount(2)

  // Links react to Enter by themselves but not to Space, so the page has to handle this key.
  await page.getByRole('link', { name: 'Старый зал' }).press('Space')
  await expect(cell(page, 'Приседания со штангой')).toBeVisible()
  // Zoom belongs to each sheet: the one open at first is enlarged to 125%, the other still shows
  // 100%, and going back finds 125% again.
  await button(page, 'Увеличить').click()
  await button(page, 'Верх').click()
  await expect(button(page, '100%')).toBeVisible()
  await button(page, 'Низ').click()
  await expect(button(page, '125%')).toBeVisible()
  // The first of one match. The same 1/1 is expected after the renaming, which must not reset the
  // search.
  await page.getByRole('searchbox', { name: 'Поиск в таблице' }).fill('планка')
  await expect(page.getByText('1/1', { exact: true })).toBeVisible()

  await choose(page, 'Переименовать')
  await expect(renaming(page).getByLabel('Название')).toBeFocused()
  // Works by keyboard without locating the fields, so focus must start in the name and Tab must
  // lead to the note. The name is typed with a space at both ends, while the heading and the card
  // are looked up without them.
  await page.keyboard.press('Control+a')
  await page.keyboard.type(' Зал до нас ')
  await page.keyboard.press('Tab')
  await page.keyboard.type('Два листа')
  // Both faults are set here but strike at different times: the PATCH loses its answer at the
  // saving just below, the DELETE at the removal that ends the test. Each change is made all the
  // same, and the page must show it as made.
  for (const method of ['PATCH', 'DELETE']) {
    const lostAnswer = { method, path: FILES, drop: 'after', times: 1 }
    await request.post('/_control/faults', { data: lostAnswer })
  }
  await button(renaming(page), 'Сохранить').click()
  await expect(page.getByRole('heading', { name: 'Зал до нас', exact: true })).toBeVisible()
  await expect(page).toHaveTitle('Зал до нас · Palvano')
  await expect(page.getByText('Два листа')).toBeVisible()
  await expect(page.getByText('1/1', { exact: true })).toBeVisible()

  // Listening starts before the click, otherwise the event could pass unnoticed.
  const started = page.waitForEvent('download')
  await choose(page, 'Скачать оригинал')
  const download = await started
  // Renaming changes the title alone; the original keeps its uploaded name and its bytes.
  expect(download.suggestedFilename()).toBe('Старый зал.xlsx')
  expect(await readFile(await download.path())).toEqual(workbook)

  await button(page, 'Назад к истории').click()
  await expect(card(page, 'Зал до нас')).toContainText('Два листа')
  await page.getByRole('link', { name: 'Вес', exact: true }).click()
  await expect(cell(page, '79,5')).toBeVisible()
  // A csv holds a single table, so there are no sheets to choose from.
  await expect(page.getByRole('group', { name: 'Листы таблицы' })).toBeHidden()
  await remove(page, page)
  await expect(page.getByText('Файл удалён')).toBeVisible()
  await expect(page.getByRole('article')).toHaveCount(1)
})

test('a table becomes a program of the client', async ({ page, request, isMobile }) => {
  await openHistory(page, request, 'Рябинина')
  const table = card(page, 'Тренировки дома')
  // Phones can't hover, so the button is always visible.
  if (isMobile) await expect(button(table, 'Действия с файлом')).toHaveCSS('opacity', '1')
  await choose(table, 'Импортировать программу')
  const form = dialog(page, 'Автоимпорт программы')
  // Starting from a card must preselect its file. The option shows the file name with its
  // extension, while the card shows the title without it.
  await expect(form.getByLabel('Таблица программы').locator('option:checked')).toHaveText(
    'Тренировки дома.xlsx',
  )
  await button(form, 'Разрешить обработку таблиц').click()
  await button(form, 'Импортировать программу').click()
  await button(form, 'Готово').click()
  await page.getByRole('link', { name: 'Программа', exact: true }).click()
  await expect(page.getByRole('region', { name: 'Тренировки дома', exact: true })).toBeVisible()
})

test('on a slow line and through an outage nothing is lost or called empty', async ({
  page,
  request,
}) => {
  const path = await openHistory(page, request, 'Ковалёва')
  // The list comes later than the client, for whom the tabs wait.
  const lists = '/api/v1.0/clients/*/attachments'
  // The list takes 6 seconds and the rest of the API 3, which leaves a stretch where the tabs are
  // ready and the list is still loading.
  await request.post('/_control/faults', { data: { path: lists, delayMs: 6000 } })
  await request.post('/_control/faults', { data: { path: '/api/*', delayMs: 3000 } })
  await page.reload()
  await expect(page.getByRole('status', { name: 'Загрузка списка файлов' })).toBeVisible()
  await page.getByRole('link', { name: 'Замеры до начала работы' }).click()
  await expect(page.getByRole('status', { name: 'Загрузка файла' })).toBeVisible()
  await choose(page, 'Переименовать')
  // Ends both delays, which would otherwise slow down the saving as well.
  await request.delete('/_control/faults')

  // During the outage a failed saving must keep the dialog and the typed name, so that the same
  // button succeeds once the service is back.
  await request.post('/_control/outage', { data: { api: true } })
  const title = renaming(page).getByLabel('Название')
  await title.fill('Замеры, весна')
  await button(renaming(page), 'Сохранить').click()
  await expect(page.getByText('Изменения не отправлены').first()).toBeVisible()
  await expect(title).toHaveValue('Замеры, весна')
  await request.post('/_control/outage', { data: { api: false } })
  await button(renaming(page), 'Сохранить').click()
  await expect(renaming(page)).toBeHidden()
  await expect(page.getByRole('heading', { name: 'Замеры, весна' })).toBeVisible()

  // A list that failed to load must not look like an empty one: the failure is shown, and the hint
  // for clients without files is not. The fault has no limit on its uses, so it is deleted before
  // the retry.
  await request.post('/_control/faults', { data: { path: FILES, status: 500 } })
  await page.goto(path)
  await expect(page.getByText('Не удалось загрузить файлы клиента')).toBeVisible()
  await expect(page.getByText('Здесь будут лежать таблички')).toBeHidden()
  await request.delete('/_control/faults')
  await button(page, 'Повторить').click()
  await expect(card(page, 'Замеры, весна')).toBeVisible()
})

test('a file that was deleted in another tab is gone, and not asked for again', async ({
  page,
  request,
  context,
}) => {
  const path = await openHistory(page, request, 'Ковалёва')
  await page.getByRole('link', { name: 'Замеры до начала работы' }).click()
  await expect(page.getByRole('gridcell').first()).toBeVisible()
  await choose(page, 'Переименовать')
  await renaming(page).getByLabel('Название').fill('Замеры, весна')

  // A page of the same context shares the sign-in. It deletes the file while the first page still
  // holds an unsaved name for it.
  const other = await context.newPage()
  await other.goto(path)
  await remove(other, card(other, 'Замеры до начала работы'))
  await expect(other.getByRole('article')).toHaveCount(1)

  await page.bringToFront()
  // Collecting begins after the file was opened, so those earlier requests do not count. Inside
  // the callback, request is the browser's request and hides the fixture of the same name.
  const askedAgain: string[] = []
  page.on('request', (request) => {
    if (request.method() === 'GET') askedAgain.push(new URL(request.url()).pathname)
  })
  await button(renaming(page), 'Сохранить').click()
  await expect(page.getByText('Возможно, он был удалён')).toBeVisible()
  await expect(renaming(page)).toBeHidden()
  await expect(button(page, 'Действия с файлом')).toBeHidden()
  await button(page, 'Назад к истории').last().click()
  await expect(page.getByRole('article')).toHaveCount(1)
  // The pattern needs a character after the slash, so it counts requests for a single file, such
  // as attachments/abc, and leaves out those for the list. One is accepted; a second would mean
  // that the deleted file was asked for again.
  const askedBeforeSaving = 1
  expect(askedAgain.filter((asked) => /attachments\/./.test(asked))).toHaveLength(askedBeforeSaving)
})
