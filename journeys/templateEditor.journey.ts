/*
 * Checks that the template editor keeps the trainer's changes when a save is slow, fails or loses
 * its answer, and when the trainer leaves the page or signs out. The tests register faults through
 * `fail` before the step that sends the request, then look at the page, the stored template or the
 * recorded requests. Two tests begin with a new template, the other two with an existing one that
 * findTemplate looks up by name.
 */
import type { Locator, Page } from '@playwright/test'

import type { ProgramTemplate, TemplateSummary } from '@/domain/program'
import type { Page as ListPage } from '@/domain/programRequests'

import { readBody } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn, signOut } from './support/signIn'

const TRAINER = 'trainer@palvano.test'
const ANY_TEMPLATE = '/api/v1.0/templates/*'

const button = (place: Page | Locator, name: string | RegExp) =>
  place.getByRole('button', { name, exact: true })
const nameField = (page: Page) => page.getByLabel('Название программы')
/**
 * `fault` is spread last, so a `path` of its own replaces the default. Creating and duplicating
 * need that, as they post to other paths than a single template's.
 */
const fail = (page: Page, fault: object) =>
  page.request.post('/_control/faults', { data: { path: ANY_TEMPLATE, ...fault } })

async function choose(page: Page, select: string, option: string): Promise<void> {
  await page.getByRole('combobox', { name: select }).click()
  await page.getByRole('option', { name: option }).click()
}

/**
 * Demands exactly one hit, so that a test cannot go on with the wrong template. After that check
 * the empty string merely satisfies the type.
 */
async function findTemplate(trainer: Session, name: string): Promise<string> {
  const found = trainer.get(`templates?searchTerm=${encodeURIComponent(name)}`)
  const { items } = await readBody<ListPage<TemplateSummary>>(found)
  expect(items).toHaveLength(1)
  return items[0]?.id ?? ''
}

/**
 * Returns the bodies of the PUT requests in the order they were recorded. Those answered with a
 * fault are among them, and so are those sent by a Session instead of the page.
 */
async function writtenHeaders(page: Page): Promise<{ name: string }[]> {
  const answer = await page.request.get('/_control/requests', { params: { path: ANY_TEMPLATE } })
  const requests: { method: string; body: { name: string } }[] = await answer.json()
  return requests.filter(({ method }) => method === 'PUT').map(({ body }) => body)
}

test('a template is made from nothing, and goes on where it was begun', async ({ page }) => {
  await signIn(page, TRAINER)
  await page.goto('/programs')
  await page.getByRole('tab', { name: 'Шаблоны' }).click()
  await page.getByRole('link', { name: 'Создать шаблон' }).click()
  await choose(page, 'Сплит', 'Верх / Низ')
  await expect(page.getByRole('listitem').filter({ hasText: 'Низ B' })).toContainText('Пятница')
  await choose(page, 'Расписание', 'По частоте')
  // By frequency, the weekday entries give way to one entry for each kind of day. A single item
  // may match "Низ" here, since Playwright refuses a text check on several elements.
  await expect(page.getByRole('listitem').filter({ hasText: 'Низ' })).toContainText('2 раза/нед.')
  await expect(page.getByText('4 тренировки/нед.')).toBeVisible()

  await nameField(page).fill(' ')
  await button(page, 'Сохранить').click()
  await expect(page.getByText('Укажите название программы')).toBeVisible()
  await expect(nameField(page)).toBeFocused()

  // The name is saved, but the answer is lost.
  await nameField(page).fill('Весна')
  const creation = { method: 'POST', path: '/api/v1.0/templates' }
  // `times: 1` spoils a single answer, so one click must still lead to a created template with an
  // id in its address.
  await fail(page, { ...creation, drop: 'after', times: 1 })
  await button(page, 'Сохранить').click()
  await expect(page.getByText('Программа создана')).toBeVisible()
  await expect(page).toHaveURL(/\/programs\/[\da-f-]{36}$/)

  await fail(page, { method: 'PUT', delayMs: 1000 })
  await nameField(page).fill('Весна 2')
  await button(page, 'Сохранить').click()
  // The save of "Весна 2" is held up for a second while 027 is added at the end. Its answer must
  // not put the field back to the name that was sent.
  await nameField(page).press('End')
  await page.keyboard.type('027')
  await expect(page.getByText('Программа сохранена')).toBeVisible()
  await expect(nameField(page)).toHaveValue('Весна 2027')
  await page.goBack()
  // One step back reaches the list, so the change from the address of a new template to that with
  // the id must not leave a history entry of its own.
  await expect(page).toHaveURL('/programs')

  await page.getByRole('tab', { name: 'Шаблоны' }).click()
  // With an array, toHaveText also compares the number of links. It would fail if the lost answer
  // had led to a second template, or if 027, typed after the save was sent, had not been stored on
  // leaving.
  await expect(page.getByRole('link', { name: /^Весна/ })).toHaveText(['Весна 2027'])
  await page.getByRole('link', { name: 'Весна 2027' }).click()

  // An empty name is replaced by the old one; the other changes are saved.
  await expect(nameField(page)).toHaveValue('Весна 2027')
  await nameField(page).fill('')
  await choose(page, 'Сплит', 'Своя')
  await page.goBack()
  await page.getByRole('tab', { name: 'Шаблоны' }).click()
  await page.getByRole('link', { name: 'Весна 2027' }).click()
  await expect(page.getByRole('combobox', { name: 'Сплит' })).toHaveText('Своя')
  await button(page, 'Удалить программу').click()
  await button(page.getByRole('alertdialog'), 'Удалить').click()
  await expect(page).toHaveURL('/programs')
})

