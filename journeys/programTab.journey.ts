/*
 * Follows a trainer through the program page of a client: creating a program from a template, from
 * scratch or as a copy, activating it, and going on with a next mesocycle. Each test begins by
 * opening a client's page, either as it is or after the trainer's drafts are deleted. From there
 * the checks are made on the page itself, by the named region of the current program and the
 * number of entries in the history. Some creations are made to fail once, to show that typed
 * values stay and that a lost answer doesn't lead to a second program.
 */
import type { APIRequestContext, Locator, Page } from '@playwright/test'

import type { ProgramListItem } from '@/domain/program'
import type { Page as ListPage } from '@/domain/programRequests'

import { findClient, readBody } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'
const DRAFT = 'Программа в черновике — клиент её не видит.'

/**
 * A string has to match the whole name, so "Создать" doesn't find "Создать программу" as well. The
 * option has no effect on a regular expression, which is why those carry their own ^.
 */
const button = (place: Page | Locator, name: string | RegExp) =>
  place.getByRole('button', { name, exact: true })
/**
 * The exact name matters where a copy is called like its source with " — мезоцикл 2" added: a
 * loose match would take the one for the other.
 */
const program = (page: Page, name: string) => page.getByRole('region', { name, exact: true })
const history = (page: Page) =>
  page.getByRole('list', { name: 'История программ' }).getByRole('button')

/**
 * Signs in on the page as well. The given session just serves to look up the client's id over the
 * API.
 */
async function openPrograms(page: Page, trainer: Session, client: string): Promise<void> {
  const id = await findClient(trainer, { searchTerm: client })
  await signIn(page, TRAINER)
  await page.goto(`/clients/${id}/program`)
}

/** Deletes Tamara's only program, a draft. */
async function beginWithNothing(page: Page, request: APIRequestContext): Promise<Locator> {
  const trainer = await Session.start(request, TRAINER)
  const { items } = await readBody<ListPage<ProgramListItem>>(
    trainer.get('programs/list?status=draft'),
  )
  // Removes each draft that the trainer has, so the page offers to create a first program. The
  // returned locator is the dialog, already open.
  for (const { id } of items) await trainer.delete(`programs/${id}`)
  await openPrograms(page, trainer, 'Гвоздева')
  await button(page, 'Создать программу').click()
  return page.getByRole('dialog', { name: 'Создать программу' })
}

/**
 * Makes the next matching POST fail, once. The given fault is spread last, so it could also
 * replace the method, the path or the number of times. With status the request is refused; with
 * drop "after" it is carried out and its answer lost.
 */
const failCreation = (request: APIRequestContext, path: string, fault: object) =>
  request.post('/_control/faults', {
    data: { method: 'POST', path: `/api/v1.0/programs/${path}`, times: 1, ...fault },
  })

test('a template becomes an active program, and the client reads what comes next', async ({
  page,
  request,
  browser,
  baseURL,
}) => {
  const dialog = await beginWithNothing(page, request)
  await dialog.getByRole('tab', { name: 'Из шаблона' }).click()
  await button(dialog, /^55\+: сила и равновесие/).click()
  await button(dialog, 'Назначить').click()
  await expect(program(page, '55+: сила и равновесие')).toContainText(DRAFT)
  // The new program opens with the focus on its first day, whose button joins the number 1 and the
  // name.
  await expect(button(page, /^1\s*Сила/)).toBeFocused()
  await button(page, 'Активировать').click()
  await expect(page.getByText(DRAFT)).toBeHidden()
  await expect(program(page, '55+: сила и равновесие')).toContainText('Активна')

  // A page made by the browser has its own context and cookies, so the client can sign in while
  // the trainer stays signed in.
  const client = await browser.newPage({ baseURL })
  await signIn(client, 'tamara@palvano.test')
  await expect(client.getByRole('heading', { name: 'Сила', exact: true })).toBeVisible()
  await expect(button(client, 'Начать тренировку')).toBeVisible()
  await client.close()
})

test('one of very many templates is found, and Enter in the search assigns none', async ({
  page,
  request,
}) => {
  const trainer = await Session.start(request, TRAINER)
  const settings = { splitId: 5, clientFeedbackModeId: 1, scheduleModeId: 1, days: [] }
  await readBody(trainer.post('templates', { name: 'Лёгкая неделя', ...settings }))
  const others = Array.from({ length: 50 }, (_, index) => `Неделя ${index + 1}`)
  // Sent together, so the order in which the 50 templates are created isn't fixed. The test finds
  // them by name and not by position.
  await Promise.all(others.map((name) => trainer.post('templates', { name, ...settings })))
  await openPrograms(page, trainer, 'Белов')
  await button(page, 'Новый мезоцикл').click()
  await nextMesocycle(page).getByRole('tab', { name: 'Шаблон' }).click()
  // Another template is chosen first, so the later choice has to replace it. The name also shows
  // that the list doesn't stop before the fiftieth week.
  await button(nextMesocycle(page), /^Неделя 50/).click()
  const search = nextMesocycle(page).getByLabel('Поиск шаблона')
  // Typed with "е", while the template is spelled with "ё": the search has to treat them as the
  // same letter.
  await search.fill('легкая')
  await search.press('Enter')
  await button(nextMesocycle(page), /^Лёгкая неделя/).click()
  await button(nextMesocycle(page), 'Создать из шаблона').click()
  await expect(program(page, 'Лёгкая неделя')).toContainText(DRAFT)
  // This client starts with two entries, and one new program makes three. Had Enter in the search
  // assigned a template too, there would be more.
  await expect(history(page)).toHaveCount(3)
})

