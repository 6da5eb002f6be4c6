/*
 * Builds up a training template in the browser and checks the outcome on the page, in the template
 * the service holds and in the requests it has recorded. openTemplate creates the template over
 * the API, signs the page in and returns a reader, which a test calls after its clicks. The
 * locators rest on roles and Russian labels, so new wording on the page breaks them. One test
 * fills a day with exercises; the other works on the days themselves.
 */
import type { APIRequestContext, Locator, Page } from '@playwright/test'

import type { ProgramTemplate } from '@/domain/program'
import type { NewTrainingDay } from '@/domain/programRequests'

import { readBody } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'
const SQUATS = 'Болгарские приседания'

/**
 * Playwright applies `exact` to string names and ignores it for a regular expression, so a pattern
 * has to bring its own anchors.
 */
const button = (place: Page | Locator, name: string | RegExp) =>
  place.getByRole('button', { name, exact: true })
const exercise = (page: Page, name: string) => page.getByRole('article', { name })
const days = (page: Page) =>
  page
    .getByRole('region', { name: 'Тренировочные дни' })
    .getByRole('list')
    .first()
    .getByRole('listitem')

/**
 * The day's name is part of the button's label and is matched exactly, so pass the current name;
 * "Ноги" does not hit "Ноги (копия)".
 */
async function choose(page: Page, day: string, entry: string): Promise<void> {
  await button(page, `Действия с днём ${day}`).click()
  await page.getByRole('menuitem', { name: entry }).click()
}

async function addExercise(page: Page, type: string, library: string, name: string) {
  const picker = page.getByRole('dialog')
  await button(page, type).click()
  await picker.getByRole('searchbox').fill(name)
  await picker.getByRole('region', { name: library }).getByRole('button', { name }).click()
  // The exercise's own save button shows that its form is open, so the caller can fill in fields
  // right away.
  await expect(button(exercise(page, name), 'Сохранить')).toBeVisible()
}

/** Creates and opens a template. Resolves to a function that reads it from the service. */
async function openTemplate(page: Page, request: APIRequestContext, days: NewTrainingDay[]) {
  // This session talks to the API beside the page, which signs in by itself below. Inside this
  // function `days` is the parameter and hides the locator of the same name.
  const trainer = await Session.start(request, TRAINER)
  const settings = { name: 'Весна', splitId: 5, clientFeedbackModeId: 2, scheduleModeId: 1 }
  const id = await readBody<string>(trainer.post('templates', { ...settings, days }))
  await signIn(page, TRAINER)
  await page.goto(`/programs/${id}`)
  return () => readBody<ProgramTemplate>(trainer.get(`templates/${id}`))
}

test('an empty template gets a day with all that is trained', async ({ page, request }) => {
  const read = await openTemplate(page, request, [])
  await expect(page.getByText('Нет тренировочных дней')).toBeVisible()
  await button(page, 'Добавить день').click()

  await addExercise(page, 'Силовое', 'Мои упражнения', SQUATS)
  // The exercise's own save button is not clicked in this test. That 6 and the note are stored in
  // the end shows that saving the template takes the open form along.
  await page.getByLabel('Подход 1, минимум повторений').fill('6')
  await page.getByLabel('Заметка тренера').fill('Колено за носок')
  await button(page, 'Сохранить').first().click() // the template's own button
  await expect(page.getByText('Программа сохранена')).toBeVisible()
  await addExercise(page, 'Кардио', 'Базовая библиотека', 'Плавание')
  await button(page, 'Отмена').click()

  for (const name of [SQUATS, 'Плавание']) {
    await exercise(page, name).getByRole('checkbox').click()
  }
  await button(page, 'Объединить в суперсет').click()
  await expect(exercise(page, 'Плавание')).toContainText('SS')
  await button(page, 'Разбить').click()
  await expect(exercise(page, 'Плавание')).not.toContainText('SS')

  const picker = page.getByRole('dialog')
  await button(exercise(page, SQUATS), 'Добавить альтернативу').click()
  await picker.getByRole('searchbox').fill('бег')
  // Once the squats are gone, the list answers the search; without this wait the next click could
  // land in the unfiltered list.
  await expect(picker.getByRole('button', { name: SQUATS })).toBeHidden()
  await picker.getByRole('button', { name: /^Бег/ }).first().click()
  await expect(picker).toBeHidden()

  const squats = {
    exerciseName: SQUATS,
    note: 'Колено за носок',
    prescription: { repsMin: 6 },
    allowedSubstitutions: [{ exerciseTypeId: 2 }],
  }
  const [day] = (await read()).trainingDays
  // toMatchObject ignores extra keys but not extra array entries: the day must hold exactly these
  // two exercises, in this order.
  expect(day?.exercises).toMatchObject([squats, { exerciseName: 'Плавание' }])

  const answer = await request.get('/_control/requests?path=/api/*/templates/*')
  const requests: { method: string; path: string; body: object }[] = await answer.json()
  const find = (method: string, path: RegExp) =>
    requests.find((one) => one.method === method && path.test(one.path))
  expect(find('POST', /groups$/)?.body).toMatchObject({ typeId: 1 })
  expect(find('DELETE', /groups/)?.path).toMatch(/templates\/[^/]+\/groups\/[^/]+$/)
  const alternative = find('POST', /substitutions$/)?.body
  // Running must not inherit the measures of the squats it replaces: it is sent with a duration,
  // and without a weight key, not even a null one.
  expect(alternative).toMatchObject({ durationSeconds: 1200 })
  expect(alternative).not.toHaveProperty('weight')
})

test('the days of a template are named, scheduled, copied, moved and deleted', async ({
  page,
  request,
}) => {
  const read = await openTemplate(page, request, [
    { name: 'День 1', dayOfWeek: 1, timesPerWeek: null },
  ])
  await button(page, 'День 1').click()
  await page.keyboard.type('Ноги')
  await page.keyboard.press('Enter')
  await page.getByRole('combobox', { name: 'День недели тренировки' }).click()
  await page.getByRole('option', { name: 'Суббота' }).click()
  // The text of neighbouring elements is joined without spaces: name, weekday and number of
  // exercises.
  await expect(days(page)).toContainText(['НогиСуббота0 упражнений'])

  await choose(page, 'Ноги', 'Дублировать день')
  await expect(button(page, 'Ноги (копия)')).toBeVisible()
  await button(page, 'Переместить «Ноги (копия)» выше').click()
  await expect(days(page)).toContainText(['Ноги (копия)', 'Ноги'])
  await choose(page, 'Ноги (копия)', 'Удалить день')
  await button(page, 'Удалить').click()
  await expect(page.getByText('День удалён')).toBeVisible()
  await page.reload()
  await expect(days(page)).toContainText(['НогиСуббота0 упражнений'])
  // Given an array, toContainText is content with a matching subset, so the line above would
  // overlook a leftover copy. This comparison fails on a second day.
  expect((await read()).trainingDays).toMatchObject([{ name: 'Ноги', dayOfWeek: 6 }])
})
