/*
 * Edits the exercises of a training day in the browser, by mouse and keyboard, while the service
 * answers, is slow or fails. Each test starts from the same five exercises, which the shared setup
 * opens, and `expectDay` compares the whole day at once, so a wrong position, name or superset
 * mark shows up anywhere in it. Delays and failures are planted through a control address of the
 * test service, and have to be in place before the action that is to meet them. Much of the rest
 * is about what has to survive: typed text, the selection, the order and the focus.
 */
import type { APIRequestContext, Page } from '@playwright/test'

import { findClient } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'
const BENCH = 'Жим штанги лёжа'
const PRESS = 'Жим штанги стоя'
const FLYES = 'Сведение рук в кроссовере'
const RAISES = 'Подъём руки через сторону на блоке'
const FRENCH = 'Французский жим лёжа'

/**
 * Exact, since "Добавить" would otherwise also find "Добавить день", and "Удалить" the "Удалить
 * упражнение" of an exercise.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const exercise = (page: Page, name: string) => page.getByRole('article', { name })
const select = (page: Page, name: string) =>
  exercise(page, name).getByRole('checkbox', { name: 'Выбрать упражнение для суперсета' }).click()

/** Expects the day's exercises in this order, with their superset letters. */
const expectDay = (page: Page, ...expected: string[]) =>
  expect(page.getByRole('article').getByRole('heading')).toHaveText(
    expected.map((name, index) => `${index + 1} ${name}`),
  )

/**
 * The program and the day are wildcards, so a test needs no ids: "exercises/order" covers the
 * order of whichever day is open. `fault` says what happens, such as a delay or a status, and
 * `times: 1` lets the second try through.
 */
const setFault = (request: APIRequestContext, method: string, path: string, fault: object) =>
  request.post('/_control/faults', {
    data: { method, path: `/api/v1.0/programs/*/days/*/${path}`, ...fault },
  })

/**
 * Adds an exercise through the search dialog and takes the first hit. It returns after the click,
 * without waiting for the service to have stored the exercise, and two tests below rely on that.
 */
async function pick(page: Page, name: string): Promise<void> {
  await button(page, 'Силовое').click()
  await page.getByRole('dialog').getByRole('searchbox').fill(name)
  await page.getByRole('dialog').getByRole('button', { name }).first().click()
}

/** Opens the first day of an active program. */
test.beforeEach(async ({ page, request }) => {
  // This session is separate from the browser's and serves to look up the client's id, which the
  // address below needs.
  const trainer = await Session.start(request, TRAINER)
  const clientId = await findClient(trainer, { searchTerm: 'Соколова' })
  await signIn(page, TRAINER)
  await page.goto(`/clients/${clientId}/program`)
  // Waits until the day is loaded, and pins down the order from which the tests below count their
  // moves.
  await expectDay(page, BENCH, PRESS, FLYES, `${RAISES} ДС`, FRENCH)
})

test('a superset is made and widened, and nothing typed is lost by it', async ({ page }) => {
  const bar = page.getByRole('region', { name: 'Выбор упражнений для суперсета' })
  await select(page, BENCH)
  await expect(bar).toContainText('Выбрано 1 упражнение')
  // One exercise makes no superset, so the button has to wait for a second one.
  await expect(button(page, 'Объединить в суперсет')).toBeDisabled()
  await select(page, FLYES)
  // The note is opened and left unsaved on purpose: the regrouping below moves its exercise, and
  // the text has to move with it.
  await exercise(page, FLYES).getByRole('button', { name: 'Заметка тренера' }).click()
  const note = page.getByRole('textbox', { name: 'Заметка тренера' })
  await note.fill('Локти мягкие')
  await button(page, 'Объединить в суперсет').click()
  await expect(page.getByText('Суперсет создан')).toBeVisible()
  // The members come together at the place of the first one: the third exercise moves up to
  // second, and the one between them slides down to third.
  await expectDay(page, `${BENCH} SS`, `${FLYES} SS`, PRESS, `${RAISES} ДС`, FRENCH)
  await expect(bar).toBeHidden()
  await expect(note).toHaveValue('Локти мягкие')
  await button(page, 'Отмена').click()

  // The superset is selected as a whole, so its two members and one more exercise make the three
  // in the bar.
  await page.getByRole('checkbox', { name: /^Выбрать суперсет/ }).click()
  await select(page, FRENCH)
  await expect(bar).toContainText('Выбрано 3 упражнения')
  // With a superset in the selection, the same bar offers to add to it instead of making a new
  // one.
  await button(page, 'Добавить в суперсет').click()
  await expect(page.getByText('Суперсет обновлён')).toBeVisible()
  await expectDay(page, `${BENCH} SS`, `${FLYES} SS`, `${FRENCH} SS`, PRESS, `${RAISES} ДС`)
})

