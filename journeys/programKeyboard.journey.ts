import type { Page } from '@playwright/test'

import type { Exercise } from '@/domain/exercise'
import type { ProgramTemplate } from '@/domain/program'
import type { Page as ListPage } from '@/domain/programRequests'

import { readBody } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'

const createTemplate = (trainer: Session): Promise<string> =>
  readBody(
    trainer.post('templates', {
      name: 'Весна',
      splitId: 5,
      clientFeedbackModeId: 2,
      scheduleModeId: 1,
      days: [{ name: 'День 1', dayOfWeek: 1, timesPerWeek: null }],
    }),
  )

async function pick(page: Page, name: string): Promise<void> {
  await page.keyboard.press('Enter')
  await expect(page.getByRole('dialog').getByRole('searchbox')).toBeFocused()
  await page.keyboard.type(name)
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  await expect(page.getByLabel('Подход 1, минимум повторений')).toBeFocused()
}

test('a day is written by keyboard, and stored as it was typed', async ({
  page,
  request,
  isMobile,
}) => {
  test.skip(isMobile, 'a phone has none')
  const trainer = await Session.start(request, TRAINER)
  const id = await createTemplate(trainer)
  const library = await readBody<ListPage<Exercise>>(
    trainer.get('exercises?exerciseTypeId=1&pageSize=50'),
  )
  const names = library.items.map(({ name }) => name)
  const written = names
    .filter((name) => names.every((other) => other === name || !other.includes(name)))
    .slice(0, 7)
    .map((exerciseName, index) => ({
      exerciseName,
      prescription: { sets: 2, repsMin: 3 + index, repsMax: 10 + index },
    }))

  await signIn(page, TRAINER)
  await page.goto(`/programs/${id}`)
  await page.getByRole('button', { name: 'Силовое' }).focus()
  for (const { exerciseName, prescription } of written) {
    await pick(page, exerciseName)
    await page.keyboard.type(String(prescription.repsMin))
    await page.keyboard.press('Tab')
    await page.keyboard.type(String(prescription.repsMax))
    for (const key of ['Shift+Tab', 'Shift+Tab', 'Enter']) await page.keyboard.press(key) // one more set
    await page.keyboard.press('Control+Enter')
    // The next one is looked for while this one is being stored.
    await expect(page.getByRole('button', { name: 'Силовое' })).toBeFocused()
  }
  await expect(page.getByRole('button', { name: 'Сохранить' })).toHaveCount(1) // the template's
  const template = await readBody<ProgramTemplate>(trainer.get(`templates/${id}`))
  expect(template.trainingDays[0]?.exercises).toMatchObject(written)
})

test('seconds are typed where seconds stand', async ({ page, request, isMobile }) => {
  test.skip(isMobile, 'a phone has no keyboard')
  const trainer = await Session.start(request, TRAINER)
  const id = await createTemplate(trainer)
  await signIn(page, TRAINER)
  await page.goto(`/programs/${id}`)
  await page.getByRole('button', { name: 'Мобильность' }).focus()
  await page.keyboard.press('Enter')
  await expect(page.getByRole('dialog').getByRole('searchbox')).toBeFocused()
  await page.keyboard.type('Боковая планка')
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  await expect(page.getByLabel('Секунды').first()).toBeFocused()
  await page.keyboard.type('45')
  await page.keyboard.press('Control+Enter')
  await expect(page.getByRole('button', { name: 'Мобильность' })).toBeFocused()
  await expect(page.getByRole('button', { name: 'Сохранить' })).toHaveCount(1)
  const template = await readBody<ProgramTemplate>(trainer.get(`templates/${id}`))
  expect(template.trainingDays[0]?.exercises).toMatchObject([{ prescription: { holdSeconds: 45 } }])
})
