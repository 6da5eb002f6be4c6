/*
 * Browser journeys for a workout video that is chosen while the API is down and has to reach the
 * service later. The helpers switch the outage on and leave it on, so each test ends it when its
 * own preparations are complete. The page shows the state of the film, and a separate client
 * session reads what was really stored.
 */
import type { APIRequestContext, Page } from '@playwright/test'

import { readBody } from './support/answers'
import { expect, test } from './support/journey'
import { Session } from './support/session'
import { BENCH, CLIENT, exercise, press, readResults, startWorkout } from './support/workout'

const film = {
  name: 'жим.mp4',
  mimeType: 'video/mp4',
  buffer: Buffer.from('\0\0\0\x18ftypmp42'),
}

const setOutage = (request: APIRequestContext, isOut: boolean) =>
  request.post('/_control/outage', { data: { api: isOut } })

/** Films an exercise without the service. */
async function makeFilm(page: Page, request: APIRequestContext): Promise<void> {
  await setOutage(request, true)
  await press(page, BENCH, 'Видео')
  await press(page, BENCH, 'Общее')
  // The wait must begin before the click, or the event could pass unnoticed; it is awaited only
  // after the click that causes it.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Из галереи' }).click()
  await (await chooser).setFiles(film)
  await expect(exercise(page, BENCH)).toContainText('Повторить')
}

/**
 * The exercise is marked as done during the outage too, so the result waits in the queue together
 * with its film.
 */
async function recordFilmed(page: Page, request: APIRequestContext): Promise<void> {
  await makeFilm(page, request)
  await press(page, BENCH, 'Выполнено')
  await expect(exercise(page, BENCH)).toContainText('В очереди')
}

test('a film that waited for the connection arrives once, also with two tabs', async ({
  page,
  context,
  request,
}) => {
  // The session is opened while the API still answers.
  const client = await Session.start(request, CLIENT)
  await startWorkout(page)
  await recordFilmed(page, request)
  // A second page of the same context shares the browser's storage, which is how it knows about
  // the waiting film.
  const other = await context.newPage()
  await other.goto(page.url())
  await expect(exercise(other, BENCH)).toContainText('В очереди')
  // Five seconds of delay keep the first upload open long enough for the other tab to try the same
  // film. Set before the outage ends, as sending starts by itself.
  await request.post('/_control/faults', { data: { path: '/_storage/*', delayMs: 5000 } })
  await setOutage(request, false)
  for (const tab of [page, other]) await expect(exercise(tab, BENCH)).toContainText('Видео · 1')
  expect(await readResults(page, client)).toMatchObject([{ attachments: [{ setNumber: null }] }])
  const uploads = await readBody<{ method: string }[]>(
    request.get('/_control/requests?path=/_storage/*'),
  )
  // Both tabs show the film, so only the log can prove that it was uploaded once.
  expect(uploads.filter(({ method }) => method === 'POST')).toHaveLength(1)
})

test('a refused film stays until its author has decided', async ({ page, request }) => {
  const client = await Session.start(request, CLIENT)
  await startWorkout(page)
  await recordFilmed(page, request)
  // Each call refuses one upload, so it is needed anew before every attempt that should fail.
  const refuse = () =>
    request.post('/_control/faults', { data: { path: '/_storage/*', status: 403, times: 1 } })
  await refuse()
  await setOutage(request, false)
  await expect(exercise(page, BENCH)).toContainText('Не отправлено')
  await expect(exercise(page, BENCH)).not.toContainText('в очереди')
  // The refused film must outlive a reload, or there would be nothing left to repeat.
  await page.reload()
  await refuse()
  await press(page, BENCH, 'Повторить')
  await expect(exercise(page, BENCH)).toContainText('Не отправлено')
  // No refusal is pending now, so this attempt goes through.
  await press(page, BENCH, 'Повторить')
  await expect(exercise(page, BENCH)).toContainText('Видео · 1')
  expect(await readResults(page, client)).toMatchObject([{ attachments: [{}] }])
})

test('a film made without a connection is enough for the finish, and skipped only after a question', async ({
  page,
  request,
}) => {
  const client = await Session.start(request, CLIENT)
  await startWorkout(page)
  await makeFilm(page, request)
  await press(page, BENCH, 'Пропуск')
  await expect(page.getByText('Снятое видео будет удалено.')).toBeVisible()
  // Declining the question must keep the film, and so must the reload after it.
  await page.getByRole('button', { name: 'Отмена' }).click()
  await page.reload()
  // The exercise was never marked as done. The film alone lets the workout finish, and the result
  // still holds four sets, the first with 7 repetitions.
  await page.getByRole('button', { name: 'Завершить', exact: true }).click()
  await expect(page.getByText('Тренировка завершена!')).toBeVisible()
  await setOutage(request, false)
  await expect
    .poll(() => readResults(page, client), { timeout: 30_000 })
    .toMatchObject([{ sets: [{ reps: 7 }, {}, {}, {}], attachments: [{ setNumber: null }] }])
})
