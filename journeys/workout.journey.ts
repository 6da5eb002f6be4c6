/*
 * Plays a client's workouts in the browser, with a deload, a replacement, skips, a change of day,
 * a change of plan and an attached film. The page is driven through helpers that work on an
 * exercise's card, while a separate HTTP session reads back what was stored or acts as the
 * trainer. Results may reach the service after the page has moved on, so they are polled for
 * rather than read once.
 */
import type { Page } from '@playwright/test'

import type { AssignedProgram } from '@/domain/program'

import { readBody } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'
import {
  BENCH,
  CLIENT,
  CURLS,
  exercise,
  field,
  press,
  PRESS,
  readIds,
  readResults,
  ROW,
  startWorkout,
  STRETCH,
  TRICEPS,
} from './support/workout'

const CABLE_ROW = 'Тяга горизонтального блока'

/**
 * Exact, because Playwright otherwise matches part of a name: "Изменить" would also find "Изменить
 * результаты".
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

test('a client records a whole workout', async ({ page, request }) => {
  const client = await Session.start(request, CLIENT)
  await startWorkout(page)
  await button(page, 'Разгрузочная').click()
  await button(page, 'Общее утомление').click()
  await expect(page.getByText('Тренер получил уведомление.')).toBeVisible()
  // Four fifths of the usual 37,5. Sets left alone keep this value, so the results below hold 32.5
  // for the first set and 30 for the second.
  await expect(field(page, BENCH, 'Подход 1, вес, кг')).toHaveValue('30')
  await field(page, BENCH, 'Подход 1, вес, кг').fill('32,5')
  await press(page, BENCH, 'Выполнено')
  await expect(exercise(page, BENCH).getByRole('textbox')).toHaveCount(0)
  await expect(page.getByText('1/6')).toBeVisible()

  await press(page, ROW, 'Альтернативы')
  await page.getByRole('button', { name: new RegExp(`^${CABLE_ROW}`) }).click()
  await press(page, CABLE_ROW, 'Выполнено')
  // A replaced exercise needs a reason, so the first press is turned down and the button is
  // pressed again once the reason is filled in.
  await expect(page.getByText('Укажите причину замены упражнения')).toBeVisible()
  await field(page, CABLE_ROW, 'Причина замены').fill('Занята стойка')
  await press(page, CABLE_ROW, 'Выполнено')

  await press(page, PRESS, 'Пропуск')
  // Putting off CURLS takes TRICEPS along, which is why two exercises are still open at the first
  // attempt to finish.
  await press(page, CURLS, 'Позже')
  await expect(page.getByRole('article').last()).toContainText(TRICEPS)
  await press(page, STRETCH, 'Подход')
  await press(page, STRETCH, 'Выполнено')

  await button(page, 'Завершить').click()
  await expect(page.getByText('Осталось отложенных упражнений: 2.')).toBeVisible()
  await press(page, TRICEPS, 'Пропуск')
  // CURLS is not marked as done by hand; finishing records it with these 12 repetitions.
  await field(page, CURLS, 'Подход 1, повторения').fill('12')
  await button(page, 'Завершить').click()
  await expect(page.getByRole('heading', { name: 'Тренировка завершена!' })).toBeVisible()
  const done = page.getByRole('main').getByRole('listitem')
  await expect(done).toHaveText([BENCH, CABLE_ROW, CURLS, STRETCH])

  const deload = { isDeload: true, deloadReasonId: 3 }
  const skipped = { ...deload, status: 'Skipped', sets: [] }
  // Results come in the order of recording, so CURLS is last, although the list on the page shows
  // it before STRETCH. An empty object matches any set, but the array's length must agree, so the
  // number of sets is checked too.
  await expect
    .poll(() => readResults(page, client))
    .toMatchObject([
      { ...deload, status: 'Completed', sets: [{ weight: 32.5 }, { weight: 30 }, {}, {}] },
      { ...deload, status: 'Substituted', substitutionReason: 'Занята стойка' },
      skipped,
      { ...deload, status: 'Completed', sets: [1, 2, 3].map(() => ({ holdSeconds: 30 })) },
      skipped,
      { ...deload, status: 'Completed', sets: [{ reps: 12 }, {}, {}] },
    ])

  await button(page, 'Изменить результаты').click()
  await expect(page.getByText('Тренировка уже записана сегодня')).toBeVisible()
  await press(page, BENCH, 'Изменить')
  await field(page, BENCH, 'Подход 1, повторения').fill('5')
  await press(page, BENCH, 'Сохранить')
  // Still six results: the correction changes the first one in place and leaves its weight at
  // 32.5.
  await expect
    .poll(() => readResults(page, client))
    .toMatchObject([{ sets: [{ weight: 32.5, reps: 5 }, {}, {}, {}] }, {}, {}, {}, {}, {}])
})

test('a workout goes on past midnight, also when all is sent and its page was left', async ({
  page,
  request,
}) => {
  const client = await Session.start(request, CLIENT)
  // The Swedish locale writes a local date as YYYY-MM-DD, which can be joined with a time to set
  // the clock below.
  const yesterday = new Date(Date.now() - 24 * 60 * 60 * 1000).toLocaleDateString('sv')
  const record = async (name: string) => {
    await press(page, name, 'Выполнено')
    await expect(exercise(page, name).getByRole('textbox')).toHaveCount(0)
    // Waits for the first result to arrive; the count of 3 at the end covers the later ones.
    await expect.poll(() => readResults(page, client)).not.toEqual([])
  }
  await page.clock.install({ time: new Date(`${yesterday}T23:50:00`) })
  await signIn(page, CLIENT)
  await page.goto('/c/training')
  await page.getByRole('button', { name: /^Верх A/ }).click()
  await button(page, 'Записать тренировку').click()
  await record(BENCH)
  await page.getByRole('link', { name: 'Назад' }).click()

  // 18 minutes take the clock from 23:50 to 00:08 of the next day.
  await page.clock.fastForward('18:00')
  await page.goto('/c')
  await page.getByRole('link', { name: 'Продолжить тренировку' }).click()
  await record(ROW)
  await page.goto('/c/training')
  await page.getByRole('button', { name: /^Верх A/ }).click()
  await expect(page.getByText('Записано 2/6 упр.')).toBeVisible()
  await button(page, 'Изменить').click()
  await record(PRESS)
  await expect.poll(() => readResults(page, client)).toHaveLength(3)
  expect(readIds(page).date).toBe(yesterday)
})

test('what the trainer changes meanwhile is there when a workout is gone on with', async ({
  page,
  request,
}) => {
  const trainer = await Session.start(request, 'trainer@palvano.test')
  await startWorkout(page)
  // This entry makes BENCH a form the client has touched: it keeps 9 and 37,5 below, while the
  // untouched ROW takes the trainer's 51.
  await field(page, BENCH, 'Подход 1, повторения').fill('9')
  const { programId, trainingDayId } = readIds(page)
  await page.getByRole('link', { name: 'Назад' }).click()

  const program = await readBody<AssignedProgram>(trainer.get(`programs/${programId}`))
  const day = program.trainingDays.find(({ id }) => id === trainingDayId)
  for (const { id, exerciseName, prescription } of day?.exercises ?? []) {
    if (![BENCH, ROW].includes(exerciseName)) continue
    const path = `programs/${programId}/days/${trainingDayId}/exercises/${id}/prescription`
    const technique = { intensityTechniqueId: 0, individualSetPrescriptions: [] }
    await trainer.put(path, { ...prescription, weight: 51, ...technique })
  }
  await page.getByRole('link', { name: 'Продолжить тренировку' }).click()
  await expect(field(page, ROW, 'Подход 1, вес, кг')).toHaveValue('51')
  await expect(exercise(page, ROW)).toContainText('План обновлён')
  await expect(field(page, BENCH, 'Подход 1, повторения')).toHaveValue('9')
  await expect(field(page, BENCH, 'Подход 1, вес, кг')).toHaveValue('37,5')
})

test('a film is enough to record an exercise, once it has arrived', async ({ page, request }) => {
  const client = await Session.start(request, CLIENT)
  await startWorkout(page)
  // One storage request is held for a second, so that the finish button can be seen disabled; the
  // click on it then waits until it is enabled.
  await request.post('/_control/faults', { data: { path: '/_storage/*', delayMs: 1000, times: 1 } })
  await press(page, BENCH, 'Видео')
  await press(page, BENCH, 'Общее')
  // Awaited after the click but started before it, or the event could pass unnoticed.
  const chooser = page.waitForEvent('filechooser')
  await button(page, 'Из галереи').click()
  const buffer = Buffer.from('\0\0\0\x18ftypmp42')
  await (await chooser).setFiles({ name: 'жим.mp4', mimeType: 'video/mp4', buffer })
  await expect(exercise(page, BENCH)).toContainText('жим.mp4')
  await expect(button(page, 'Завершить')).toBeDisabled()
  await button(page, 'Завершить').click()
  await expect(page.getByText('Тренировка завершена!')).toBeVisible()
  await expect(page.getByText(/^Записано/)).toHaveCount(0)
  // One result: the film records BENCH with its prefilled repetitions although it was not marked
  // as done, and the untouched exercises send nothing. `setNumber` is null because the film was
  // added under "Общее", not to a set.
  await expect
    .poll(() => readResults(page, client))
    .toMatchObject([
      { sets: [{ reps: 7 }, { reps: 7 }, {}, {}], attachments: [{ setNumber: null }] },
    ])
})
