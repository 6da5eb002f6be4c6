/*
 * Works the program editor by keyboard in a real browser, then asks the API what was stored, so
 * that both the focus and the saved figures are checked. The first three tests write into a fresh
 * template with one day, and the last one changes a program that a client already has. Keys go to
 * whatever has the focus, which is why the tests wait for a field or button to be focused before
 * they type on. Delays are posted to the fault control once the page is open, so that typing
 * overtakes the saving.
 */
import type { Page } from '@playwright/test'

import type { Exercise } from '@/domain/exercise'
import type { AssignedProgram, ProgramSummary, ProgramTemplate } from '@/domain/program'
import type { Page as ListPage } from '@/domain/programRequests'

import { findClient, readBody } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'

/**
 * Resolves to the id of the new template. Its single day begins without exercises, so
 * trainingDays[0] can be compared with just what a test has typed.
 */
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

/**
 * Needs the focus on a button that opens the exercise search, and ends with the focus in the
 * minimum repetitions of the new form. One ArrowDown and Enter take the first match, so the name
 * has to be specific enough to put the wanted exercise there.
 */
async function pick(page: Page, name: string): Promise<void> {
  await page.keyboard.press('Enter')
  await expect(page.getByRole('dialog').getByRole('searchbox')).toBeFocused()
  await page.keyboard.type(name)
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  // The form of the exercise before is open until that is stored.
  await expect(page.getByLabel('Подход 1, минимум повторений').last()).toBeFocused()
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
  // A name that is contained in another one is left out, because typing it would find both and
  // pick could take the wrong one. Of "Жим" and "Жим лёжа", just the second would stay. At most
  // seven remain, with figures from 3 and 10 at index 0 up to 9 and 16 at index 6, so that
  // mixed-up exercises would show.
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
    // From the maximum, the first Shift+Tab goes back to the minimum and the second to the control
    // before it, where Enter adds the second of the two expected sets.
    for (const key of ['Shift+Tab', 'Shift+Tab', 'Enter']) await page.keyboard.press(key) // one more set
    await page.keyboard.press('Control+Enter')
    // The next exercise can be searched while this one is being stored.
    await expect(page.getByRole('button', { name: 'Силовое' })).toBeFocused()
  }
  // An open exercise form has a save button too. A count of one therefore means that the last form
  // has closed, and the template can be read once without polling.
  await expect(page.getByRole('button', { name: 'Сохранить' })).toHaveCount(1) // the template's own button
  const template = await readBody<ProgramTemplate>(trainer.get(`templates/${id}`))
  // For an array, toMatchObject demands the same length and order, while fields of an exercise
  // that aren't named in the expected object are ignored.
  expect(template.trainingDays[0]?.exercises).toMatchObject(written)
})

test('an exercise and its figures are typed without waiting for anything', async ({
  page,
  request,
  isMobile,
}) => {
  test.skip(isMobile, 'a phone has none')
  const trainer = await Session.start(request, TRAINER)
  const id = await createTemplate(trainer)
  await signIn(page, TRAINER)
  await page.goto(`/programs/${id}`)
  const search = page.getByRole('dialog').getByRole('searchbox')
  // This first opening is there to load the library. With that done before the delay is set, the
  // searches below don't have to wait for it.
  await page.getByRole('button', { name: 'Силовое' }).press('Enter')
  await expect(search).toBeFocused()
  await page.waitForLoadState('networkidle') // the library is on the device from now on
  await page.keyboard.press('Escape')
  await request.post('/_control/faults', { data: { path: '/api/*', delayMs: 400 } })
  // The same exercise comes first and last with 9 and 5 repetitions, so figures that end up at the
  // wrong one of the two are noticed. The repetitions have one digit because keyboard.press takes
  // one key at a time.
  for (const [name, repetitions] of [
    ['болгарские', '9'],
    ['гакк', '7'],
    ['болгарские', '5'],
  ] as const) {
    await page.getByRole('button', { name: 'Силовое' }).press('Enter')
    await expect(search).toBeFocused()
    await page.keyboard.type(name)
    // Nothing is awaited between picking, typing and storing: the digit has to reach the new form
    // even though API answers are 400 ms late.
    for (const key of ['ArrowDown', 'Enter', repetitions, 'Control+Enter']) {
      await page.keyboard.press(key)
    }
  }
  // Gives one text for each exercise, such as "Гакк-приседания 7", in the order of the day.
  const read = async () => {
    const template = await readBody<ProgramTemplate>(trainer.get(`templates/${id}`))
    return template.trainingDays[0]?.exercises.map(({ exerciseName, prescription }) =>
      [exerciseName, prescription.repsMin].join(' '),
    )
  }
  // Answers may still be on their way when the typing ends, so the template is read again until it
  // has all three exercises in the typed order.
  await expect
    .poll(read)
    .toEqual(['Болгарские приседания 9', 'Гакк-приседания 7', 'Болгарские приседания 5'])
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
  // The typed 45 has to arrive as a hold in seconds, not as repetitions.
  expect(template.trainingDays[0]?.exercises).toMatchObject([{ prescription: { holdSeconds: 45 } }])
})

