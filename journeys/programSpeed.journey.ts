import type { Page } from '@playwright/test'

import type { AssignedProgram, ProgramPlan } from '@/domain/program'

import { findClient, readBody } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'

/** What is looked for, and what is planned then. */
const DAYS = [
  [
    { search: 'гакк', name: 'Гакк-приседания', min: 6, max: 8, weight: 80 },
    { search: 'болгарские', name: 'Болгарские приседания', min: 9, max: 11, weight: 24 },
    { search: 'гакк', name: 'Гакк-приседания', min: 10, max: 15, weight: 120 },
  ],
  [
    { search: 'болгарские', name: 'Болгарские приседания', min: 5, max: 7, weight: 32 },
    { search: 'гакк', name: 'Гакк-приседания', min: 12, max: 20, weight: 95 },
  ],
]

type Written = (typeof DAYS)[number][number]

async function createProgram(trainer: Session): Promise<string[]> {
  const clientId = await findClient(trainer, { searchTerm: 'Гвоздева' })
  const drafts = await readBody<{ items: { id: string }[] }>(
    trainer.get('programs/list?status=draft'),
  )
  for (const { id } of drafts.items) await trainer.delete(`programs/${id}`)
  const startDate = new Date().toLocaleDateString('sv', { timeZone: 'Europe/Moscow' })
  const program = { clientId, name: 'Без пауз', splitId: 5, weeks: 4, startDate }
  const id = await readBody<string>(trainer.post('programs/from-scratch', program))
  for (const [index] of DAYS.entries()) {
    const day = { name: `День ${index + 1}`, dayOfWeek: index + 1, timesPerWeek: null }
    await trainer.post(`programs/${id}/days`, day)
  }
  return [id, `/clients/${clientId}/program`]
}

async function press(page: Page, ...keys: string[]): Promise<void> {
  for (const key of keys) await page.keyboard.press(key)
}

/** Nobody waits for the fields: they are there before the fingers. */
async function write(page: Page, { search, name, min, max, weight }: Written): Promise<void> {
  const picker = page.getByRole('dialog')
  await press(page, 'Enter')
  await expect(picker.getByRole('searchbox')).toBeFocused()
  await page.keyboard.type(search)
  await press(page, 'ArrowDown')
  await expect(picker.getByRole('button', { name })).toBeFocused()
  await press(page, 'Enter')
  for (const figure of [min, max, weight]) {
    await page.keyboard.type(String(figure))
    await press(page, 'Tab')
  }
  await press(page, 'Control+Enter')
  await expect(page.getByRole('button', { name: 'Силовое' })).toBeFocused()
}

const readDays = ({ trainingDays }: ProgramPlan) =>
  trainingDays.map(({ exercises }) =>
    exercises.map(({ exerciseName, prescription: { repsMin, repsMax, weight } }) =>
      [exerciseName, repsMin, repsMax, weight].join(' '),
    ),
  )
const written = DAYS.map((exercises) =>
  exercises.map(({ name, min, max, weight }) => [name, min, max, weight].join(' ')),
)

for (const delay of [0, 150, 400, 3000]) {
  test(`loads typed without a pause are stored as typed, with answers after ${delay} ms`, async ({
    page,
    request,
    isMobile,
  }) => {
    test.skip(isMobile, 'a phone has no keyboard')
    const trainer = await Session.start(request, TRAINER)
    const [id = '', address = ''] = await createProgram(trainer)
    await signIn(page, TRAINER)
    await page.goto(address)
    await page.getByRole('button', { name: 'Силовое' }).waitFor()
    await request.post('/_control/faults', { data: { path: '/api/*', delayMs: delay } })
    for (const [index, exercises] of DAYS.entries()) {
      await page.getByRole('button', { name: `${index + 1} День` }).click()
      // What was typed is stored before another day is shown.
      const day = page.getByRole('region', { name: `День ${index + 1}` })
      await expect(day).toBeVisible({ timeout: 45_000 })
      await page.getByRole('button', { name: 'Силовое' }).focus()
      for (const exercise of exercises) await write(page, exercise)
    }
    await page.getByRole('button', { name: 'Активировать' }).click()
    await expect(page.getByText('Программа активирована')).toBeVisible({ timeout: 45_000 })
    await request.delete('/_control/faults')
    // The client gets all of it.
    const program = await readBody<AssignedProgram>(trainer.get(`programs/${id}`))
    expect(program.status).toBe('Active')
    expect(readDays(program)).toEqual(written)
  })
}

test('a refused exercise leaves the day, and opens with what was typed when it is picked again', async ({
  page,
  request,
  isMobile,
}) => {
  test.skip(isMobile, 'a phone has no keyboard')
  const trainer = await Session.start(request, TRAINER)
  const [id = '', address = ''] = await createProgram(trainer)
  await signIn(page, TRAINER)
  await page.goto(address)
  await page.getByRole('button', { name: 'Силовое' }).focus()
  const path = `/api/v1.0/programs/${id}/days/*/exercises`
  const refusal = { method: 'POST', path, status: 500, delayMs: 1000, times: 1 }
  await request.post('/_control/faults', { data: refusal })
  const [[squat] = []] = DAYS
  if (!squat) return
  await write(page, squat)
  await page.getByRole('button', { name: 'Активировать' }).click()
  await expect(page.getByText('Не удалось добавить упражнение')).toBeVisible()
  await expect(page.getByText('Нет упражнений в этом дне')).toBeVisible()
  await expect(page.getByText('Программа в черновике')).toBeVisible()

  await page.getByRole('button', { name: 'Силовое' }).click()
  await page.getByRole('dialog').getByRole('searchbox').fill(squat.search)
  await page.getByRole('dialog').getByRole('button', { name: squat.name }).click()
  await expect(page.getByLabel('Подход 1, вес, кг')).toHaveValue(String(squat.weight))
  await page.getByRole('button', { name: 'Активировать' }).click()
  await expect(page.getByText('Программа активирована')).toBeVisible()
  const program = await readBody<AssignedProgram>(trainer.get(`programs/${id}`))
  expect(readDays(program)).toEqual([written[0]?.slice(0, 1), []])
})
