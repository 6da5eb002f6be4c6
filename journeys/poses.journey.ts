/*
 * Two journeys through the pose settings of a trainer, one adding poses and one renaming and
 * deleting them. The first uses the fault endpoint of the test service to make the list fail, then
 * come late, and to lose the answer to a creation. It then reads the poses through a separate API
 * session, so that the stored result is checked and not only the page.
 */
import type { Page } from '@playwright/test'

import type { PoseTemplate } from '@/domain/progress'

import { readBody } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true })
const pose = (page: Page, name: string) => page.getByRole('listitem').filter({ hasText: name })

/**
 * The caller's fields are spread over the path, so one call can set a method, a status, a delay or
 * a lost answer for the pose requests.
 */
const fault = (page: Page, answer: object) =>
  page.request.post('/_control/faults', {
    data: { path: '/api/v1.0/pose-templates*', ...answer },
  })

test('a trainer names poses of their own, quicker than the list comes', async ({
  page,
  playwright,
  service,
}) => {
  await signIn(page, TRAINER)
  // The failure is used up by the first load, so the retry below gets the real list. Until then
  // adding must stay disabled.
  await fault(page, { method: 'GET', status: 500, times: 1 })
  await page.goto('/settings?section=poses')
  await expect(page.getByText('Не удалось загрузить позы')).toBeVisible()
  await expect(button(page, 'Добавить')).toBeDisabled()
  await button(page, 'Повторить').click()
  await expect(pose(page, 'Спереди').getByText('Системная')).toBeVisible()

  // Without "times" the delay also holds for later loads, so the second name is typed while the
  // list may still be on its way.
  await fault(page, { method: 'GET', delayMs: 1500 })
  // The first creation is carried out but its answer is lost. The page has to recover without a
  // message and without creating the pose twice.
  await fault(page, { method: 'POST', drop: 'after', times: 1 })
  for (const name of ['Бицепс', ' Мостик ']) {
    await button(page, 'Добавить').press('Enter')
    await expect(field(page, 'Название новой позы')).toBeFocused()
    // Enter on the empty field must neither submit nor close it, since the typing goes on in the
    // same field.
    await page.keyboard.press('Enter')
    await page.keyboard.type(name)
    await page.keyboard.press('Enter')
    await expect(field(page, 'Название новой позы')).toBeHidden()
  }
  await expect(pose(page, 'Мостик')).toBeVisible()
  await expect(page.getByText('Не удалось подключиться')).toHaveCount(0)
  // This context has its own sign-in, apart from the page's, and has to be disposed of by hand.
  const context = await playwright.request.newContext({ baseURL: service.origin })
  const trainer = await Session.start(context, TRAINER)
  const poses = await readBody<PoseTemplate[]>(trainer.get('pose-templates'))
  await context.dispose()
  // The last three poses prove both names were stored once, in order and trimmed. A doubled
  // «Бицепс» would push «Ноги» out of the slice and fail.
  expect(poses.slice(-3)).toMatchObject([
    { name: 'Ноги', displayOrder: 6 },
    { name: 'Бицепс', displayOrder: 7 },
    { name: 'Мостик', displayOrder: 8 },
  ])
})

test('a pose is renamed, and stays while photos show it', async ({ page }) => {
  await signIn(page, TRAINER)
  await page.goto('/settings?section=poses')
  await button(page, 'Переименовать позу «Пресс»').click()
  await field(page, 'Название позы').fill('Живот')
  await page.keyboard.press('Escape')
  // Opening the field again after Escape must show the old name, not the abandoned «Живот».
  await button(page, 'Переименовать позу «Пресс»').click()
  await expect(field(page, 'Название позы')).toHaveValue('Пресс')
  await field(page, 'Название позы').fill('Пресс крупно')
  await page.keyboard.press('Enter')
  await expect(pose(page, 'Пресс крупно')).toBeVisible()

  // Both poses go through the same two presses and only the outcome differs: the one with photos
  // is refused, the other is deleted. The exact match keeps «Удалить» apart from the longer names
  // of the buttons in the list.
  for (const [name, outcome] of [
    ['Пресс крупно', 'Есть фото с этой позой, её нельзя удалить'],
    ['Ноги', 'Поза удалена'],
  ] as const) {
    await button(page, `Удалить позу «${name}»`).click()
    await button(page, 'Удалить').click()
    await expect(page.getByText(outcome)).toBeVisible()
  }
  await expect(pose(page, 'Ноги')).toBeHidden()
  await expect(pose(page, 'Пресс крупно')).toBeVisible()
})
