/*
 * Drives the trainer's side of check-ins in a browser: reviewing and answering them, assigning
 * templates, and filling one in for a client. `openAs` signs the page in, whereas the `signIn`
 * fixture gives API sessions that play the client or read stored data. Faults set through
 * `/_control` delay uploads, make them fail, or lose an answer, to show that nothing is lost or
 * sent twice. Several tests compare a count with one taken before the action, so that first count
 * must come from a list that has loaded.
 */
import type { Page } from '@playwright/test'

import type { Checkin } from '@/domain/checkin'
import type { Client } from '@/domain/client'

import { findChromium } from '../tools/chromium.mjs'
import { findClient, readBody } from './support/answers'
import { expect } from './support/journey'
import { test } from './support/signedIn'
import { signIn as openAs } from './support/signIn'

const TRAINER = 'trainer@palvano.test'

/**
 * Image content held in memory, since `setFiles` accepts a buffer and then needs no file on the
 * disk.
 */
const PIXEL = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

// A fake microphone, allowed without a question.
const args = ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream']
// Has to stand at the top level: launch options concern the whole browser, and Playwright refuses
// them inside a `describe` group.
test.use({ launchOptions: { executablePath: findChromium(), args } })

/**
 * `exact` matters for strings only; Playwright ignores it when the name is a regular expression.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true })
/**
 * A string matches anywhere in the row's text, regardless of case.
 */
const row = (page: Page, text: string | RegExp) =>
  page.getByRole('listitem').filter({ hasText: text })

/**
 * Matches only the beginning of the name, since the number of check-ins may follow it.
 */
const waiting = (page: Page) => page.getByRole('region', { name: /^Ждут проверки/ })

/** Opens the trainer's answer, which phones show as a single line at first. */
async function unfoldAnswer(page: Page, shown: RegExp): Promise<void> {
  // From 1024 pixels on, the answer is already open and nothing is pressed. An unknown viewport
  // counts as width 0, thus as a phone.
  const isPhone = (page.viewportSize()?.width ?? 0) < 1024
  if (isPhone) await button(page, shown).click()
}

async function countWaiting(page: Page): Promise<number> {
  const title = await waiting(page).getByRole('heading').textContent()
  // Takes the first run of digits, so a heading with 12 in it gives 12. Without digits the result
  // is NaN, not 0.
  return Number(title?.match(/\d+/)?.[0])
}