test('what is typed while a new template is on its way stays, and a copy has its own address', async ({
  page,
}) => {
  await signIn(page, TRAINER)
  await page.goto('/programs/new')
  await fail(page, { method: 'POST', path: '/api/v1.0/templates', delayMs: 1000 })
  await nameField(page).fill('Осень')
  await button(page, 'Сохранить').click()
  await nameField(page).press('End')
  // Seven keys at 200 ms take about 1.4 seconds, longer than the delay of 1 second, so the answer
  // and the new address arrive in the middle of the typing.
  await page.keyboard.type(' и зима', { delay: 200 })
  await expect(page).toHaveURL(/\/programs\/[\da-f-]{36}$/)
  await expect(nameField(page)).toHaveValue('Осень и зима')
  await expect(nameField(page)).toBeFocused()
  const original = page.url()

  await fail(page, { method: 'POST', path: '*/duplicate', drop: 'after', times: 1 })
  await button(page, 'Дублировать').click()
  await expect(nameField(page)).toHaveValue('Осень и зима (копия)')
  await nameField(page).fill('Весна')
  // Leaving the copy stores its new name, as the list shows at the end. The original must come
  // back under its own address with its own name.
  await page.goBack()
  await expect(page).toHaveURL(original)
  await expect(nameField(page)).toHaveValue('Осень и зима')
  await page.getByRole('link', { name: 'Программы' }).first().click()
  await page.getByRole('tab', { name: 'Шаблоны' }).click()
  await expect(page.getByRole('link', { name: 'Весна', exact: true })).toBeVisible()
})

test('who leaves while the service fails isn’t held up, and can send the same again', async ({
  page,
  request,
}) => {
  const trainer = await Session.start(request, TRAINER)
  const id = await findTemplate(trainer, 'Здоровая спина')
  await signIn(page, TRAINER)
  await page.goto(`/programs/${id}`)
  await expect(nameField(page)).toHaveValue('Здоровая спина')

  // Changed on another device meanwhile.
  await trainer.put(`templates/${id}`, {
    name: 'Здоровая спина',
    splitId: 3,
    clientFeedbackModeId: 2,
    scheduleModeId: 1,
    weekdaysByDayId: {},
  })

  await nameField(page).fill('Крепкая спина')
  // Two failures are used up by the save on leaving and by the first retry; the second retry gets
  // through.
  await fail(page, { method: 'PUT', status: 500, times: 2 })
  await page.getByRole('main').getByRole('link', { name: 'Программы' }).click()
  await expect(page).toHaveURL('/programs')
  const notice = page
    .getByRole('listitem')
    .filter({ hasText: 'Не удалось сохранить программу' })
    .and(page.locator('[data-removed="false"]')) // without the former toast, which is fading out
  await button(notice, 'Повторить').click()
  // Three requests are the one from the other device, the save on leaving and the first retry.
  // Without this wait, the second click could come before the first retry has been sent.
  await expect.poll(() => writtenHeaders(page)).toHaveLength(3)
  await button(notice, 'Повторить').click()
  await expect(page.getByText('Программа сохранена')).toBeVisible()
  await expect(notice).toBeHidden()

  // Skips the request of the other device. The remaining three, two failed and one successful,
  // must have identical bodies, so a retry sends what was first meant.
  const [, ...sent] = await writtenHeaders(page)
  expect(sent).toHaveLength(3)
  expect(new Set(sent.map((body) => JSON.stringify(body))).size).toBe(1)
  const template = await readBody<ProgramTemplate>(trainer.get(`templates/${id}`))
  // Renaming must not undo what the other device stored: the new name stands beside the feedback
  // mode that was put from there.
  expect(template).toMatchObject({
    name: 'Крепкая спина',
    split: 'Push/Pull/Legs',
    clientFeedbackModeId: 2,
  })
})

test('signing out stores what was changed, and asks when that fails', async ({
  page,
  request,
  isMobile,
}) => {
  test.skip(isMobile, 'on a phone, this page has no such button')
  const trainer = await Session.start(request, TRAINER)
  const id = await findTemplate(trainer, 'Здоровая спина')
  await signIn(page, TRAINER)
  await page.goto(`/programs/${id}`)
  await nameField(page).fill('Осень')
  // Just the first save fails, so the first attempt to sign out ends in a question and the second
  // goes through.
  await fail(page, { method: 'PUT', status: 500, times: 1 })
  await signOut(page)
  await button(page.getByRole('alertdialog'), 'Вернуться').click()
  await expect(page.getByRole('alertdialog')).toBeHidden()
  await expect(nameField(page)).toHaveValue('Осень')

  await signOut(page)
  await page.waitForURL(/\/welcome/)
  expect((await writtenHeaders(page)).at(-1)?.name).toBe('Осень')
})
