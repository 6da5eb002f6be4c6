/*
 * Takes a trainer through the questionnaire editor, from writing by keyboard to changing and
 * deleting, and then through the answers that clients gave. What the page shows is compared with
 * what it sent, which `listSent` reads from the service's request log. `fault` arms a failure or a
 * delay for the next matching request, so it has to come before the action it is meant for. The
 * editor tests begin with `openTemplates`, and the later totals of templates are counted from the
 * three it waits for.
 */
import type { Page } from '@playwright/test'

import type { NewQuestionnaireTemplate } from '@/domain/questionnaire'

import { findClient } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'
const TEMPLATES = '/api/v1.0/questionnaires/templates'

/**
 * Names must match in full, as 'Создать' would otherwise also find 'Создать анкету', and 'Удалить'
 * the button that deletes a question.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const link = (page: Page, name: string) => page.getByRole('link', { name, exact: true })
const nameField = (page: Page) => page.getByRole('textbox', { name: 'Название анкеты' })
const texts = (page: Page) => page.getByRole('textbox', { name: 'Текст вопроса' })
/**
 * Finds the options of all questions on the page together. Counts are therefore totals, and
 * `last()` means the last option of the last question that has some.
 */
const options = (page: Page) => page.getByRole('textbox', { name: /^Вариант/ })
const types = (page: Page) => page.getByRole('combobox', { name: 'Тип вопроса' })

/**
 * Holds for one request unless `answer` brings its own `times`, since that is spread last.
 */
const fault = (page: Page, answer: object) =>
  page.request.post('/_control/faults', { data: { times: 1, ...answer } })

/** The bodies of the write requests. */
async function listSent(page: Page, method: string): Promise<NewQuestionnaireTemplate[]> {
  // The trailing `*` also takes in writes to a single template, whose path goes on with its id.
  // Reads are in the log too and are sorted out by method below.
  const log = await page.request.get(`/_control/requests?path=${TEMPLATES}*`)
  const requests: { method: string; body: NewQuestionnaireTemplate }[] = await log.json()
  return requests.filter((request) => request.method === method).map(({ body }) => body)
}

async function openTemplates(page: Page): Promise<void> {
  await signIn(page, TRAINER)
  await page.goto('/questionnaires')
  await expect(page.getByText('3 шаблона')).toBeVisible()
}

/** Chooses the question's type by keyboard, starting from its text field. */
async function typeKind(page: Page, kind: string): Promise<void> {
  // Works only when the focus is in the question's text field, from which one Tab leads to the
  // type. The option is then chosen with Enter, without a pointer.
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  await page.getByRole('option', { name: kind }).press('Enter')
  // The focus must be back on the type before the caller goes on, since its next Tabs are counted
  // from there.
  await expect(types(page).last()).toBeFocused()
}

async function typeOptions(page: Page, words: string[]): Promise<void> {
  // Starts from the type field: the first Tab stops at the setting that makes an answer required,
  // the second at the button that adds an option.
  await page.keyboard.press('Tab')
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  for (const word of words) {
    // Enter in a filled option adds the next one. Waiting for its focus keeps a word from being
    // typed into the option before. After the last word an empty option remains, so two words
    // leave three fields.
    await expect(options(page).last()).toBeFocused()
    await page.keyboard.type(word)
    await page.keyboard.press('Enter')
  }
}

test('all kinds of questions are written by keyboard alone, and asked once', async ({ page }) => {
  await openTemplates(page)
  // Breaks the connection once for the create request. Even so, the test expects the success
  // message, no connection error and a single POST in the log.
  await fault(page, { method: 'POST', path: TEMPLATES, drop: 'after' })
  await button(page, 'Создать анкету').press('Enter')
  // A questionnaire keeps at least one question, so the only one can't be deleted.
  await expect(button(page, 'Удалить: вопрос 1')).toBeDisabled()
  await nameField(page).focus()
  // The spaces at both ends are there to be trimmed: the log must show 'Перед стартом'.
  await page.keyboard.type(' Перед стартом ')
  await page.keyboard.press('Enter')
  // `insertText` sends no key presses, so the line break isn't taken as Enter. It must become a
  // space: 'Цель на год'.
  await page.keyboard.insertText('Цель\nна год') // as from a document
  await page.keyboard.press('Enter')
  await page.keyboard.type('Опыт')
  await typeKind(page, 'Множественный выбор')
  await typeOptions(page, ['Есть', 'Нет'])
  // Enter in an empty option goes on to the next question.
  await page.keyboard.press('Enter')
  // The third question has been added and focused, and the empty option left behind isn't sent:
  // only 'Есть' and 'Нет' are expected.
  await expect(texts(page).nth(2)).toBeFocused()
  await page.keyboard.type('Оборудование')
  await typeKind(page, 'Чекбоксы')
  await page.keyboard.press('Tab')
  // Makes this answer required. The first question is so from the start, while the others added
  // later stay optional.
  await page.keyboard.press('Space')
  for (const [text, kind] of [
    ['Вес', 'Число'],
    ['Отпуск', 'Дата'],
    ['О себе', 'Длинный текст'],
  ] as const) {
    await button(page, 'Добавить вопрос').press('Enter')
    await page.keyboard.type(text)
    await typeKind(page, kind)
  }

  // The checkbox question has no option yet, so nothing is sent. The focus goes to its add button,
  // which is why the next Enter adds the option and the typing lands in it.
  await button(page, 'Создать').press('Enter')
  await expect(page.getByText('Добавьте хотя бы один вариант')).toBeVisible()
  await expect(button(page, 'Добавить вариант').last()).toBeFocused()
  await page.keyboard.press('Enter')
  await page.keyboard.type('Гантели')
  await button(page, 'Создать').press('Enter')

  await expect(page.getByText('Анкета создана')).toBeVisible()
  await expect(page.getByText('Не удалось подключиться')).toHaveCount(0)
  await expect(page.getByText('4 шаблона')).toBeVisible()
  await expect(page.getByRole('alertdialog')).toBeHidden()
  // Orders count from 1 in the sequence of writing, and only the two kinds with a choice carry
  // `options`.
  expect(await listSent(page, 'POST')).toEqual([
    {
      name: 'Перед стартом',
      questions: [
        { text: 'Цель на год', typeId: 1, order: 1, required: true },
        { text: 'Опыт', typeId: 3, order: 2, required: false, options: ['Есть', 'Нет'] },
        { text: 'Оборудование', typeId: 4, order: 3, required: true, options: ['Гантели'] },
        { text: 'Вес', typeId: 5, order: 4, required: false },
        { text: 'Отпуск', typeId: 6, order: 5, required: false },
        { text: 'О себе', typeId: 2, order: 6, required: false },
      ],
    },
  ])
})