test('a trainer looks at a check-in and answers it with photo and voice', async ({
  page,
  request,
}) => {
  await openAs(page, TRAINER)
  // Kept for the end of the test, where one check-in fewer must be waiting.
  const count = await countWaiting(page)
  await waiting(page).getByRole('link', { name: 'Сергей Мельников' }).click()
  await expect(page.getByText('Ожидает ревью')).toBeVisible()
  await expect(page).toHaveTitle('Ревью чек-ина · Сергей Мельников · Palvano')
  await expect(page.getByRole('term').filter({ hasText: 'Сон, от 1 до 10' })).toBeVisible()

  // Starts at the second photo, so that the left arrow has one to go back to.
  await button(page, 'Открыть фото Сбоку').click()
  const stage = page.getByRole('dialog')
  await expect(stage.getByRole('img', { name: 'Сбоку' })).toBeVisible()
  await expect(stage).toContainText(/2 \/ \d/)
  await page.keyboard.press('ArrowLeft')
  await expect(stage.getByRole('img', { name: 'Спереди' })).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(stage).toBeHidden()
  await button(page, 'Открыть фото Сбоку').click()
  await expect(stage.getByRole('img', { name: 'Сбоку' })).toBeVisible()
  await page.goBack() // closes the dialog instead of the page
  await expect(stage).toBeHidden()

  const send = button(page, 'Отправить фидбек')
  await unfoldAnswer(page, /^Напишите фидбек/)
  // Spaces alone don't make an answer.
  await page.getByLabel('Комментарий').fill('   ')
  await expect(send).toBeDisabled()
  await page.getByLabel('Комментарий').fill('Минус полкило, а сила растёт. ')
  await button(page, 'Фото').click()
  // The wait starts before the click and is awaited after it; begun later, it could miss the
  // event.
  const chooser = page.waitForEvent('filechooser')
  await button(page, 'Из галереи').click()
  await (await chooser).setFiles({ name: 'спина.png', mimeType: 'image/png', buffer: PIXEL })
  await expect(page.getByText('Загружено')).toHaveCount(1)
  await page.reload() // phones may unload the page while the camera is open
  // When folded, the answer shows the start of the draft and its number of files, so both must
  // have survived the reload.
  await unfoldAnswer(page, /^Минус полкило.* 1 файл$/)
  await expect(page.getByLabel('Комментарий')).toHaveValue('Минус полкило, а сила растёт. ')
  await expect(page.getByText('Загружено')).toHaveCount(1)
  await button(page, 'Записать').click()
  await button(page, 'Начать запись').click()
  // Lets the recording last a second before it is stopped.
  await expect(page.getByRole('timer')).toContainText('0:01')
  await button(page, 'Остановить').click()
  // A recording that is neither attached nor discarded holds the answer back, although text and
  // photo are ready.
  await expect(send).toBeDisabled()

  // The recording's upload fails twice, so the feedback isn't sent without it.
  for (const delayMs of [0, 1000]) {
    // Each fault serves one upload. The first fails at once, on attaching; the second fails after
    // a second, on the repeat that sending starts. That delay keeps the retry button away long
    // enough for the check to see it hidden.
    const fault = { path: '/_storage/*', status: 403, delayMs, times: 1 }
    await request.post('/_control/faults', { data: fault })
  }
  await button(page, 'Прикрепить').click()
  const retry = button(page, 'Повторить')
  await expect(retry).toBeVisible()
  await send.click()
  await expect(retry).toBeHidden()
  await expect(retry).toBeVisible()
  const path = '/_control/requests?path=*/feedback'
  // The repeated upload failed as well, so no feedback request may have left the page.
  expect(await readBody(request.get(path))).toEqual([])

  // The answer is lost; the application finds the sent feedback in the check-in.
  await request.post('/_control/faults', {
    data: { method: 'POST', path: '*/feedback', drop: 'after', times: 1 },
  })
  await send.click()
  await expect(page.getByText('Фидбек отправлен')).toBeVisible()
  // The send button disappears, so the focus has to move to the result.
  await expect(page.getByRole('heading', { name: 'Ваш фидбек' })).toBeFocused()
  await expect(page.getByText('Проверен', { exact: true })).toBeVisible()
  await expect(send).toBeHidden()
  await expect(button(page, 'Слушать')).toBeVisible()
  await button(page, 'Открыть фото 1').click()
  await expect(stage.getByRole('img', { name: 'Фото' })).toBeVisible()
  await page.keyboard.press('Escape')

  await button(page, 'Назад к чек-инам').click()
  await expect(row(page, 'Минус полкило, а сила растёт.')).toContainText('Проверен')
  await page.getByRole('link', { name: 'Главная', exact: true }).click()
  // Polls, because the start page may still show the old number for a moment.
  await expect.poll(() => countWaiting(page)).toBe(count - 1)
})

test('on a low laptop the answer can always be sent', async ({ page, isMobile }) => {
  test.skip(isMobile, 'phones keep a bar for it')
  await page.setViewportSize({ width: 1280, height: 600 })
  await openAs(page, TRAINER)
  await waiting(page).getByRole('link', { name: 'Сергей Мельников' }).click()
  const send = button(page, 'Отправить фидбек')
  await expect(send).toBeInViewport({ ratio: 1 })
  // Fifty lines are taller than the window of 600 pixels. The ratio of 1 demands that the whole
  // button stays in view, not just a part.
  await page.getByLabel('Комментарий').fill('Так держать!\n'.repeat(50))
  await expect(send).toBeInViewport({ ratio: 1 })
})

