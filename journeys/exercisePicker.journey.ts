/*
 * Drives a trainer's program editor in the browser while a separate client session reads the same
 * program over the service. The fixture `readAsClient` finds the active program, signs the page in
 * as the trainer and opens that client's program, so a test starts in the editor. Changes are then
 * made through the page and compared with what the client receives. This is how the second test
 * shows that a trainer's note stays out of the client's answer.
 */
import type { Locator, Page } from '@playwright/test'

import type { AssignedProgram, ProgramSummary } from '@/domain/program'

import { readBody } from './support/answers'
import { expect, test as journey } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const button = (place: Page | Locator, name: string) => place.getByRole('button', { name })
const entry = (page: Page, name: string) => page.getByRole('article', { name })

/** Opens a client's program as the trainer. `readAsClient` reads it as the client. */
const test = journey.extend<{ readAsClient: () => Promise<AssignedProgram> }>({
  // The client session has its own request context, so its sign-in does not mix with the trainer's
  // on the page. Code after `use` runs when the test has ended, which is why the context is
  // disposed last.
  readAsClient: async ({ page, playwright, service }, use) => {
    const context = await playwright.request.newContext({ baseURL: service.origin })
    const client = await Session.start(context, 'client@palvano.test')
    const programs = await readBody<ProgramSummary[]>(client.get('my/program'))
    const id = programs.find(({ status }) => status === 'Active')?.id
    const readAsClient = () => readBody<AssignedProgram>(client.get(`my/program/${id}`))
    await signIn(page, 'trainer@palvano.test')
    await page.goto(`/clients/${(await readAsClient()).clientId}/program`)
    await use(readAsClient)
    await context.dispose()
  },
})

test('exercises come from both libraries, and so does an alternative of another type', async ({
  page,
  readAsClient,
}) => {
  const picker = page.getByRole('dialog')
  const search = picker.getByRole('searchbox')

  await button(page, 'Силовое').click()
  await search.fill('болгарские')
  await button(picker, 'Болгарские приседания').dblclick()
  const squats = entry(page, 'Болгарские приседания')
  await expect(button(squats, 'Сохранить')).toBeVisible()

  await button(page, 'Кардио').click()
  // The search was filled with "болгарские" a moment ago, so an empty box shows that the text is
  // not carried over to the next picker.
  await expect(search).toHaveValue('')
  await button(picker.getByRole('region', { name: 'Базовая библиотека' }), 'Плавание').click()
  await expect(button(entry(page, 'Плавание'), 'Сохранить')).toBeVisible()

  await button(squats, 'Добавить альтернативу').click()
  await search.fill('бег')
  await search.press('ArrowDown')
  await page.keyboard.press('Enter')
  await expect(picker).toBeHidden()
  await button(squats, 'Альтернативы').click()
  await expect(squats.getByText('Кардио · Отдельное предписание')).toBeVisible()

  // The alternative must not become an entry of its own: the last two exercises of the first day
  // are still the two that were added directly.
  const [day] = (await readAsClient()).trainingDays
  const added = day?.exercises.slice(-2).map(({ exerciseName }) => exerciseName)
  expect(added).toEqual(['Болгарские приседания', 'Плавание'])
})

test('the client reads the comment, and never the note', async ({ page, readAsClient }) => {
  const row = entry(page, 'Тяга штанги в наклоне')
  const write = async (name: string, text: string) => {
    await button(row, name).click()
    await page.keyboard.type(text)
    await page.keyboard.press('Control+Enter')
    await expect(row.getByRole('textbox')).toBeHidden()
  }
  await write('Заметка тренера', 'Бережём поясницу')
  await write('Комментарий', 'Пришлите видео')
  await page.reload()
  await expect(row).toContainText('Бережём поясницу')
  await expect(row).toContainText('Пришлите видео')

  // The whole answer is searched as text, so the note would be noticed in whichever field it came.
  const answer = JSON.stringify(await readAsClient())
  expect(answer).toContain('Пришлите видео')
  expect(answer).not.toContain('Бережём поясницу')

  for (const [name, text] of [
    ['Комментарий', 'Пришлите видео'],
    ['Заметка тренера', 'Бережём поясницу'],
  ] as const) {
    await row.hover()
    await button(row.getByRole('group', { name }), 'Удалить').click()
    await expect(row).not.toContainText(text)
  }
})
