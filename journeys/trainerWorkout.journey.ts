/*
 * Plays a trainer who records workouts for clients in the browser, through reloads, outages, slow
 * answers and lost ones. `card` finds a client in the launch list and `start` opens the next
 * workout, after which the helpers for exercises and fields take over. The outcome is read from
 * the service, often with the client's own session through readProgram and readToday, or from the
 * recorded requests. Faults and outages are set through /_control and must be in place before the
 * step they are meant to hit.
 */
import type { Page } from '@playwright/test'

import type { Client } from '@/domain/client'
import type { AssignedProgram } from '@/domain/program'
import type { WorkoutResult } from '@/domain/workout'

import { findClient, readBody } from './support/answers'
import { expect, test } from './support/journey'
import { recordToday } from './support/recordToday'
import { Session } from './support/session'
import { signIn } from './support/signIn'
import { waitUntilStored } from './support/stored'
import { BENCH, CLIENT, exercise, field, press, ROW } from './support/workout'

const TRAINER = 'trainer@palvano.test'
/** An exercise of the trainer's own library. */
const FLOOR_PRESS = 'Жим гантелей с пола'
const SLING_ROW = 'Тяга к поясу в петлях'
/**
 * Serves as the photo in an upload. The test that sends it expects the picture to arrive with a
 * natural width of 1.
 */
const PIXEL = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkYPhfDwAChwGA60e6kgAAAABJRU5ErkJggg==',
  'base64',
)

/**
 * Without `exact`, a string matches a button whose name merely contains it, in capitals or not.
 * Choose names that are unambiguous on the page.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })
/**
 * Goes by the heading, so a card that mentions the name elsewhere is not taken.
 */
const card = (page: Page, name: string) =>
  page.getByRole('article').filter({ has: page.getByRole('heading', { name }) })

/** The button's place differs between narrow and wide cards. */
const start = (page: Page, name: string) =>
  card(page, name)
    .getByRole('button', { name: /^Записать/ })
    .filter({ visible: true })
    .click()

/**
 * Two steps: the list tells which program is active, and its id then leads to the full program
 * with its training days.
 */
async function readProgram(client: Session): Promise<AssignedProgram> {
  const programs = await readBody<AssignedProgram[]>(client.get('my/program'))
  const active = programs.find(({ status }) => status === 'Active')
  return readBody(client.get(`my/program/${active?.id}`))
}

/** Today's stored results. */
async function readToday(client: Session): Promise<WorkoutResult[]> {
  const { id: programId, trainingDays } = await readProgram(client)
  // Results are served by training day, so all days are asked at once. Promise.all keeps the order
  // of the days whichever answer comes first.
  const lists = trainingDays.map(({ id: trainingDayId }) => {
    const day = new URLSearchParams({ programId, trainingDayId })
    return readBody<WorkoutResult[]>(client.get(`my/workout-results/day-results?${day}`))
  })
  // The Swedish locale writes a date as year-month-day, the form of recordedDate. The fixed time
  // zone keeps the result independent of the machine the test runs on.
  const today = new Date().toLocaleDateString('sv', { timeZone: 'Europe/Moscow' })
  return (await Promise.all(lists)).flat().filter(({ recordedDate }) => recordedDate === today)
}

test('a trainer records any client’s next workout in two clicks, and comes back', async ({
  page,
  request,
}) => {
  const client = await Session.start(request, CLIENT)
  await signIn(page, TRAINER)
  await page.getByRole('link', { name: 'Запись', exact: true }).click()
  await start(page, 'Анна Ковалёва')
  await expect(exercise(page, BENCH)).toContainText('Снимите последний подход сбоку')
  await button(page, 'Разгрузочная').click()
  await button(page, 'Общее утомление').click()
  await expect(page.getByText('Клиенту отправлено уведомление.')).toBeVisible()
  await press(page, BENCH, 'Выполнено')
  await field(page, ROW, 'Подход 1, повторения').fill('11')
  // The set of the row has been typed but not marked as done, so after the reload it can come back
  // from a kept draft alone.
  await page.reload()
  await expect(field(page, ROW, 'Подход 1, повторения')).toHaveValue('11')
  await button(page, 'Завершить').click()
  await expect(page.getByRole('heading', { name: 'Тренировка завершена!' })).toBeVisible()
  await button(page, 'Вернуться к программе').click()
  await expect(card(page, 'Анна Ковалёва')).toContainText('2/6')
  // Finishing also stores the row that was never marked as done: four sets, the first with 11
  // repetitions. An empty object matches whatever its set contains, but the number of sets must be
  // right.
  await expect
    .poll(() => readToday(client))
    .toMatchObject([
      { isDeload: true, recordedBy: 'Марина Соболева' },
      { isDeload: true, sets: [{ reps: 11 }, {}, {}, {}] },
    ])
})