test('a trainer assigns a template, reminds of it and takes it back', async ({
  page,
  request,
  signIn,
}) => {
  const trainer = await signIn('trainer')
  const clientId = await findClient(trainer, { searchTerm: 'Ковалёва' })
  await openAs(page, TRAINER)
  await page.goto(`/clients/${clientId}/checkins`)
  // A check-in counts as due while its row offers a reminder. The inner locator is matched within
  // each row, not across the page.
  const due = page.getByRole('listitem').filter({ has: button(page, 'Напомнить') })
  // `count()` doesn't wait, so without this line it could return 0 for a list that is still
  // loading.
  await expect(row(page, 'Проверен').first()).toBeVisible()
  const count = await due.count()

  await button(page, 'Добавить').click()
  await expect(page.getByRole('combobox', { name: 'Шаблон' })).toBeFocused()
  await page.keyboard.press('Enter')
  await page.getByRole('option', { name: 'Отчёт за месяц' }).click()
  await button(page, 'Ежемесячно').click()
  await button(page, 'Назначить').click()
  await expect(page.getByText('Шаблон чек-ина назначен')).toBeVisible()
  // Assigning the template brings a due check-in at once.
  await expect(due).toHaveCount(count + 1)

  // Keeps the request under way long enough to see the button disabled.
  await request.post('/_control/faults', {
    data: { path: '*/remind', delayMs: 1000, times: 1 },
  })
  await due.first().getByRole('button').click()
  // Searched on the page, not through `due`: the button's name has changed, so its row no longer
  // matches that locator.
  await expect(page.getByRole('button', { name: 'Отправляем' })).toBeDisabled()
  // Either message will do, as the outcome depends on the client's external channel.
  await expect(page.getByText(/^Напоминание отправлено|^Внешний канал/)).toBeVisible()

  const frequency = page.getByRole('combobox', { name: 'Частота: Отчёт за месяц' })
  await frequency.click()
  await page.getByRole('option', { name: 'Раз в 2 недели' }).click()
  await expect(page.getByText('Частота изменена')).toBeVisible()
  await expect(frequency).toHaveText('Раз в 2 недели')

  await button(page, 'Снять шаблон «Отчёт за месяц»').click()
  await button(page, 'Подтвердить').click()
  await expect(page.getByText('Шаблон чек-ина снят')).toBeVisible()
  // Taking the template back also removes its due check-in, which brings the count to where it
  // began.
  await expect(due).toHaveCount(count)
})

test('what a client has just sent is on the card without a reload', async ({ page, signIn }) => {
  const client = await signIn('client')
  const trainer = await signIn('trainer')
  const clientId = await findClient(trainer, { searchTerm: 'Ковалёва' })
  await openAs(page, TRAINER)
  await page.goto(`/clients/${clientId}/checkins`)
  const due = button(page, 'Напомнить')
  await expect(due.first()).toBeVisible()
  const count = await due.count()

  const checkins = await readBody<Checkin[]>(client.get('my/check-ins'))
  // With nothing pending, the empty object keeps the destructuring from throwing and `id` is
  // undefined.
  const { id, template } = checkins.find(({ status }) => status === 'pending') ?? {}
  const questions = (template?.fields ?? []).filter(({ typeId }) => [4, 5].includes(typeId))
  // Answers each question of these types, since a report that lacks one is refused.
  const answers = questions.map((question) => ({ questionId: question.id, answerText: '9' }))
  const nothing = { measurements: null, photos: null, videos: null }
  await client.post(`my/check-ins/${id}/submit`, { ...nothing, weight: 61.4, answers })
  // Nothing touches the page after the client's request, so it must learn of the change by itself;
  // the long timeout leaves it time for that.
  await expect(due).toHaveCount(count - 1, { timeout: 30_000 })
  await expect(row(page, 'Отправлен').first()).toBeVisible()
})