test('a new program is shown from its beginning, also below an invitation', async ({
  page,
  request,
}) => {
  await openPrograms(page, await Session.start(request, TRAINER), 'Жанна')
  await button(page, 'Создать программу').click()
  await page.getByRole('tab', { name: 'Из шаблона' }).click()
  await button(page, /^55\+: сила и равновесие/).click()
  await button(page, 'Назначить').click()
  await expect(button(page, /^1\s*Сила/)).toBeFocused()
  // A ratio of 1 asks for the whole button. Moving the focus to the first day must not scroll the
  // head of the program out of sight.
  await expect(button(page, 'Активировать')).toBeInViewport({ ratio: 1 })
})

test('what is typed survives a refusal, and a lost answer makes no second program', async ({
  page,
  request,
}) => {
  const dialog = await beginWithNothing(page, request)
  await dialog.getByLabel('Название программы').fill('Весна')
  await button(dialog, 'Верх / Низ').click()
  await failCreation(request, 'from-scratch', { status: 500 })
  await button(dialog, 'Создать').click()
  await expect(page.getByText('Ошибка сервера')).toBeVisible()
  await failCreation(request, 'from-scratch', { drop: 'after' })
  // The dialog isn't filled in again, so the name and the split seen later are those typed before
  // the refusal. This time the program is created, but its answer never arrives.
  await button(dialog, 'Создать').click()
  await expect(dialog).toBeHidden()
  // The page has to find out by itself that the program exists, without reporting a lost
  // connection.
  await expect(page.getByText('Не удалось подключиться')).toHaveCount(0)
  await expect(program(page, 'Весна')).toContainText('Верх / Низ')
  await expect(button(page, 'Добавить день')).toBeFocused()
  await page.reload()
  await expect(program(page, 'Весна')).toBeVisible()
  // A second program would have put an entry into the history. The reload makes sure that the
  // server's state is counted.
  await expect(history(page)).toHaveCount(0)
})

test('another client’s program is copied without its loads', async ({ page, request }) => {
  const dialog = await beginWithNothing(page, request)
  await dialog.getByRole('tab', { name: 'Другой клиент' }).click()
  await dialog.getByRole('searchbox').fill('Ковалёва')
  await button(dialog, /^Анна Ковалёва/).click()
  // The name of the button joins the program's name and its status, which singles out the active
  // one.
  await button(dialog, /мезоцикл 3 Активна/).click()
  await dialog.getByLabel('Название новой программы').fill('Как у Анны')
  await button(dialog, 'Скопировать').click()
  await expect(page.getByText('Программа скопирована')).toBeVisible()
  await expect(program(page, 'Как у Анны')).toContainText('Выполнено: 0 из 32')
})

/**
 * The tests above use this constant too. That works because their bodies run after the whole
 * module has been evaluated.
 */
const nextMesocycle = (page: Page) =>
  page.getByRole('dialog', { name: 'Создать следующий мезоцикл' })

test('a client goes on with a copy of the program, and the past stays to be read', async ({
  page,
  request,
}) => {
  await openPrograms(page, await Session.start(request, TRAINER), 'Белов')
  await expect(history(page)).toHaveCount(2)
  await button(page, 'Новый мезоцикл').click()
  await nextMesocycle(page).getByLabel('Длительность').fill('5')
  await button(nextMesocycle(page), 'Скопировать текущую').click()
  // No name is typed, so the page adds " — мезоцикл 2" to that of the source. The 5 weeks come
  // from the field filled in above.
  await expect(program(page, 'Верх / Низ: сила и объём — мезоцикл 2')).toContainText('5 недель')
  await expect(history(page)).toHaveCount(3)

  await button(page, 'Удалить программу').click()
  await button(page.getByRole('alertdialog'), 'Удалить').click()
  // With the copy deleted, the program before it is the current one again and still active, and
  // the history returns from 3 entries to 2.
  await expect(program(page, 'Верх / Низ: сила и объём')).toContainText('Активна')
  await expect(history(page)).toHaveCount(2)
  await history(page).first().click()
  await expect(page.getByText('завершённую программу изменить нельзя')).toBeVisible()
})

test('a program becomes a template, and that the next mesocycle, which another one follows', async ({
  page,
  request,
}) => {
  await openPrograms(page, await Session.start(request, TRAINER), 'Белов')
  await button(page, 'Сохранить как шаблон').click()
  await page.getByLabel('Название шаблона').fill('Зимний объём')
  // The template is created, but the answer is lost.
  await failCreation(request, '*/save-as-template', { drop: 'after' })
  await button(page, 'Сохранить').click()
  await expect(page.getByText('Шаблон создан')).toBeVisible()

  await button(page, 'Новый мезоцикл').click()
  await nextMesocycle(page).getByRole('tab', { name: 'Шаблон' }).click()
  // A click needs exactly one match. If the lost answer had led to a second template with this
  // name, it would fail here.
  await button(nextMesocycle(page), /^Зимний объём/).click()
  await button(nextMesocycle(page), 'Создать из шаблона').click()
  await expect(program(page, 'Зимний объём')).toContainText(DRAFT)

  await button(page, 'Новый мезоцикл').click()
  await nextMesocycle(page).getByRole('tab', { name: 'С нуля' }).click()
  // Created without typing a name: the page takes that of the current program and adds " —
  // следующий мезоцикл".
  await button(nextMesocycle(page), 'Создать с нуля').click()
  await expect(program(page, 'Зимний объём — следующий мезоцикл')).toBeVisible()
  // The two entries from the start have become four, one more for each new mesocycle, although the
  // first of them was never activated.
  await expect(history(page)).toHaveCount(4)
})