test('days, sets and what is done with a program are near at hand', async ({
  page,
  request,
  isMobile,
}) => {
  test.skip(isMobile, 'a phone has no keyboard')
  const trainer = await Session.start(request, TRAINER)
  const clientId = await findClient(trainer, { searchTerm: 'Гвоздева' })
  // Takes the first program in the client's list. It needs at least two days, because the second
  // one is edited below.
  const [draft] = await readBody<ProgramSummary[]>(trainer.get(`programs?clientId=${clientId}`))
  await signIn(page, TRAINER)
  await page.goto(`/clients/${clientId}/program`)
  const days = page.getByRole('toolbar', { name: 'Тренировочные дни' }).getByRole('listitem')
  // The selector matches the attribute whatever its value, so it finds the button of a day whether
  // that day is open or not.
  const dayButton = (index: number) => days.nth(index).locator('[aria-current]')
  const press = async (...keys: string[]): Promise<void> => {
    for (const key of keys) await page.keyboard.press(key)
  }

  await dayButton(0).focus()
  await press('ArrowDown')
  await expect(dayButton(1)).toHaveAttribute('aria-current', 'true')
  await press('ArrowRight')
  await expect(days.nth(1).getByRole('button', { name: /^Действия/ })).toBeFocused()
  // Tab leaves the toolbar at once instead of stepping through the other days, since arrows do the
  // moving inside it.
  await press('Tab')
  await expect(page.getByRole('button', { name: 'Добавить день' })).toBeFocused()
  await press('Shift+Tab', 'Enter')
  await expect(page.getByRole('button', { name: 'Силовое' })).toBeFocused()

  await page.getByRole('button', { name: 'Редактировать параметры' }).first().press('Enter')
  const field = page.getByLabel('Минуты').first()
  await expect(field).toBeFocused()
  const setCount = Number(await page.locator('output').textContent())
  // With the focus in the minutes, "7" is typed into the field, but each "+" adds a set. With 3
  // sets before, the output would show 5 and the field still 7.
  await press('7', '+', '+')
  await expect(page.locator('output')).toHaveText(String(setCount + 2))
  await expect(field).toBeFocused()
  await expect(field).toHaveValue('7')

  // The trainer opens another day while the typed values are being saved.
  const slow = { method: 'PUT', path: '/api/*', delayMs: 1500 }
  await request.post('/_control/faults', { data: slow })
  await press('Escape')
  await expect(dayButton(1)).toBeFocused()
  // ArrowUp goes to the first day and Enter opens it, while the PUT is held back for 1.5 seconds.
  // The early ArrowDown must not take the trainer on to the second day again.
  await press('ArrowUp', 'Enter', 'ArrowDown')
  await expect(page.getByRole('button', { name: 'Силовое' })).toBeFocused()
  await expect(dayButton(0)).toHaveAttribute('aria-current', 'true')
  // Read once, without polling: when the other day is shown, the values typed before have to be
  // stored already.
  const program = await readBody<AssignedProgram>(trainer.get(`programs/${draft?.id}`))
  const [first] = program.trainingDays[1]?.exercises ?? []
  // The edited exercise is on the second day, index 1. Its 7 minutes are stored as 420 seconds.
  expect(first?.prescription).toMatchObject({ sets: setCount + 2, durationSeconds: 7 * 60 })

  const actions = page.getByRole('toolbar', { name: 'Действия с программой' })
  await actions.getByRole('button', { name: 'Активировать' }).focus()
  // Leaving the toolbar and coming back has to end on the same button.
  await press('Tab', 'Shift+Tab')
  await expect(actions.getByRole('button', { name: 'Активировать' })).toBeFocused()
  await press('ArrowRight')
  await expect(actions.getByRole('button').nth(1)).toBeFocused()
})