test('a trainer fills in a check-in for a client, within the limits', async ({
  page,
  request,
  signIn,
}) => {
  const trainer = await signIn('trainer')
  const clientId = await findClient(trainer, { searchTerm: 'Ковалёва' })
  // Used twice: to find the pending check-in, and to read what was stored in the end.
  const read = () => readBody<Checkin[]>(trainer.get(`check-ins?clientId=${clientId}`))
  const { id } = (await read()).find(({ status }) => status === 'pending') ?? {}
  await openAs(page, TRAINER)
  await page.goto(`/clients/${clientId}/checkins/${id}/submit`)
  const send = button(page, 'Отправить чек-ин')
  await expect(send).toBeDisabled()

  const weight = page.getByRole('spinbutton', { name: 'Вес, кг' })
  const waist = page.getByRole('spinbutton', { name: 'Талия' })
  await weight.click()
  await page.keyboard.type('725')
  await waist.click()
  await page.keyboard.type('81,3')
  await send.click()
  // Both errors appear together, and the focus goes to the first faulty field. 725 is above 300,
  // and 81.3 isn't a multiple of 0.5, whereas 81.5 is. The client's own form has another limit for
  // the weight, 500 kg.
  await expect(page.getByText('Введите вес от 20 до 300 кг')).toBeVisible()
  await expect(page.getByText('Введите с точностью до 0,5')).toBeVisible()
  await expect(weight).toBeFocused()
  await weight.fill('72,5')
  await waist.fill('81,5')

  // One photo's upload fails, and is repeated when the feedback is sent.
  await request.post('/_control/faults', {
    data: { path: '/_storage/*', status: 403, times: 1 },
  })
  const chooser = page.waitForEvent('filechooser')
  await button(page, 'Загрузить фото: Спереди').click()
  await (await chooser).setFiles({ name: 'анна.png', mimeType: 'image/png', buffer: PIXEL })
  await expect(button(page, 'Повторить загрузку фото: Спереди')).toBeVisible()

  await button(page, 'Назад к чек-инам').click()
  // Declines to leave, so the form must still hold its values and the failed photo.
  await button(page, 'Вернуться').click()
  // The check-in is stored but the answer gets lost; the page must report success all the same.
  await request.post('/_control/faults', {
    data: { method: 'POST', path: '*/submit', drop: 'after', times: 1 },
  })
  await send.click()
  await expect(page.getByText('Чек-ин отправлен')).toBeVisible()
  await expect(row(page, 'Отправлен').first()).toBeVisible()
  const filledIn = (await read()).find((checkin) => checkin.id === id)
  // The photo is there only if its failed upload was repeated on sending.
  expect(filledIn?.data).toMatchObject({
    weight: 72.5,
    measurements: [{ measurementPointId: 2, value: 81.5 }],
    photos: [{ poseId: 1 }],
  })
})

test('a check-in that is cancelled while it is being filled in leaves what was typed', async ({
  page,
  signIn,
}) => {
  const trainer = await signIn('trainer')
  const clientId = await findClient(trainer, { searchTerm: 'Ковалёва' })
  const checkins = await readBody<Checkin[]>(trainer.get(`check-ins?clientId=${clientId}`))
  const { id } = checkins.find(({ status }) => status === 'pending') ?? {}
  await openAs(page, TRAINER)
  await page.goto(`/clients/${clientId}/checkins/${id}/submit`)
  const weight = page.getByRole('spinbutton', { name: 'Вес, кг' })
  await weight.fill('72,5')
  const { checkInAssignments } = await readBody<Client>(trainer.get(`clients/${clientId}`))
  // Takes back all assigned templates, since the pending check-in may stem from any of them. That
  // cancels it while the form is open.
  for (const { templateId } of checkInAssignments ?? []) {
    await trainer.delete(`clients/${clientId}/check-in-templates/${templateId}`)
  }
  await button(page, 'Отправить чек-ин').click()
  await expect(page.getByText('Чек-ин отменён.')).toBeVisible()
  // Accepts comma or point, as the field may show the number either way.
  await expect(weight).toHaveValue(/72[,.]5/)
})

test('a photo on its way is shown as such in a second tab, and sent once', async ({
  page,
  context,
}) => {
  await openAs(page, TRAINER)
  await waiting(page).getByRole('link', { name: 'Сергей Мельников' }).click()
  await unfoldAnswer(page, /^Напишите фидбек/)
  // Four seconds keep the upload running while the second tab opens.
  const storage = { method: 'POST', path: '/_storage/*', delayMs: 4000 }
  await page.request.post('/_control/faults', { data: storage })
  await button(page, 'Фото').click()
  const chooser = page.waitForEvent('filechooser')
  await button(page, 'Из галереи').click()
  await (await chooser).setFiles({ name: 'спина.png', mimeType: 'image/png', buffer: PIXEL })
  const upload = { name: /^Загрузка спина/ }
  await expect(page.getByRole('progressbar', upload)).toBeVisible()

  const other = await context.newPage()
  await other.goto(page.url())
  // The folded line shows either the prompt or a number of files, depending on whether this tab
  // already knows of the upload.
  await unfoldAnswer(other, /^Напишите фидбек|файл/)
  await expect(other.getByRole('progressbar', upload)).toBeVisible()
  for (const tab of [page, other]) await expect(tab.getByText('Загружено')).toHaveCount(1)
  const sent = await page.request.get(`/_control/requests?path=${storage.path}`)
  const requests: { method: string }[] = await sent.json()
  // Counts uploads only: the path pattern would also match requests that fetch the photo.
  expect(requests.filter(({ method }) => method === 'POST')).toHaveLength(1)
})