test('a trainer’s film of a set belongs to the client', async ({ page, request }) => {
  const client = await Session.start(request, CLIENT)
  await signIn(page, TRAINER)
  await page.getByRole('link', { name: 'Запись', exact: true }).click()
  await start(page, 'Анна Ковалёва')
  // Listening starts before the clicks and is awaited after them; a chooser that opened before
  // anyone listened would be missed.
  const chooser = page.waitForEvent('filechooser')
  await press(page, BENCH, 'Видео')
  await press(page, BENCH, '1')
  await page.getByRole('button', { name: 'Из галереи' }).click()
  const buffer = Buffer.from('\0\0\0\x18ftypmp42')
  await (await chooser).setFiles({ name: 'жим.mp4', mimeType: 'video/mp4', buffer })
  const { clientId } = await readProgram(client)
  await expect(exercise(page, BENCH)).toContainText('Загружено')
  const grants = await request.get('/_control/requests?path=*/upload-grant')
  // Exactly one upload grant is expected, and it must name the client as the owner although the
  // trainer's page asks for it.
  expect(await grants.json()).toMatchObject([{ body: { targetClientId: clientId } }])
})

// One of the two sources fails in each run, so the other has to be enough to recognise the demo
// client.
for (const [source, path] of [
  ['the state of the demo', '/api/v1.0/trainers/me/demo'],
  ['the list of clients', '/api/v1.0/clients'],
]) {
  test(`the demo client can only be looked at, also without ${source}`, async ({
    page,
    request,
  }) => {
    await signIn(page, TRAINER)
    await request.post('/_control/faults', { data: { path, status: 500 } })
    await page.goto('/workout-launch')
    const demo = card(page, 'Алексей Примеров')
    await expect(demo).toContainText('Демо')
    // Comes after the check for the demo mark: on a card that has not appeared yet, a count of 0
    // would pass at once and prove nothing.
    await expect(demo.getByRole('button', { name: /^Записать/ })).toHaveCount(0)
    await demo.getByRole('button', { name: 'Посмотреть' }).filter({ visible: true }).click()
    await page.waitForURL('**/program')
    await expect(button(page, 'Результаты тренировочного дня')).toBeVisible()
    await expect(page.getByRole('link', { name: 'Записать тренировку' })).toHaveCount(0)

    // Opening the workout by its address must lead back to the program too. The ids are made up,
    // as the refusal must not depend on them.
    await page.goto(page.url().replace(/program$/, 'programs/any/days/any/workout?mode=trainer'))
    await page.waitForURL('**/program')
  })
}

test('two clients train in turn: each rest and each workout waits for its own end', async ({
  page,
}) => {
  const rest = page.getByRole('timer', { name: 'Таймер отдыха' })
  // Locators are resolved anew at each use, so this one and the timer serve the workouts of both
  // clients.
  const weight = page.getByLabel('Подход 1, вес, кг').first()
  await signIn(page, TRAINER)
  await page.getByRole('link', { name: 'Запись', exact: true }).click()
  // Picks a particular day on the card first, so `start` opens that one.
  await card(page, 'Анна Ковалёва')
    .getByRole('button', { name: /^Низ B/ })
    .click()
  await start(page, 'Анна Ковалёва')
  await weight.fill('77')
  await button(page, /^Запустить отдых/)
    .first()
    .click()
  await page.getByRole('link', { name: 'Назад к записи' }).click()

  await start(page, 'Алина Гараева')
  await weight.fill('12')
  await button(page, 'Завершить').click()
  await expect(page.getByRole('heading', { name: 'Тренировка завершена!' })).toBeVisible()
  await button(page, 'Вернуться к программе').click()
  // The second client's finished workout must not end the rest of the first, which was started
  // before it.
  await expect(rest).toBeVisible()

  await start(page, 'Анна Ковалёва')
  // The draft belongs to its client: 77 is still there after 12 was entered in the same field for
  // someone else. Finishing this workout then ends the rest as well.
  await expect(weight).toHaveValue('77')
  await button(page, 'Завершить').click()
  await expect(rest).toBeHidden()
})

