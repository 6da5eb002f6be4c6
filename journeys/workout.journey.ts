import type { Page } from '@playwright/test'

import { expect, test } from './support/journey'
import {
  BENCH,
  CURLS,
  exercise,
  field,
  press,
  PRESS,
  readResults,
  ROW,
  startWorkout,
  STRETCH,
  TRICEPS,
} from './support/workout'

const CABLE_ROW = 'Тяга горизонтального блока'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

test('a client records a whole workout', async ({ page, request }) => {
  await startWorkout(page)
  await button(page, 'Разгрузочная').click()
  await button(page, 'Общее утомление').click()
  await expect(page.getByText('Тренер получил уведомление.')).toBeVisible()
  await expect(field(page, BENCH, 'Подход 1, вес, кг')).toHaveValue('30')
  await field(page, BENCH, 'Подход 1, вес, кг').fill('32,5')
  await press(page, BENCH, 'Выполнено')
  await expect(exercise(page, BENCH).getByRole('textbox')).toHaveCount(0)
  await expect(page.getByText('1/6')).toBeVisible()

  await press(page, ROW, 'Альтернативы')
  await page.getByRole('button', { name: new RegExp(`^${CABLE_ROW}`) }).click()
  await press(page, CABLE_ROW, 'Выполнено')
  await expect(page.getByText('Укажите причину замены упражнения')).toBeVisible()
  await field(page, CABLE_ROW, 'Причина замены').fill('Занята стойка')
  await press(page, CABLE_ROW, 'Выполнено')

  await press(page, PRESS, 'Пропуск')
  await press(page, CURLS, 'Позже')
  await expect(page.getByRole('article').last()).toContainText(TRICEPS)
  await press(page, STRETCH, 'Выполнено')

  await button(page, 'Завершить').click()
  await expect(page.getByText('Осталось отложенных упражнений: 2.')).toBeVisible()
  await press(page, TRICEPS, 'Пропуск')
  await field(page, CURLS, 'Подход 1, повторения').fill('12')
  await button(page, 'Завершить').click()
  await expect(page.getByRole('heading', { name: 'Тренировка завершена!' })).toBeVisible()
  const done = page.getByRole('main').getByRole('listitem')
  await expect(done).toHaveText([BENCH, CABLE_ROW, CURLS, STRETCH])

  const deload = { isDeload: true, deloadReasonId: 3 }
  const skipped = { ...deload, status: 'Skipped', sets: [] }
  await expect
    .poll(() => readResults(page, request))
    .toMatchObject([
      { ...deload, status: 'Completed', sets: [{ weight: 32.5 }, { weight: 30 }, {}, {}] },
      { ...deload, status: 'Substituted', substitutionReason: 'Занята стойка' },
      skipped,
      { ...deload, status: 'Completed', sets: [{ holdSeconds: 30 }, { holdSeconds: 30 }] },
      skipped,
      { ...deload, status: 'Completed', sets: [{ reps: 12 }, {}, {}] },
    ])

  await button(page, 'Изменить результаты').click()
  await expect(page.getByText('Тренировка уже записана сегодня')).toBeVisible()
  await press(page, BENCH, 'Изменить')
  await field(page, BENCH, 'Подход 1, повторения').fill('5')
  await press(page, BENCH, 'Сохранить')
  await expect
    .poll(() => readResults(page, request))
    .toMatchObject([{ sets: [{ weight: 32.5, reps: 5 }, {}, {}, {}] }, {}, {}, {}, {}, {}])
})
