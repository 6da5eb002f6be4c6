/*
 * Drives the trainer's template list and editor, by keyboard and mouse, with saves that are slow
 * or whose answer is lost. `openTemplates` brings each test to a list of three templates, on which
 * the later totals of 4 and 2 rest. `fault` prepares what happens to a coming request of one
 * method, so it is called before the button that sends it. `listStored` reads the templates past
 * the page, through a session of its own.
 */
import type { APIRequestContext, Page } from '@playwright/test'

import type { CheckinTemplate, CheckinTemplateSummary } from '@/domain/checkin'

import { readBody } from './support/answers'
import { expect } from './support/journey'
import { Session } from './support/session'
import { test } from './support/signedIn'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const link = (page: Page, name: string) => page.getByRole('link', { name, exact: true })
const labels = (page: Page) => page.getByRole('textbox', { name: 'Название поля' })
const question = (page: Page) =>
  page.getByRole('alertdialog', { name: 'Выйти без сохранения?', exact: true })

/**
 * The trailing star covers the list as well as single templates. `answer` is spread last, so it
 * could also override `times`.
 */
const fault = (request: APIRequestContext, method: string, answer: object) =>
  request.post('/_control/faults', {
    data: { method, path: '/api/v1.0/check-in-templates*', times: 1, ...answer },
  })

async function openTemplates(page: Page): Promise<void> {
  await signIn(page, TRAINER)
  await page.goto('/checkin-templates')
  await expect(page.getByText('3 шаблона')).toBeVisible()
}

async function listStored(request: APIRequestContext): Promise<CheckinTemplate[]> {
  const trainer = await Session.start(request, TRAINER)
  const list = await readBody<CheckinTemplateSummary[]>(trainer.get('check-in-templates'))
  // Summaries lack the fields and points, so each template is read by its id. The result keeps the
  // order of the list, and one failed read rejects the whole.
  return Promise.all(
    list.map(({ id }) => readBody<CheckinTemplate>(trainer.get(`check-in-templates/${id}`))),
  )
}

test('a template is written by keyboard alone, and made once', async ({
  page,
  playwright,
  service,
}) => {
  await openTemplates(page)
  // The template is created but the page gets no answer; trying again must not create a second
  // one.
  await fault(page.request, 'POST', { drop: 'after' })
  await button(page, 'Создать шаблон').click()
  await expect(labels(page)).toHaveValue('Вес')
  // A template needs a field, so the only one can't be removed.
  await expect(button(page, 'Удалить: поле 1')).toBeDisabled()

  await page.getByRole('textbox', { name: 'Название шаблона' }).focus()
  await page.keyboard.type('Отпуск')
  // Two presses lead from the name past the ready-made field to a new second one.
  await page.keyboard.press('Enter')
  await page.keyboard.press('Enter')
  // Typing goes to the focused element, so the new field must have the focus first.
  await expect(labels(page).nth(1)).toBeFocused()
  await page.keyboard.type('Сон, часов')
  await page.keyboard.press('Enter')
  await expect(labels(page).nth(2)).toBeFocused()
  await page.keyboard.type('Талия')
  // Tab leads from the label to the type, which Enter opens. The next Tab and Space make the field
  // required, as the stored one shows.
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  await page.getByRole('option', { name: 'Замеры' }).press('Enter')
  await page.keyboard.press('Tab')
  await page.keyboard.press('Space')
  // This fourth field stays blank and isn't stored: only three are expected below.
  await button(page, 'Добавить поле').press('Enter')

  await button(page, 'Создать').press('Enter')
  // A field for measurements needs a point. The refusal puts the focus on the first checkbox, so
  // the keyboard can go on from there.
  await expect(page.getByText('Отметьте хотя бы одну точку замеров')).toBeVisible()
  await expect(page.getByRole('checkbox', { name: 'Грудь' })).toBeFocused()
  await page.getByRole('checkbox', { name: 'Талия' }).press('Space')
  await button(page, 'Создать').press('Enter')

  await expect(page.getByText('Шаблон чек-ина создан')).toBeVisible()
  await expect(page.getByText('Не удалось подключиться')).toHaveCount(0)
  await expect(page.getByText('4 шаблона')).toBeVisible()
  await expect(question(page)).toBeHidden()
  // A fresh context shares no cookies with the page. The test made it, so the test disposes of it.
  const context = await playwright.request.newContext({ baseURL: service.origin })
  const stored = await listStored(context)
  await context.dispose()
  // The filtered list must match in length too, so a duplicate would fail here.
  expect(stored.filter(({ name }) => name === 'Отпуск')).toMatchObject([
    {
      fields: [
        { label: 'Вес', typeId: 1, order: 1, required: true },
        { label: 'Сон, часов', typeId: 5, order: 2, required: false },
        { label: 'Талия', typeId: 2, order: 3, required: true },
      ],
      measurementPoints: [{ pointId: 2 }],
    },
  ])
})