test('without a connection the list is searched, and what is recorded shows at once', async ({
  page,
  request,
}) => {
  const client = await Session.start(request, CLIENT)
  await signIn(page, TRAINER)
  await page.getByRole('link', { name: 'Запись', exact: true }).click()
  await expect(card(page, 'Анна Ковалёва')).toBeVisible()
  // The reload below happens without the service, so the list must be stored on the device before
  // the outage begins.
  await waitUntilStored(page, 'workout-launch')
  await request.post('/_control/outage', { data: { api: true, identity: true } })
  await page.reload()
  await expect(page.getByText('Оффлайн-кеш активен')).toBeVisible()
  const search = page.getByPlaceholder('Клиент, программа или день')
  await search.fill('КОВАЛ')
  await expect(page.getByRole('article')).toHaveCount(1)
  await start(page, 'Анна Ковалёва')
  await press(page, BENCH, 'Выполнено')
  await expect(exercise(page, BENCH)).toContainText('В очереди')
  // What waits in the queue must survive a reload, and not just live in the memory of the page.
  await page.reload()
  await expect(exercise(page, BENCH)).toContainText('В очереди')
  await page.getByRole('link', { name: 'Назад к записи' }).click()
  await search.fill('верх а')
  // The queued exercise already counts as 1 of 6, although the service has not heard of it. The
  // search works with small letters and the name of a day as well.
  await expect(card(page, 'Анна Ковалёва')).toContainText('1/6')

  await request.post('/_control/outage', { data: { api: false, identity: false } })
  // The queue is sent without a click once the service is back, which may take a while, hence the
  // longer timeout.
  await expect.poll(() => readToday(client), { timeout: 20_000 }).toHaveLength(1)
  await expect(page.getByText(/^Обновлено/)).toBeVisible()
  // Still 1 of 6 after the refresh: the stored result takes the place of the queued one and is not
  // added to it.
  await expect(card(page, 'Анна Ковалёва')).toContainText('1/6')
})

test('a workout belongs to the client’s day, and need not wait until that is known', async ({
  page,
  request,
}) => {
  const trainer = await Session.start(request, TRAINER)
  const client = await readBody<Client>(
    trainer.get(`clients/${await findClient(trainer, { searchTerm: 'Ковалёва' })}`),
  )
  // These time zones are 25 hours apart, so at least one has another date than the trainer.
  const dateIn = (timeZone: string) => new Date().toLocaleDateString('sv', { timeZone })
  // Takes the first zone whose date differs from Moscow's. At 12:00 in Moscow it is 23:00 of the
  // same day in Kiritimati, so Pago Pago is taken, where it is 22:00 of the day before. At 15:00
  // in Moscow, Kiritimati already has the next day and is taken.
  const timeZoneId = ['Pacific/Kiritimati', 'Pacific/Pago_Pago'].find(
    (zone) => dateIn(zone) !== dateIn('Europe/Moscow'),
  )
  const clientsDay = dateIn(timeZoneId ?? '')
  const readDate = () => new URL(page.url()).searchParams.get('date')
  await signIn(page, TRAINER)
  const path = `/api/v1.0/clients/${client.id}`
  // Holds up the client's details for a minute, so the steps up to the removal of the fault run
  // without the client's time zone. The address has no date during that time.
  await request.post('/_control/faults', { data: { path, status: 503, delayMs: 60_000 } })
  await page.getByRole('link', { name: 'Запись', exact: true }).click()
  await start(page, 'Анна Ковалёва')
  await field(page, ROW, 'Подход 1, повторения').fill('11')
  await page.reload()
  await expect(field(page, ROW, 'Подход 1, повторения')).toHaveValue('11')
  await press(page, BENCH, 'Выполнено')
  await field(page, ROW, 'Подход 2, повторения').fill('12')
  expect(readDate()).toBeNull()

  await request.delete('/_control/faults')
  const body = { ...client, timeZoneId }
  // Here the fault serves to change an answer: the same client comes back with status 200 and the
  // chosen time zone.
  await request.post('/_control/faults', { data: { path, status: 200, body } })
  await page.reload()
  await expect.poll(readDate).toBe(clientsDay)
  await expect(page.getByText(/^Запись за/)).toBeHidden()
  // The draft was begun without a date and must still be found once the workout has one.
  await expect(field(page, ROW, 'Подход 1, повторения')).toHaveValue('11')
  await press(page, ROW, 'Выполнено')
  const record = '/api/v1.0/workout-results/by-trainer'
  // The stored record must bear the client's date, which by the choice of the zone differs from
  // the trainer's.
  await expect
    .poll(async () => readBody(request.get(`/_control/requests?path=${record}`)))
    .toMatchObject([{ body: { recordedDate: clientsDay } }])

  await request.post('/_control/outage', { data: { api: true, identity: true } })
  await page.getByRole('link', { name: 'Назад к записи' }).click()
  await card(page, 'Анна Ковалёва')
    .getByRole('button', { name: /^Низ B/ })
    .click()
  await page.reload()
  await start(page, 'Анна Ковалёва')
  // With the service out of reach and the page reloaded, the client's day has to come from what
  // the device has kept.
  await expect.poll(readDate).toBe(clientsDay)
})