test('options outlive a change of kind, and the list tells of a new name and a deletion', async ({
  page,
}) => {
  await openTemplates(page)
  await link(page, 'Стартовая анкета').click()
  await expect(options(page)).toHaveCount(8)
  // Kept so that the template's own address can be tried again once it is deleted.
  const editor = page.url()
  const chooseKind = async (kind: string) => {
    await types(page).nth(1).click()
    await page.getByRole('option', { name: kind }).click()
  }
  await chooseKind('Короткий текст')
  // Of the 8 options, the 4 of the second question are hidden by its new kind.
  await expect(options(page)).toHaveCount(4)
  await nameField(page).fill('Знакомство')
  // The delay leaves time to edit a question while the save is still on its way.
  await fault(page, { method: 'PUT', path: `${TEMPLATES}/*`, delayMs: 1500 })
  await button(page, 'Сохранить').click()
  // Typed after the save was pressed, so it isn't part of that request. The answer to the request
  // must not overwrite it, which is checked once the kind has been changed back.
  await texts(page).first().fill('Ваша цель?')
  await expect(page.getByText('Анкета сохранена')).toBeVisible()
  const [sent] = await listSent(page, 'PUT')
  // The options are only put away in the editor: for a short text they must not be sent.
  expect(sent?.questions[1]).toEqual({
    text: 'Сколько вы уже тренируетесь?',
    typeId: 1,
    order: 2,
    required: true,
  })

  await chooseKind('Множественный выбор')
  // The 4 hidden options are back, 4 + 4 = 8, although a save without them lies in between.
  await expect(options(page)).toHaveCount(8)
  await expect(texts(page).first()).toHaveValue('Ваша цель?')
  await button(page, 'Сохранить').click()
  // The button is enabled again when the save is done. Leaving before that could meet a question
  // about unsaved changes, and none is expected below.
  await expect(button(page, 'Сохранить')).toBeEnabled()
  await button(page, 'К списку анкет').click()
  await expect(link(page, 'Знакомство')).toBeVisible()
  await expect(page.getByRole('alertdialog')).toBeHidden()

  await button(page, 'Действия с шаблоном Знакомство').click()
  await page.getByRole('menuitem', { name: 'Удалить' }).click()
  await expect(page.getByText('Шаблон "Знакомство" будет удалён')).toBeVisible()
  await button(page, 'Удалить').click()
  await expect(page.getByText('2 шаблона')).toBeVisible()
  await page.goto(editor)
  await expect(page.getByText('Шаблон не найден')).toBeVisible()
})

test('a trainer reads what each client told at the start', async ({ page, request }) => {
  const trainer = await Session.start(request, TRAINER)
  await signIn(page, TRAINER)
  const open = async (searchTerm: string) => {
    await page.goto(`/clients/${await findClient(trainer, { searchTerm })}/questionnaire`)
    // Waits until the client's data is there. Without it, the check that a text is not shown would
    // pass on a page that is still empty.
    await expect(page.getByText('Уровень подготовки')).toBeVisible()
  }
  const main = page.getByRole('main')

  await open('Киреев')
  await expect(main).toContainText('Набрать 5 кг и подтянуться десять раз')
  await expect(main).toContainText('18 мая 2025 г.')
  const photo = button(page, 'Открыть фото при регистрации 3')
  await photo.click()
  const stage = page.getByRole('dialog')
  await expect(stage.getByRole('img', { name: 'Фото при регистрации' })).toBeVisible()
  await page.keyboard.press('Escape')
  // Closing the viewer by keyboard must return the focus to the photo it was opened from.
  await expect(photo).toBeFocused()

  await open('Ахметов')
  await expect(main).toContainText('Протокол вводной')
  await expect(main).toContainText('12 кг · 12 повт. · тяжесть 2/5')

  await open('Рябинина')
  await expect(main).toContainText('Рыбу и грибы')
  await expect(main).not.toContainText('Астма, ингалятор')

  // Only the first request for answers fails. The rest of the client's data must still be shown
  // beside the error, and the retry then succeeds.
  await fault(page, { path: '/api/v1.0/questionnaires/responses/*', status: 500 })
  await open('Ершов')
  await expect(main).toContainText('Не удалось загрузить ответы на анкету')
  await expect(main).toContainText('23 года')
  await button(page, 'Повторить').click()
  // Label and value stand in separate elements, and their text is joined without a space when it
  // is compared.
  await expect(main).toContainText('ВопросВ детстве ломал ключицу')
})
