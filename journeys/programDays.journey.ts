/*
 * Journeys through the training days of a program: adding, renaming, scheduling, deleting and
 * reordering them. Each test first calls createProgram, which gives one client a single fresh
 * program through the API and returns the session, the program id and the path of the page. Faults
 * are then set for particular requests, so that refused, late and lost answers are covered along
 * with the normal course. The last test looks at the result as the client.
 */
import type { APIRequestContext, Page } from '@playwright/test'

import type { ProgramSummary } from '@/domain/program'
import type { NewTrainingDay } from '@/domain/programRequests'

import { findClient, readBody } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'
const CLIENT = 'tamara@palvano.test'

const THREE_DAYS = ['Ноги', 'Спина', 'Грудь'].map((name) => ({ name, timesPerWeek: 1 }))

/**
 * Playwright ignores "exact" when the name is a regular expression, so a pattern can still match a
 * part of the name.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true })
const dayNames = (page: Page) =>
  page.getByRole('region', { name: 'Тренировочные дни' }).getByRole('listitem')

/** Creates Tamara's only program, with a schedule by frequency. */
async function createProgram(
  request: APIRequestContext,
  days: Pick<NewTrainingDay, 'name' | 'timesPerWeek'>[],
) {
  const trainer = await Session.start(request, TRAINER)
  const clientId = await findClient(trainer, { searchTerm: 'Гвоздева' })
  const drafts = await readBody<ProgramSummary[]>(trainer.get(`programs?clientId=${clientId}`))
  // Programs left from before are deleted, so that the page and the client see just the new one.
  for (const draft of drafts) await trainer.delete(`programs/${draft.id}`)
  // The Swedish locale writes a date as year-month-day, the form that the API takes. The time zone
  // matters at night: at 22:30 UTC it is already 01:30 of the next day in Moscow.
  const startDate = new Date().toLocaleDateString('sv', { timeZone: 'Europe/Moscow' })
  const settings = { name: 'Весна', splitId: 1 }
  const program = { clientId, ...settings, weeks: 4, startDate }
  const id = await readBody<string>(trainer.post('programs/from-scratch', program))
  // The schedule is switched before any day is added, because the days come with a frequency and
  // without a weekday.
  const schedule = { clientFeedbackModeId: 1, scheduleModeId: 2, weekdaysByDayId: null }
  await trainer.put(`programs/${id}`, { ...settings, ...schedule })
  // The days are created one after another, not in parallel, since the tests rely on their order.
  for (const day of days) {
    await readBody(trainer.post(`programs/${id}/days`, { dayOfWeek: null, ...day }))
  }
  return { trainer, id, path: `/clients/${clientId}/program` }
}

/**
 * Narrows a fault to one method and to a path below the programs. The other requests of the page
 * go on as usual.
 */
const setFault = (request: APIRequestContext, method: string, path: string, fault: object) =>
  request.post('/_control/faults', {
    data: { method, path: `/api/v1.0/programs/${path}`, ...fault },
  })

/**
 * The button that opens the menu contains the name of the day, so after a rename the new name has
 * to be passed.
 */
async function choose(page: Page, day: string, entry: string): Promise<void> {
  await button(page, `Действия с днём ${day}`).click()
  await page.getByRole('menuitem', { name: entry, exact: true }).click()
}

test('a draft gets its days, also when an answer is lost', async ({ page, request }) => {
  const { path } = await createProgram(request, [])
  await signIn(page, TRAINER)
  await page.goto(path)
  await expect(page.getByText('Нет тренировочных дней')).toBeVisible()

  // The first attempt is refused. The dialog has to stay open with its input, as «Добавить» is
  // pressed again without typing anything.
  await setFault(request, 'POST', '*/days', { status: 500, times: 1 })
  await button(page, 'Добавить день').click()
  await page.getByLabel('Название').fill(' Ноги ')
  await page.getByLabel('Раз в неделю').click()
  await page.getByRole('option', { name: '3 раза/нед.' }).click()
  await button(page, 'Добавить').click()
  await expect(page.getByText('Не удалось добавить день')).toBeVisible()
  // The day is created, but the answer is lost.
  await setFault(request, 'POST', '*/days', { drop: 'after', times: 1 })
  await button(page, 'Добавить').click()
  await expect(page.getByRole('heading', { name: 'Ноги' })).toBeVisible()
  await button(page, 'Добавить день').click()
  // The suggested name counts the existing days. «День 2» therefore shows that the attempt with
  // the lost answer left one day and not two.
  await expect(page.getByLabel('Название')).toHaveValue('День 2')
  await button(page, 'Добавить').click()
  // The text of an entry is its name followed directly by its frequency: «День 2» and «1 раз/нед.»
  // read as «День 21 раз/нед.». The spaces typed around «Ноги» are gone.
  await expect(dayNames(page)).toContainText(['Ноги3 раза/нед.', 'День 21 раз/нед.'])
  await expect(page.getByRole('heading', { name: 'День 2' })).toBeVisible()
})

