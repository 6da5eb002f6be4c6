/*
 * Follows a client through the training pages in a real browser, first with a connection and then
 * without one. The first journey has a workout recorded beforehand and looks at it as results,
 * comparison, history and feedback. The second opens a day online, cuts the services off through a
 * control address and records an exercise offline. Both move through one page, so a step needs the
 * view that the step before it left open.
 */
import type { Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { CLIENT, recordToday } from './support/recordToday'
import { signIn } from './support/signIn'

/**
 * A string matches any part of the accessible name, regardless of case, so "Назад" also finds a
 * button with a longer name that contains it.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })

test('a client looks back at a day, compares it, and reads history and feedback', async ({
  page,
  request,
}) => {
  // Recorded before signing in, so that the workout is there when the pages first load.
  const { program, day, exerciseName } = await recordToday(request)
  await signIn(page, CLIENT)
  await page.getByRole('link', { name: 'Тренировки' }).click()
  await expect(button(page, new RegExp(day.name))).toContainText('Записано сегодня')
  await button(page, new RegExp(day.name)).click()
  await expect(page.getByText(`Записано 1/${day.exercises.length} упр.`)).toBeVisible()

  await button(page, 'Результаты').click()
  const results = page.getByRole('dialog', { name: `Результаты: ${day.name}` })
  const exercise = results.getByRole('listitem').filter({ hasText: exerciseName })
  await expect(exercise).toContainText('Объём: 1 100 кг')
  await exercise.getByRole('button', { name: '62.5 Новый рекорд: максимальный вес' }).click()
  // The hint is a dialog too, and so are the results behind it. The pattern spans the whole text,
  // which rules out the results, as they contain more than this sentence.
  const hint = page
    .getByRole('dialog')
    .filter({ hasText: /^\s*Новый рекорд: максимальный вес\s*$/ })
  await expect(hint).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(hint).toBeHidden()

  await button(page, 'Сравнить').click()
  const comparison = page.getByRole('dialog', { name: `Сравнение: ${day.name}` })
  await expect(comparison.getByRole('listitem').first()).toContainText(/\+\d+\sкг \(\+\d+%\)/)
  // One exercise was recorded today, so the second has nothing to compare.
  await expect(comparison.getByRole('listitem').nth(1)).toContainText('Нет данных')
  const after = comparison.getByLabel('После')
  // Picks the date of "После" for "До" as well. A day compared with itself differs by 0 kg, and
  // just the one recorded exercise is left in the list.
  const today = await after.textContent()
  await comparison.getByLabel('До').click()
  await page.getByRole('option', { name: today ?? '' }).click()
  await expect(comparison.getByText('0 кг (0%)')).toBeVisible()
  await expect(comparison.getByRole('listitem')).toHaveCount(1)
  await button(page, 'Назад к результатам').click()
  await expect(exercise).toBeVisible()
  // The browser's own way back closes the results, so they must have an entry in its history.
  await page.goBack()
  await expect(results).toBeHidden()

  await page.getByRole('link', { name: 'Назад' }).click()
  await page.getByRole('link', { name: 'История' }).click()
  await expect(page.getByLabel('Программа')).toContainText(`${program.name} · активная`)
  await button(page, '1 упражнение с результатом').click()
  await expect(page.getByText('Пошло легко')).toBeVisible()
  await page.getByLabel('Программа').click()
  await page.getByRole('option').last().click()
  // Kept to compare after the reload: the chosen program has to survive it.
  const chosen = await page.getByLabel('Программа').textContent()
  await page.reload()
  await expect(page.getByLabel('Программа')).toHaveText(chosen ?? '')
  await expect(button(page, 'Показать ещё').first()).toBeVisible()

  await page.getByRole('link', { name: 'К тренировкам' }).click()
  await button(page, 'Фидбек тренера').click()
  await expect(page.getByRole('button', { name: 'Слушать' }).first()).toBeVisible()
  await button(page, 'Назад').click()
  await expect(page.getByRole('heading', { name: 'Выберите тренировку' })).toBeVisible()
})

test('without a connection a client sees what was trained, also a moment ago', async ({
  page,
  request,
}) => {
  await signIn(page, CLIENT)
  await page.getByRole('link', { name: 'Тренировки' }).click()
  // The pattern stops before the ending, so it fits the forms of the word after different numbers.
  // The locator is looked up anew at each use and thus still works after the reload.
  const day = button(page, /упражнени/).nth(1)
  await day.click()
  await expect(button(page, 'Результаты')).toBeVisible()
  // The outage must come after the day was opened, because from here on the page can show just
  // what the browser has kept. The reload clears whatever was held in memory.
  await request.post('/_control/outage', { data: { api: true, identity: true } })
  await page.reload()

  await button(page, 'Записать тренировку').click()
  await button(page, 'Выполнено').first().click()
  await page.getByRole('link', { name: 'Назад' }).click()
  await expect(day).toContainText('Записано сегодня')
  await day.click()
  await expect(page.getByText(/Записано 1\/\d упр/)).toBeVisible()
  await button(page, 'Результаты').click()
  // The exercise is shown with the results at once, marked as waiting to be sent.
  await expect(page.getByRole('dialog').getByRole('listitem')).toContainText('В очереди')
  await button(page, 'Сравнить').click()
  await expect(page.getByRole('dialog').getByText('Общий объём')).toBeVisible()
})
