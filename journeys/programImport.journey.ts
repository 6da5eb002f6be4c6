/*
 * Journeys that turn an uploaded table into a program. openPrograms leads to the programs of a
 * client, upload fills in the file dialog, and startImport starts the import in its own dialog,
 * which needs a chosen table and a permission first. The tests cover a broken file, lost answers,
 * an import that runs while its dialog is closed or the page reloads, and a client who has
 * programs already. Since an import goes on at the service, the page has to find it again and not
 * start another.
 */
import type { APIRequestContext, Locator, Page } from '@playwright/test'

import { findClient } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'

/**
 * Takes a page or a dialog, because the page behind a dialog can have a button with the same name.
 */
const button = (place: Page | Locator, name: string | RegExp) =>
  place.getByRole('button', { name, exact: true })
const program = (page: Page, name: string) => page.getByRole('region', { name, exact: true })
const uploadDialog = (page: Page) => page.getByRole('dialog', { name: 'Загрузить файл' })
const importDialog = (page: Page) => page.getByRole('dialog', { name: 'Автоимпорт программы' })

const addFault = (request: APIRequestContext, fault: object) =>
  request.post('/_control/faults', { data: fault })

/**
 * Counts the requests that the service has received for a path. The path is encoded because it can
 * contain characters with a meaning in a query, and the method is filtered here because the query
 * only selects by path.
 */
async function countOf(request: APIRequestContext, method: string, path: string): Promise<number> {
  const answer = await request.get(`/_control/requests?path=${encodeURIComponent(path)}`)
  const requests: { method: string }[] = await answer.json()
  return requests.filter((made) => made.method === method).length
}

/** Opens the programs of a client without one. Only Евгения has an uploaded table. */
async function openPrograms(page: Page, request: APIRequestContext, client: string): Promise<void> {
  const trainer = await Session.start(request, TRAINER)
  const clientId = await findClient(trainer, { searchTerm: client })
  await signIn(page, TRAINER)
  await page.goto(`/clients/${clientId}/program`)
}

/**
 * A table of two days, separated by semicolons. A day is a line of its own, and an exercise has
 * its sets and repetitions: squats are 4 sets of 8. Only the first day has a heading row, while
 * the second goes straight on to its exercise.
 */
const WEEK = `День 1;;
Упражнение;Подходы;Повторы
Приседания со штангой;4;8
Жим штанги лёжа;3;10
День 2;;
Становая тяга;3;5
`

/**
 * A string is the path of a file on disk, an object is a file made in memory. setInputFiles takes
 * either.
 */
type Upload = string | { name: string; mimeType: string; buffer: Buffer }

const createFile = (name: string, content: string): Upload => ({
  name,
  mimeType: 'text/plain',
  buffer: Buffer.from(content),
})

/**
 * Expects the file dialog to be open already. It returns only when the dialog has closed, so the
 * next step doesn't act on a page that is still uploading.
 */
async function upload(page: Page, file: Upload): Promise<void> {
  await uploadDialog(page).getByLabel('Файл', { exact: true }).setInputFiles(file)
  await button(uploadDialog(page), 'Сохранить').click()
  await expect(uploadDialog(page)).toBeHidden()
}

const startImport = (page: Page) => button(importDialog(page), 'Импортировать программу').click()

test('tables come from the client’s tab, and a broken one says that it is', async ({
  page,
  request,
}) => {
  await openPrograms(page, request, 'Дорохов')
  await button(page, /^Уже есть программа в Excel/).click()
  await upload(page, 'service/files/tables/home.xlsx')
  await button(page, 'Импортировать из таблицы').click()
  const table = importDialog(page).getByLabel('Таблица программы')
  // The file that was just uploaded is chosen without a further press, here and after the second
  // upload.
  await expect(table.locator('option:checked')).toHaveText('home.xlsx')
  await button(importDialog(page), 'Загрузить таблицу').click()
  // An .xlsx file is a zip archive and begins with PK. This one begins the same way but can't be
  // read as an archive.
  await upload(page, createFile('Сломано.xlsx', 'PK, но не таблица'))
  await expect(table.locator('option:checked')).toHaveText('Сломано.xlsx')

  await button(importDialog(page), 'Разрешить обработку таблиц').click()
  await startImport(page)
  const failure = importDialog(page).getByRole('alert')
  await expect(failure).toContainText('Не удалось импортировать программу')
  // The button has to work again after the failure, so that another table can be tried.
  await expect(button(importDialog(page), 'Импортировать программу')).toBeEnabled()
})