test('a day is renamed once, scheduled and deleted', async ({ page, request }) => {
  const { path } = await createProgram(request, THREE_DAYS)
  await signIn(page, TRAINER)
  await page.goto(path)
  // The name of an entry begins with its position, so this picks the second day.
  await button(page, /^2 Спина/).click()

  await choose(page, 'Спина', 'Переименовать')
  await page.getByLabel('Название дня').fill('Руки')
  // Escape gives up the rename: the menu button below must still carry the old name, and no
  // request may have been sent.
  await page.keyboard.press('Escape')
  await expect(button(page, 'Действия с днём Спина')).toBeVisible()
  await choose(page, 'Спина', 'Переименовать')
  await page.getByLabel('Название дня').fill('Руки')
  await setFault(request, 'PUT', '*/days/*', { status: 500, times: 1 })
  await page.keyboard.press('Enter')
  await expect(page.getByText('Не удалось переименовать день')).toBeVisible()
  // After a refusal the field stays open with the new name, so that Enter alone repeats the
  // attempt.
  await expect(page.getByLabel('Название дня')).toHaveValue('Руки')
  await page.getByLabel('Название дня').press('Enter')
  await expect(page.getByRole('heading', { name: 'Руки' })).toBeVisible()
  await page.getByRole('combobox', { name: 'Частота тренировочного дня' }).click()
  await page.getByRole('option', { name: '2 раза/нед.' }).click()
  await expect(page.getByText('Расписание дня обновлено')).toBeVisible()
  // The service returns the requests it has received for single days. Comparing the whole list
  // proves that Escape sent nothing and that closing the field after Enter didn't send the name a
  // second time.
  const answer = await request.get('/_control/requests?path=/api/v1.0/programs/*/days/*')
  const writes: { method: string; body: object }[] = await answer.json()
  expect(writes.map(({ method, body }) => [method, body])).toEqual([
    ['PUT', { name: 'Руки', dayOfWeek: null, timesPerWeek: 1 }], // refused
    ['PUT', { name: 'Руки', dayOfWeek: null, timesPerWeek: 1 }],
    ['PUT', { name: 'Руки', dayOfWeek: null, timesPerWeek: 2 }],
  ])

  await choose(page, 'Руки', 'Удалить день')
  await button(page, 'Удалить').click()
  await expect(page.getByText('День удалён')).toBeVisible()
  await page.reload()
  // Counted after a reload, so the two remaining days come from what is stored and not from the
  // state of the page.
  await expect(dayNames(page)).toHaveCount(2)
  await expect(page.getByRole('heading', { name: 'Ноги' })).toBeVisible()

  await choose(page, 'Грудь', 'Записать тренировку')
  await expect(page).toHaveURL(/\/days\/[\w-]+\/workout\?mode=trainer/)
  await page.goBack()
  await expect(dayNames(page)).toHaveCount(2)
})

test('another order shows at once, and comes back when another device has added a day', async ({
  page,
  request,
}) => {
  const { trainer, id, path } = await createProgram(request, THREE_DAYS)
  await signIn(page, TRAINER)
  await page.goto(path)
  await expect(dayNames(page)).toHaveCount(3)
  // Added behind the back of the open page, which still knows three days. The order it sends next
  // therefore doesn't fit the four that are stored.
  await trainer.post(`programs/${id}/days`, { name: 'Руки', dayOfWeek: null, timesPerWeek: 1 })
  await setFault(request, 'PUT', '*/days/order', { delayMs: 1000, times: 1 })
  await button(page, 'Переместить «Спина» выше').click()
  // The answer takes at least a second, so an order that is visible within 500 ms must have been
  // shown without waiting for it.
  await expect(dayNames(page)).toContainText(['Спина', 'Ноги', 'Грудь'], { timeout: 500 })
  await expect(page.getByText('Программа уже изменилась. Повторите перестановку.')).toBeVisible()
  // After the refusal the page shows the stored order, including the day that was added elsewhere.
  await expect(dayNames(page)).toContainText(['Ноги', 'Спина', 'Грудь', 'Руки'])

  // Done with the keyboard: the focus must follow the moved day, so that the same button can be
  // pressed again.
  await button(page, 'Переместить «Спина» ниже').press('Enter')
  await expect(dayNames(page)).toContainText(['Ноги', 'Грудь', 'Спина', 'Руки'])
  await expect(button(page, 'Переместить «Спина» ниже')).toBeFocused()
  await expect(button(page, 'Переместить «Спина» выше')).toBeEnabled()

  // With the API down, the reloaded page still has to show the saved order, but moving is
  // disabled.
  await request.post('/_control/outage', { data: { api: true } })
  await page.reload()
  await expect(dayNames(page)).toContainText(['Ноги', 'Грудь', 'Спина', 'Руки'])
  await expect(button(page, 'Переместить «Грудь» выше')).toBeDisabled()
  // Four days with two buttons each, up and down, make eight.
  await expect(page.getByTitle('Изменение порядка доступно при подключении')).toHaveCount(8)
})

test('the client trains next what the trainer has moved up', async ({ page, request, browser }) => {
  const { trainer, id, path } = await createProgram(request, THREE_DAYS)
  // The program has to be active before the client can be offered its days.
  await trainer.post(`programs/${id}/activate`)
  // The trainer edits in a context of their own, so that this sign-in doesn't mix with that of the
  // client on the main page.
  const context = await browser.newContext()
  const editor = await context.newPage()
  await signIn(editor, TRAINER)
  await editor.goto(path)
  // Waiting starts before the press, as a quick answer could otherwise be missed. The context is
  // closed only after the answer, because closing it earlier could cut the request off.
  const saved = editor.waitForResponse('**/days/order')
  await button(editor, 'Переместить «Спина» выше').click()
  await saved
  await context.close()

  await signIn(page, CLIENT)
  await expect(page.getByRole('heading', { name: 'Спина' })).toBeVisible()
})