test('an answer with a photo outlives its failure, and its client is told of it', async ({
  page,
  browser,
  request,
}) => {
  const { program, exerciseName } = await recordToday(request)
  await signIn(page, TRAINER)
  await page.goto(`/clients/${program.clientId}/program`)
  const showResults = button(page, 'Результаты тренировочного дня')
  await showResults.click()
  const results = page.getByRole('dialog')
  const text = results.getByLabel('Фидбек')
  await text.fill('Лопатки сведены, вес оставляем')
  await button(page, 'Фото').click()
  const chooser = page.waitForEvent('filechooser')
  await button(page, 'Из галереи').click()
  await (await chooser).setFiles({ name: 'жим.png', mimeType: 'image/png', buffer: PIXEL })
  await expect(results.getByText('Загружено')).toBeVisible()

  // Fails the first sending alone; the same button must work again afterwards.
  await request.post('/_control/faults', {
    data: { method: 'PUT', path: '*/feedback', status: 500, times: 1 },
  })
  const send = button(page, 'Отправить фидбек')
  await send.click()
  await expect(send).toBeEnabled()
  const dates = results.getByRole('group', { name: 'Дата тренировки' }).getByRole('button')
  await expect(dates.nth(1)).toBeVisible() // the service adds the earlier dates to today's
  await dates.first().click()
  // The unsent answer belongs to one date and must not appear under another.
  await expect(text.first()).not.toHaveValue(/Лопатки/)
  await page.keyboard.press('Escape')
  await showResults.click()
  // Today's date is the last in the row. The draft must be back there after the dialog was closed
  // and opened again.
  await dates.last().click()
  await expect(text).toHaveValue('Лопатки сведены, вес оставляем')
  await send.click()
  // The photo was uploaded before the failure and is not chosen again, so it has to be kept along
  // with the text.
  await expect(results.getByRole('img', { name: 'Фото в отзыве' })).toBeVisible()
  await button(page, 'Изменить').click()
  await text.fill('Лопатки сведены, добавьте 2,5 кг')
  await button(page, 'Обновить').click()
  await expect(text).toBeHidden()

  // A separate context has cookies of its own, so the client can be signed in beside the trainer.
  // It takes its origin from the trainer's page and is closed at the end of the test.
  const phone = await (await browser.newContext({ baseURL: new URL(page.url()).origin })).newPage()
  await signIn(phone, CLIENT)
  await button(phone, 'Уведомления').click()
  await phone.getByRole('link', { name: 'Тренер ответил на вашу тренировку' }).click()
  const answer = phone.getByRole('listitem').filter({ hasText: 'добавьте 2,5 кг' })
  await expect(answer).toContainText(exerciseName)
  await answer.getByRole('button', { name: 'Открыть фото в отзыве 1' }).click()
  // A picture that failed to load would have a natural width of 0, so this shows that the client
  // really receives the photo.
  await expect(phone.getByRole('dialog').getByRole('img')).toHaveJSProperty('naturalWidth', 1)
  await phone.context().close()
})