test('lost answers make neither a second file nor a second program', async ({ page, request }) => {
  await openPrograms(page, request, 'Дорохов')
  await button(page, 'Импортировать из таблицы').click()
  await button(importDialog(page), 'Разрешить обработку таблиц').click()
  await button(importDialog(page), 'Загрузить таблицу').click()
  const attachments = '/api/v1.0/clients/*/attachments'
  // The file is stored but the answer is lost. The page has to cope without storing the file
  // again.
  await addFault(request, { method: 'POST', path: attachments, drop: 'after', times: 1 })
  await upload(page, createFile('Неделя.csv', WEEK))
  const table = importDialog(page).getByLabel('Таблица программы')
  // With a list, toHaveText needs exactly these options, so a second copy of the file would fail
  // as a third entry.
  await expect(table.locator('option')).toHaveText(['Выберите файл', 'Неделя.csv'])
  await expect(page.getByText('Не удалось подключиться')).toHaveCount(0)

  const imports = '/api/v1.0/programs/imports'
  await addFault(request, { method: 'POST', path: imports, drop: 'after', times: 1 })
  await startImport(page)
  await expect(importDialog(page)).toContainText('Программа создана')
  await expect(page.getByText('Не удалось подключиться')).toHaveCount(0)
  // The program appears although the answer to the start was lost, and with a single request: the
  // page must find the running import, as posting again could make a second program.
  expect(await countOf(request, 'POST', imports)).toBe(1)
  await button(importDialog(page), 'Готово').click()
  // The program is named after the file without its extension.
  await expect(program(page, 'Неделя')).toBeVisible()
  await expect(page.getByText('Приседания со штангой')).toBeVisible()
})

test('an import goes on while nobody looks, and is found again on a slow line', async ({
  page,
  request,
}) => {
  await openPrograms(page, request, 'Рябинина')
  await button(page, 'Импортировать из таблицы').click()
  await button(importDialog(page), 'Разрешить обработку таблиц').click()
  // No upload comes before this: the client already has a table, and it is chosen.
  await startImport(page)
  await expect(importDialog(page)).toContainText('Можно закрыть это окно')
  await button(importDialog(page), 'Закрыть').click()
  // The program appears on the page without a reload, although the import dialog was closed while
  // the work was going on.
  await expect(program(page, 'Тренировки дома')).toBeVisible()
  await button(page, 'Импорт из таблицы').click()
  // The finished import is still shown when the dialog opens again. «Готово» puts it away, and
  // only then does the dialog offer a new import.
  await button(importDialog(page), 'Готово').click()

  await button(page, 'Импорт из таблицы').click()
  await expect(button(importDialog(page), 'Импортировать программу')).toBeEnabled()
  // Set only now, so that the dialog is ready before every request takes a second longer.
  await addFault(request, { path: '/api/*', delayMs: 1000 })
  await startImport(page)
  // The start has to be confirmed before the reload, which could otherwise cut off the request.
  // After it the page has lost its state and must learn of the import from the service.
  await expect(page.getByText('Импорт запущен')).toBeVisible()
  await page.reload()
  await button(page, 'Импорт из таблицы').click()
  await expect(button(importDialog(page), 'Готово')).toBeVisible()
})

test('a program that is imported on another tab joins those of the client, and the shown one stays', async ({
  page,
  request,
}) => {
  await openPrograms(page, request, 'Белов')
  const shown = program(page, 'Верх / Низ: сила и объём')
  await expect(shown).toBeVisible()
  // The upload and the import are done away from the program tab, which has to take in the new
  // program when it is opened again.
  await page.getByRole('link', { name: 'История', exact: true }).click()
  await button(page, 'Загрузить файл').first().click()
  await upload(page, createFile('Неделя.csv', WEEK))
  await button(page, 'Импортировать программу').first().click()
  await button(importDialog(page), 'Разрешить обработку таблиц').click()
  await startImport(page)
  await button(importDialog(page), 'Закрыть').click()
  await page.getByRole('link', { name: 'Программа', exact: true }).click()
  const history = page.getByRole('list', { name: 'История программ' }).getByRole('button')
  // The imported program is among the three in the list, but the one that was shown before stays
  // in view and is not replaced by it.
  await expect(history).toHaveCount(3)
  await expect(shown).toBeVisible()
})