test('a look at another day leaves what is being typed, and no selection', async ({ page }) => {
  // The space after the number keeps day 1 from matching a day 10.
  const showDay = (number: number) =>
    page
      .getByRole('region', { name: 'Тренировочные дни' })
      .getByRole('button', { name: new RegExp(`^${number} `) })
      .click()
  await select(page, BENCH)
  await exercise(page, FLYES).getByRole('button', { name: 'Заметка тренера' }).click()
  const note = page.getByRole('textbox', { name: 'Заметка тренера' })
  await note.fill('Локти мягкие')
  await showDay(2)
  // Shows that the other day is really open. Otherwise the note could still be there just because
  // nothing had changed.
  await expect(exercise(page, FLYES)).toBeHidden()
  await showDay(1)
  await expect(note).toHaveValue('Локти мягкие')
  // The selection is dropped by the change of day, unlike the note.
  await expect(page.getByText('Выбрано 1 упражнение')).toBeHidden()

  // It also stays while another program is shown. Whoever leaves all of them is asked once.
  const programs = page.getByRole('list', { name: 'История программ' }).getByRole('button')
  // The first entry of the history is a finished program, and the last one is the program being
  // edited.
  await programs.first().click()
  await expect(page.getByText('завершённую программу изменить нельзя')).toBeVisible()
  await programs.last().click()
  await expect(note).toHaveValue('Локти мягкие')
  // With the note from above, this leaves three drafts on one exercise: a note, a comment and a
  // set.
  await exercise(page, FLYES).getByRole('button', { name: 'Комментарий' }).click()
  await page.getByRole('textbox', { name: 'Комментарий' }).fill('Пришлите видео')
  await exercise(page, FLYES).getByRole('table').click()
  await page.getByLabel('Подход 1, минимум повторений').fill('9')
  // The drafts belong to a program that isn't on the screen when the trainer leaves, and still
  // have to be asked about.
  await programs.first().click()
  await page.getByRole('link', { name: 'Обзор' }).click()
  // One answer has to do for the three drafts, since the address is expected to change right after
  // it.
  await page.getByRole('alertdialog').getByRole('button', { name: 'Закрыть' }).click()
  await expect(page).toHaveURL(/overview$/)
})

test('what is typed is saved before the search opens another program of the client', async ({
  page,
  request,
}) => {
  const trainer = await Session.start(request, TRAINER)
  const clientId = await findClient(trainer, { searchTerm: 'Соколова' })
  const period = { weeks: 4, startDate: '2030-06-01' }
  // The second program gets a name of its own, by which the search finds it and the page is
  // recognised.
  await trainer.post('programs/from-scratch', { clientId, name: 'Капель', splitId: 5, ...period })
  await exercise(page, BENCH).getByRole('button', { name: 'Редактировать параметры' }).click()
  // Nobody presses the save button after this: opening the other program has to save the set.
  await page.getByLabel('Подход 1, минимум повторений').fill('3')
  const findOther = async () => {
    await page.keyboard.press('Control+k')
    await page.getByRole('textbox', { name: 'Поиск' }).fill('Капель')
    await page.getByRole('dialog').getByRole('button', { name: 'Капель' }).click()
    await expect(page.getByRole('region', { name: 'Капель' })).toBeVisible()
  }
  await findOther()
  await page.getByRole('button', { name: /Активна/ }).click()
  // The 3 was typed and the 8 was there before, so the exercise shows the saved range after the
  // way back.
  await expect(exercise(page, BENCH)).toContainText('3-8')
  // Goes there once more with nothing left to save, which mustn't hold up the search either.
  await findOther()
})