/**
 * Replaces an exercise by one from the library and marks it as done. After the choice the card
 * goes by the name of the pick, so the last two steps look for `pick` and no longer for `name`.
 */
async function recordPick(page: Page, name: string, pick: string): Promise<void> {
  await press(page, name, 'Альтернативы')
  await exercise(page, name).getByRole('button', { name: 'Выбрать из библиотеки' }).click()
  await page.getByPlaceholder('Найти упражнение...').fill(pick)
  await page.getByRole('dialog').getByRole('button', { name: pick }).click()
  await field(page, pick, 'Причина замены').fill('Занята скамья')
  await press(page, pick, 'Выполнено')
}

test('a pick from the library on a hanging line is not called done before it is', async ({
  page,
  request,
}) => {
  await signIn(page, TRAINER)
  await page.getByRole('link', { name: 'Запись', exact: true }).click()
  await start(page, 'Анна Ковалёва')
  const path = '/api/v1.0/workout-results/by-trainer'
  await request.post('/_control/faults', { data: { method: 'POST', path, delayMs: 4000 } })
  await recordPick(page, BENCH, FLOOR_PRESS)
  await expect(page.getByText('Сохраняем замену…')).toBeVisible()
  // While the answer is outstanding the input fields must stay; their disappearance is the sign of
  // a recorded exercise.
  await expect(exercise(page, FLOOR_PRESS).getByRole('textbox').first()).toBeVisible()
  await page.getByRole('link', { name: 'Назад к записи' }).click()
  const question = page.getByRole('alertdialog')
  await question.getByRole('button', { name: 'Уйти' }).click()
  await expect(card(page, 'Анна Ковалёва')).toBeVisible()
  // The save goes on after the trainer has left, and its success is reported on the list, with
  // client and exercise named.
  await expect(page.getByText(`Анна Ковалёва, ${FLOOR_PRESS}: Выполнено`)).toBeVisible()
})

test('a pick from the library is recorded once and approved, whatever becomes of the answer', async ({
  page,
  request,
}) => {
  const client = await Session.start(request, CLIENT)
  // The request is carried out but its answer is dropped. Without `times` the key is missing from
  // the JSON, and the fault stays until it is deleted.
  const fail = (method: string, path: string, times?: number) =>
    request.post('/_control/faults', {
      data: { method, path: `/api/v1.0/${path}`, drop: 'after', times },
    })
  await signIn(page, TRAINER)
  await page.getByRole('link', { name: 'Запись', exact: true }).click()
  await start(page, 'Анна Ковалёва')

  await fail('POST', 'workout-results/by-trainer', 1)
  await recordPick(page, BENCH, FLOOR_PRESS)
  await expect(page.getByText('Выполнено', { exact: true }).first()).toBeVisible()
  await expect(exercise(page, FLOOR_PRESS).getByRole('textbox')).toHaveCount(0)

  await fail('POST', 'workout-results/by-trainer', 1)
  // Now the results cannot be read either, so the page has no means to find out whether the
  // exercise was recorded and must say so. Removing the faults lets it settle the matter.
  await fail('GET', 'programs/*/results')
  await recordPick(page, ROW, SLING_ROW)
  await expect(page.getByText(/^Связь прервалась. Записано ли упражнение/)).toBeVisible()
  await request.delete('/_control/faults')
  await expect(exercise(page, SLING_ROW).getByRole('textbox')).toHaveCount(0)

  const substituted = { status: 'Substituted', substitutionReason: 'Занята скамья' }
  // Exactly two results, one for each pick: neither lost answer may have led to a second record.
  expect(await readToday(client)).toMatchObject([
    { ...substituted, performedExercise: { exerciseName: FLOOR_PRESS } },
    { ...substituted, performedExercise: { exerciseName: SLING_ROW } },
  ])
  const { trainingDays } = await readProgram(client)
  const entry = trainingDays[0]?.exercises.find(({ exerciseName }) => exerciseName === BENCH)
  // Approval shows in the program itself: the pick is the last of the substitutions allowed for
  // the replaced exercise.
  expect(entry?.allowedSubstitutions?.at(-1)).toMatchObject({ exerciseName: FLOOR_PRESS })
})
