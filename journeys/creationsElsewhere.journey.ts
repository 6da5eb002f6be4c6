/*
 * Checks that a page can tell its own new record from one that another device creates at the same
 * time, even when the answer to its request is lost. Faults are added through addFault: a drop
 * 'before' means the record was not stored, a drop 'after' means it was stored but the answer
 * never came. The first test follows questionnaires through both cases and counts the results. The
 * rest come from the CREATIONS table, one test for each kind of record, all with the same course.
 */
import type { APIRequestContext, Page } from '@playwright/test'

import type { QuestionnaireTemplate, QuestionnaireTemplateSummary } from '@/domain/questionnaire'

import { findClient, readBody } from './support/answers'
import { expect } from './support/journey'
import type { Session } from './support/session'
import { test } from './support/signedIn'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'
const FAILED = 'Не удалось подключиться к серверу'
/**
 * Expected when the page cannot learn whether the record was stored, as opposed to FAILED, where
 * it was not.
 */
const UNKNOWN = 'Ответ сервера потерялся'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

/**
 * The path is given without the API prefix. A fault without times stays in force until the faults
 * are deleted.
 */
const addFault = (request: APIRequestContext, method: string, path: string, fault: object) =>
  request.post('/_control/faults', { data: { method, path: `/api/v1.0/${path}`, ...fault } })

async function writeQuestionnaire(page: Page, name: string): Promise<void> {
  await page.goto('/questionnaires')
  await button(page, 'Создать анкету').click()
  await page.getByRole('textbox', { name: 'Название анкеты' }).fill(name)
}

test('two devices write questionnaires at once, and every text arrives', async ({
  page,
  request,
  browser,
  baseURL,
  signIn: startSession,
}) => {
  const list = 'questionnaires/templates'
  const question = page.getByRole('textbox', { name: 'Текст вопроса' })
  // A page made from the browser gets a context of its own, so the two sign-ins do not share
  // cookies.
  const other = await browser.newPage({ baseURL })
  for (const device of [page, other]) await signIn(device, TRAINER)
  await writeQuestionnaire(page, 'Старт')
  await question.fill('Цель')
  // Both questionnaires get the same name, so just the question text can tell them apart.
  await writeQuestionnaire(other, 'Старт')
  await other.getByRole('textbox', { name: 'Текст вопроса' }).fill('Опыт')
  await button(other, 'Создать').click()
  await expect(other.getByText('Анкета создана')).toBeVisible()
  await other.close()

  await addFault(request, 'POST', list, { drop: 'before', times: 1 })
  await button(page, 'Создать').click()
  await expect(page.getByText(FAILED)).toBeVisible()
  // After a failed request the form must keep what was typed.
  await expect(question).toHaveValue('Цель')

  // Stored, but neither the answer nor the list arrives.
  await question.fill('Вес')
  await addFault(request, 'POST', list, { drop: 'after', times: 1 })
  // Has no times, so each reading of the list fails until the faults are cleared below. The page
  // then cannot look up whether its record arrived.
  await addFault(request, 'GET', list, { drop: 'before' })
  await button(page, 'Создать').click()
  await expect(page.getByText(UNKNOWN)).toBeVisible()
  await request.delete('/_control/faults')
  // The text changes after the unknown outcome, so the next press must create a further record and
  // not settle for the stored one with 'Вес'.
  await question.fill('Рост')
  await button(page, 'Создать').click()
  await expect(page.getByText('Анкета создана')).toBeVisible()

  const trainer = await startSession('trainer')
  const summaries = await readBody<QuestionnaireTemplateSummary[]>(trainer.get(list))
  const templates = await Promise.all(
    summaries
      .filter(({ name }) => name === 'Старт')
      .map(({ id }) => readBody<QuestionnaireTemplate>(trainer.get(`${list}/${id}`))),
  )
  // 'Цель' is absent because its request was dropped before it was stored. Promise.all keeps the
  // order of the summaries, so the texts also check the order of the list.
  expect(templates.map(({ questions }) => questions[0]?.text)).toEqual(['Опыт', 'Вес', 'Рост'])
})

/**
 * Describes one kind of record for the shared test. The path serves twice: the other device posts
 * to it, and the faults are set on it.
 */
interface Creation {
  /** The path of the request that creates the record. */
  path: string
  /** Opens the form and fills it in. */
  write: (page: Page, clientId: string) => Promise<void>
  /**
   * The exact label of the button that sends the form.
   */
  submit: string
  /** What another device creates meanwhile. */
  elsewhere: (clientId: string) => object
  /**
   * The message that must appear although the answer was lost.
   */
  success: string
}

/**
 * The keys become the beginnings of the test titles.
 */