test('a superset is moved as one, left and dissolved', async ({ page, request }) => {
  for (const name of [BENCH, FLYES, FRENCH]) await select(page, name)
  await button(page, 'Объединить в суперсет').click()
  await expectDay(page, `${BENCH} SS`, `${FLYES} SS`, `${FRENCH} SS`, PRESS, `${RAISES} ДС`)

  // Both moves are shown before the first answer, and are sent in order.
  await setFault(request, 'PUT', 'exercises/order', { delayMs: 500 })
  // The first click takes the three members past one exercise, the second past the other, from
  // places 1 to 3 down to 3 to 5. The delay of 500 ms lets the second click come while the first
  // request is still on its way.
  await button(page, 'Переместить суперсет вниз').click()
  await button(page, 'Переместить суперсет вниз').click()
  const moved = [PRESS, `${RAISES} ДС`, `${BENCH} SS`, `${FLYES} SS`, `${FRENCH} SS`]
  await expectDay(page, ...moved)
  await expect(button(page, 'Переместить суперсет вниз')).toBeDisabled()
  await expect
    .poll(async () => {
      // A request without an answer has no status yet, so this is repeated until there are two
      // answers, one for each move.
      const answer = await request.get('/_control/requests?path=/api/*/exercises/order')
      const requests: { status?: number }[] = await answer.json()
      return requests.map(({ status }) => status)
    })
    .toEqual([204, 204])
  // What was on the page so far could be its own guess. After a reload the order comes from the
  // service.
  await page.reload()
  await expectDay(page, ...moved)

  await exercise(page, FLYES).hover()
  await exercise(page, FLYES).getByRole('button', { name: 'Убрать из суперсета' }).click()
  await expect(page.getByText('Упражнение убрано из суперсета')).toBeVisible()
  // The exercise taken out of the middle goes right behind the superset, so the two that remain
  // stay neighbours.
  await expectDay(page, PRESS, `${RAISES} ДС`, `${BENCH} SS`, `${FRENCH} SS`, FLYES)
  await button(page, 'Разбить').click()
  await expect(page.getByText('Суперсет разбит')).toBeVisible()
  // Dissolving takes away the marks and leaves the order as it was.
  await expectDay(page, PRESS, `${RAISES} ДС`, BENCH, FRENCH, FLYES)
})

test('what the service refuses is there for another try', async ({ page, request }) => {
  await select(page, PRESS)
  await select(page, FLYES)
  await setFault(request, 'POST', 'groups', { status: 500, times: 1 })
  await button(page, 'Объединить в суперсет').click()
  await expect(page.getByText('Не удалось создать суперсет')).toBeVisible()
  // Pressed again without selecting anew, so the selection has to have survived the failure.
  await button(page, 'Объединить в суперсет').click()
  await expect(page.getByText('Суперсет создан')).toBeVisible()

  await exercise(page, BENCH).getByRole('table').click()
  const weight = page.getByLabel('Подход 1, вес, кг')
  // Typed with a comma, as is usual in Russian, and shown with a point once it is saved. The comma
  // also has to stay in the field after the failed try.
  await weight.fill('61,5')
  await setFault(request, 'PUT', 'exercises/*/prescription', { status: 500, times: 1 })
  await button(page, 'Сохранить').click()
  await expect(page.getByText('Не удалось обновить параметры')).toBeVisible()
  await expect(weight).toHaveValue('61,5')
  await button(page, 'Сохранить').click()
  await expect(page.getByText('Параметры обновлены')).toBeVisible()
  await expect(exercise(page, BENCH).getByRole('cell', { name: '61.5' })).toBeVisible()

  await setFault(request, 'PUT', 'exercises/order', { status: 500, times: 1 })
  await exercise(page, BENCH).getByRole('button', { name: 'Переместить вниз' }).click()
  await expect(page.getByText('Не удалось изменить порядок')).toBeVisible()
  // The failed move is taken back: the first exercise is in its old place, above the superset made
  // earlier in this test.
  await expectDay(page, BENCH, `${PRESS} SS`, `${FLYES} SS`, `${RAISES} ДС`, FRENCH)
})

test('while an exercise is still being added, others are moved step by step', async ({
  page,
  request,
}) => {
  // For these three seconds the new exercise is on the page, but the service hasn't confirmed it
  // yet.
  await setFault(request, 'POST', 'exercises', { delayMs: 3000 })
  await pick(page, 'Гакк-приседания')
  const up = exercise(page, FRENCH).getByRole('button', { name: 'Переместить вверх' })
  // Three steps take the exercise from fifth place to second, past three others. The new one stays
  // last throughout.
  for (let step = 0; step < 3; step++) await up.click()
  await expectDay(page, BENCH, FRENCH, PRESS, FLYES, `${RAISES} ДС`, 'Гакк-приседания')
})