test('nothing that was typed is lost unasked, and what was saved is not asked about', async ({
  page,
}) => {
  await openTemplates(page)
  await link(page, 'Отчёт за месяц').click()
  await expect(page.getByRole('textbox', { name: 'Название шаблона' })).not.toBeEditable()
  await labels(page).first().fill('Вес утром')
  await page.goBack()
  await question(page).getByRole('button', { name: 'Продолжить редактирование' }).click()
  await expect(labels(page).first()).toHaveValue('Вес утром')

  // Four seconds leave time to type and to try leaving while the save is under way.
  await fault(page.request, 'PUT', { delayMs: 4000 })
  await button(page, 'Добавить поле').click()
  await button(page, 'Сохранить').click()
  // The blank field is dropped on saving, which leaves five; once the third is deleted, the list
  // shows 4.
  await expect(labels(page)).toHaveCount(5)
  await labels(page).nth(1).fill('Замеры лентой')
  await button(page, 'К списку шаблонов').click()
  await expect(page.getByText('Дождитесь окончания сохранения')).toBeVisible()
  await expect(page.getByText('Шаблон чек-ина сохранён')).toBeVisible()
  // The short timeout shows that the message goes with the end of the save, not after a time of
  // its own.
  await expect(page.getByText('Дождитесь окончания сохранения')).toBeHidden({ timeout: 1000 })
  // The answer to the save must not overwrite what was typed meanwhile.
  await expect(labels(page).nth(1)).toHaveValue('Замеры лентой')

  await button(page, 'Удалить: поле 3').click()
  await button(page, 'Сохранить').click()
  // Waits for the save to end; cancelling then has nothing unsaved to ask about.
  await expect(button(page, 'Сохранить')).toBeEnabled()
  await button(page, 'Отмена').click()
  await expect(page.getByText('4 поля')).toBeVisible()
  await expect(question(page)).toBeHidden()
})

test('a save whose answer is lost counts, and a deletion elsewhere takes nothing typed', async ({
  page,
  signIn,
}) => {
  await openTemplates(page)
  await link(page, 'Отчёт за месяц').click()
  await labels(page).first().fill('Вес утром')
  // The change is stored although its answer is lost, so the page must report it as saved.
  await fault(page.request, 'PUT', { drop: 'after' })
  await button(page, 'Сохранить').click()
  await expect(page.getByText('Шаблон чек-ина сохранён')).toBeVisible()

  await labels(page).first().fill('Вес вечером')
  const trainer = await signIn('trainer')
  // The last part of the address is the template's id.
  const id = new URL(page.url()).pathname.split('/').at(-1)
  await trainer.delete(`check-in-templates/${id}`)
  await button(page, 'Сохранить').click()
  await expect(page.getByText('Шаблон удалён.')).toBeVisible()
  // The save fails for want of a template, yet the typed label stays in the form.
  await expect(labels(page).first()).toHaveValue('Вес вечером')
})

test('a template that was deleted in another tab is gone', async ({ page, context }) => {
  await openTemplates(page)
  const other = await context.newPage()
  await other.goto('/checkin-templates')
  await button(other, 'Действия с шаблоном Отчёт за месяц').click()
  await other.getByRole('menuitem', { name: 'Удалить' }).click()
  await expect(other.getByText('Шаблон "Отчёт за месяц" будет удалён')).toBeVisible()
  await button(other, 'Удалить').click()
  await expect(other.getByText('2 шаблона')).toBeVisible()

  // This list was loaded before the deletion and still has the link; going back from the missing
  // template must bring the new total.
  await link(page, 'Отчёт за месяц').click()
  await expect(page.getByText('Шаблон не найден')).toBeVisible()
  await button(page, 'К списку').click()
  await expect(page.getByText('2 шаблона')).toBeVisible()
})