const CREATIONS: Record<string, Creation> = {
  'a check-in template': {
    path: 'check-in-templates',
    async write(page) {
      await page.goto('/checkin-templates')
      await button(page, 'Создать шаблон').click()
      await page.getByRole('textbox', { name: 'Название шаблона' }).fill('Отпуск')
    },
    submit: 'Создать',
    // Has the same name as the typed template, so a page that compared names alone would mistake
    // it for its own.
    elsewhere: () => ({
      name: 'Отпуск',
      fields: [{ label: 'Сон', typeId: 5, order: 1, required: true }],
      measurementPointIds: [],
    }),
    success: 'Шаблон чек-ина создан',
  },
  'an invitation link': {
    path: 'onboarding-links',
    async write(page) {
      await page.goto('/onboarding-links')
      // More than one button may carry this label, and a click on several matches would fail.
      await button(page, 'Создать ссылку').first().click()
      await page.getByLabel('Название').fill('Для новичков')
    },
    submit: 'Создать',
    elsewhere: () => ({ title: 'Для новичков', maxUses: 1, expiryDays: 30 }),
    success: 'Ссылка создана',
  },
  'a pose': {
    path: 'pose-templates',
    async write(page) {
      await page.goto('/settings?section=poses')
      await button(page, 'Добавить').click()
      await page.getByRole('textbox', { name: 'Название новой позы' }).fill('Мостик')
    },
    submit: 'Добавить',
    // Here the names differ, so a page that took any new record for its own would be caught.
    elsewhere: () => ({ name: 'Бицепс', displayOrder: 7 }),
    success: 'Поза добавлена',
  },
  'a template': {
    path: 'templates',
    async write(page) {
      await page.goto('/programs/new')
      await page.getByRole('combobox', { name: 'Режим' }).click()
      await page.getByRole('option').last().click()
    },
    submit: 'Сохранить',
    elsewhere: () => ({
      name: 'Новая программа',
      splitId: 1,
      clientFeedbackModeId: 1,
      scheduleModeId: 1,
      days: [
        { name: 'Тренировка A', dayOfWeek: 1 },
        { name: 'Тренировка B', dayOfWeek: 3 },
        { name: 'Тренировка C', dayOfWeek: 5 },
      ],
    }),
    success: 'Программа создана',
  },
  'an own program': {
    path: 'my-training/from-scratch',
    async write(page) {
      await page.goto('/self-training')
      await page.getByRole('button', { name: /^Сменить/ }).click()
      await page.getByLabel('Название').fill('Весна')
    },
    submit: 'Создать',
    elsewhere: () => ({ name: 'Лето', splitId: 1, weeks: 4, startDate: '2030-06-01' }),
    success: 'Программа создана',
  },
  'a client’s program': {
    path: 'programs/from-scratch',
    async write(page, clientId) {
      await page.goto(`/clients/${clientId}/program`)
      await button(page, 'Новый мезоцикл').click()
      await page.getByRole('tab', { name: 'С нуля' }).click()
      await page.getByLabel('Название программы').fill('Весна')
    },
    submit: 'Создать с нуля',
    // The other device adds its program to the same client whose page is open, which is why this
    // entry uses the id in both functions.
    elsewhere: (clientId) => ({
      clientId,
      name: 'Лето',
      splitId: 1,
      weeks: 8,
      startDate: '2030-06-01',
    }),
    success: 'Черновик мезоцикла создан',
  },
}

for (const [name, { path, write, submit, elsewhere, success }] of Object.entries(CREATIONS)) {
  test(`${name} that another device adds meanwhile is not taken for the typed one`, async ({
    page,
    request,
    signIn: startSession,
  }) => {
    const trainer: Session = await startSession('trainer')
    const clientId = await findClient(trainer, { searchTerm: 'Белов' })
    await signIn(page, TRAINER)
    await write(page, clientId)
    // Created after the form was opened, so the record is new from the page's point of view. The
    // 201 makes sure that it really exists before the faults begin.
    expect((await trainer.post(path, elsewhere(clientId))).status()).toBe(201)

    // Nothing typed is stored on this attempt, and the one new record is the other device's. The
    // page must report a failure instead of taking that record for its own.
    await addFault(request, 'POST', path, { drop: 'before', times: 1 })
    await button(page, submit).click()
    await expect(page.getByText(FAILED)).toBeVisible()
    // Now the typed record is stored and its answer lost. The list can still be read, unlike in
    // the questionnaire test, so the page must end with success.
    await addFault(request, 'POST', path, { drop: 'after', times: 1 })
    await button(page, submit).click()
    await expect(page.getByText(success)).toBeVisible()
  })
}