test('a new day opens only if the present one was left alone', async ({ page, request }) => {
  const path = '/api/v1.0/programs/*/days'
  // Sent without `setFault`, whose paths begin below a single day, while this one is the list of
  // days.
  await request.post('/_control/faults', { data: { method: 'POST', path, delayMs: 3000 } })
  const addDay = async () => {
    await button(page, 'Добавить день').click()
    await button(page, 'Добавить').click()
  }
  await addDay()
  // The editor is opened while the new day is still being added, so the trainer is busy when the
  // answer comes.
  await exercise(page, BENCH).getByRole('button', { name: 'Редактировать параметры' }).click()
  const field = page.getByLabel('Подход 1, минимум повторений')
  await field.fill('1')
  await expect(page.getByText('День добавлен')).toBeVisible()
  await field.press('End')
  // Goes to whatever has the focus. "11" shows that the new day took away neither the field nor
  // its focus.
  await page.keyboard.type('1')
  await expect(field).toHaveValue('11')
  await button(page, 'Отмена').click()
  // The same steps with no editor open: this time the page may go over to the empty new day.
  await addDay()
  await expect(page.getByText('Нет упражнений в этом дне')).toBeVisible()
})

test('a program that can’t be read for a while holds up neither typed sets nor people', async ({
  page,
  request,
}) => {
  const unreadable = { method: 'GET', path: '/api/v1.0/programs/*', status: 500 }
  // Has no `times`, so reading a program keeps failing until the faults are deleted below. Writing
  // isn't affected.
  await request.post('/_control/faults', { data: unreadable })
  await pick(page, 'Гакк-приседания')
  await page.getByLabel('Подход 1, минимум повторений').fill('3')
  await button(page, 'Сохранить').click()
  await page.getByRole('link', { name: 'Чек-ины' }).last().click()
  await button(page, 'Уйти').click()
  // The short limit is the point here: leaving mustn't wait for the program to become readable.
  await expect(page).toHaveURL(/checkins$/, { timeout: 2000 })

  await request.delete('/_control/faults')
  // The sets are saved although their page has been left. The long limit gives the waiting save
  // time to go through once the program can be read.
  await expect(page.getByText('Параметры обновлены')).toBeVisible({ timeout: 30_000 })
  await page.goBack()
  await expect(exercise(page, 'Гакк-приседания')).toContainText('3-')
})

test('a day is edited by keyboard, and the focus stays near', async ({ page, isMobile }) => {
  test.skip(isMobile, 'a phone has none')
  const pencil = exercise(page, PRESS).getByRole('button', { name: 'Редактировать параметры' })
  await pencil.focus()
  await page.keyboard.press('Enter')
  await expect(page.getByLabel('Подход 1, минимум повторений')).toBeFocused()
  // Typed without a click, so it reaches the field only because opening the editor put the focus
  // there.
  await page.keyboard.type('7')
  await page.keyboard.press('Control+Enter')
  await expect(page.getByText('Параметры обновлены')).toBeVisible()
  await expect(button(page, 'Силовое')).toBeFocused() // the focus doesn't leave the visible part

  const down = exercise(page, PRESS).getByRole('button', { name: 'Переместить вниз' })
  await down.focus()
  // The exercise goes down from second place to fifth, one place for each Enter. The focus has to
  // stay on its button, even in last place, or the next Enter would move nothing.
  for (const day of [
    [BENCH, FLYES, PRESS, `${RAISES} ДС`, FRENCH],
    [BENCH, FLYES, `${RAISES} ДС`, PRESS, FRENCH],
    [BENCH, FLYES, `${RAISES} ДС`, FRENCH, PRESS],
  ]) {
    await page.keyboard.press('Enter')
    await expectDay(page, ...day)
    await expect(down).toBeFocused()
  }

  await exercise(page, FLYES).getByRole('button', { name: 'Удалить упражнение' }).focus()
  await page.keyboard.press('Enter')
  await expect(page.getByText(`Удалить "${FLYES}" из тренировочного дня?`)).toBeVisible()
  await button(page, 'Удалить').press('Enter')
  await expect(page.getByText('Упражнение удалено')).toBeVisible()
  await expectDay(page, BENCH, `${RAISES} ДС`, FRENCH, PRESS)
  // The pressed button is gone together with its exercise, so the focus goes to the one that took
  // its place.
  await expect(exercise(page, RAISES).getByRole('checkbox')).toBeFocused()
})
