/*
 * Drives the rest timer of a workout in a browser: how its end is told, how tabs share it, what
 * sign-out does to it and where it lies on the screen. Tests open a workout as one client through
 * openWorkout and set a timer through start. What the application sent to the service is read back
 * with findSignals from the request log under /_control, while tones are counted by a script that
 * listen installs. That script has to be added before the workout is opened, since an init script
 * doesn't reach documents that are already loaded.
 */
import type { APIRequestContext, BrowserContext, Locator, Page } from '@playwright/test'

import type { AssignedProgram } from '@/domain/program'

import { findChromium } from '../tools/chromium.mjs'
import { readBody } from './support/answers'
import { expect, test } from './support/journey'
import { hide, readNotifications, tapNotification } from './support/pushes'
import { Session } from './support/session'
import { signIn } from './support/signIn'
import { press, readIds, STRETCH } from './support/workout'

/**
 * Types the counter that listen puts on the window and countTones reads from outside the page.
 */
declare global {
  interface Window {
    heardTones: number
  }
}

const CLIENT = 'client@palvano.test'

// All tests in one worker, since another one would start a browser and a service of its own.
test.describe.configure({ mode: 'default' })
// launchOptions belong to the worker, so they are set for the whole file; Playwright refuses them
// inside a describe block.
test.use({ serviceWorkers: 'allow', launchOptions: { executablePath: findChromium() } })

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })
/**
 * A locator is looked up anew at each use, so this one serves before the timer exists, while it
 * runs and after it has gone.
 */
const pill = (page: Page) => page.getByRole('timer', { name: 'Таймер отдыха' })

async function openWorkout(page: Page): Promise<void> {
  await signIn(page, CLIENT)
  await button(page, 'Начать тренировку').click()
}

/** Grants the permission only when the application asks for it. */
async function switchSignalOn(page: Page): Promise<void> {
  // The grant is bound to the origin of the open page, so a page of the application must be loaded
  // first. It comes before the click, which makes the application find the permission given when
  // it asks.
  const { origin } = new URL(page.url())
  await page.context().grantPermissions(['notifications'], { origin })
  await button(page, 'Включить').click()
}

/**
 * Sets a timer of the given length through the dialog and folds the dialog away again. It returns
 * once the dialog is hidden, so that the next step reaches the page behind it.
 */
async function start(page: Page, seconds: number): Promise<void> {
  await button(page, 'Открыть таймер отдыха').last().click()
  const other = button(page, 'Запустить другой таймер')
  // isVisible answers at once instead of waiting, which suits a button that may be absent; without
  // it the length can be filled in straight away.
  if (await other.isVisible()) await other.click()
  await page.getByLabel('Своё время').fill(String(seconds))
  // Needs the exact name, because "Запустить" is also the beginning of "Запустить другой таймер"
  // and a click fails when two buttons match.
  await page.getByRole('button', { name: 'Запустить', exact: true }).click()
  await button(page, 'Свернуть таймер').click()
  await expect(page.getByRole('dialog')).toBeHidden()
}

/** The number of tones that the page has played. */
const countTones = (page: Page) => page.evaluate(() => window.heardTones)
/**
 * Counts tones by wrapping OscillatorNode.start in the documents that the context loads from now
 * on. The script runs again with a reload, so a reloaded tab counts from 0.
 */
const listen = (context: BrowserContext) =>
  context.addInitScript(() => {
    window.heardTones = 0
    const { start } = OscillatorNode.prototype
    // A function and not an arrow, since this has to be the oscillator that was started. The
    // original still runs with the same arguments, so the tone is counted and played.
    OscillatorNode.prototype.start = function (...time) {
      window.heardTones += 1
      start.apply(this, time)
    }
  })

/**
 * Reduces the logged requests for rest timers to method and status, in the order of the log: a
 * timer that was set and then dropped gives ['PUT 204', 'DELETE 204'].
 */
const findSignals = async (request: APIRequestContext) => {
  const path = '/api/v1.0/notifications/rest-timers/*'
  const answer = await request.get('/_control/requests', { params: { path } })
  const requests: { method: string; status: number }[] = await answer.json()
  return requests.map(({ method, status }) => `${method} ${status}`)
}

test('a rest that ends while nobody looks is told by the device, and leads back', async ({
  page,
  context,
  request,
}) => {
  await openWorkout(page)
  // Eight seconds have to last for switching the signal on, leaving the workout and hiding the
  // page, or the rest would end while the page is still in view.
  await start(page, 8)
  await switchSignalOn(page)
  // Waits until the service has answered, so that it knows of the timer before the page is hidden.
  await expect.poll(() => findSignals(request)).toEqual(['PUT 204'])
  await page.getByRole('link', { name: 'Назад' }).click()
  await expect(button(page, 'Вернуться к тренировке')).toBeVisible()
  await hide(page)
  await expect
    .poll(() => readNotifications(page), { timeout: 15_000 })
    .toEqual([{ title: 'Отдых закончен', body: 'Пора к следующему подходу' }])

  await tapNotification(context)
  await expect(page).toHaveURL(/\/c\/workout\//)
  expect(await readNotifications(page)).toEqual([])
})

test('whoever looks at the page hears of the end there, and a skipped rest says nothing', async ({
  page,
  request,
}) => {
  await openWorkout(page)
  await start(page, 60)
  await switchSignalOn(page)
  await expect.poll(() => findSignals(request)).toEqual(['PUT 204'])
  await button(page, 'Пропустить отдых').click()
  await expect(pill(page)).toBeHidden()
  await expect.poll(() => findSignals(request)).toEqual(['PUT 204', 'DELETE 204'])

  await start(page, 5)
  await expect(pill(page).getByText('Отдых окончен')).toBeVisible({ timeout: 10_000 })
  await expect(button(page, 'Вернуться к тренировке')).toBeHidden()
  await button(page, '+30 сек').click()
  // The clock may have moved on by a second before it is read, so 0:29 is as good as 0:30.
  await expect(pill(page).getByText(/^0:(30|29)$/)).toBeVisible()
  // The permission was granted above, so an empty list means that no notification was shown
  // although one was allowed.
  expect(await readNotifications(page)).toEqual([])
})

test('all tabs show and steer one timer, through a reload, and one of them sounds', async ({
  page,
  context,
}) => {
  await listen(context)
  await openWorkout(page)
  const other = await context.newPage()
  await other.goto('/c/training')
  await page.bringToFront() // background tabs are rendered only once a second
  await start(page, 90)
  await other.bringToFront()
  await button(other, 'Пауза').click()
  await expect(pill(page).getByRole('button', { name: 'Продолжить' })).toBeVisible()
  // The timer is paused, so its time stands still and can be compared with what the page shows
  // after its reload.
  const left = await pill(other)
    .getByText(/^\d:\d\d$/)
    .textContent()
  await page.bringToFront()
  await page.reload()
  // If no time was read, the stand-by words make the comparison fail, whereas an empty text would
  // be contained in anything.
  await expect(pill(page)).toContainText(left ?? 'a time')

  await start(page, 5)
  for (const tab of [page, other]) {
    await expect(pill(tab).getByText('Отдых окончен')).toBeVisible({ timeout: 10_000 })
  }
  // Adds up both tabs, since either may be the one that sounds. No timer has ended before, and the
  // reload set the count of the first tab to 0, so a sum of 1 means a single tone.
  const countAll = async () => (await countTones(page)) + (await countTones(other))
  await expect.poll(countAll).toBe(1)
  await button(other, 'Закрыть завершённый таймер').click()
  await expect(pill(page)).toBeHidden()
  // The poll above passes as soon as the sum is 1; counting again after the timer was closed also
  // catches a second tone that came later.
  expect(await countAll()).toBe(1)
})

test('signing out ends the timer and its signal; the next person sees none', async ({
  page,
  context,
  request,
}) => {
  await openWorkout(page)
  // Ten minutes are far longer than the test, so the DELETE below can't come from a timer that ran
  // out.
  await start(page, 600)
  await switchSignalOn(page)
  await expect.poll(() => findSignals(request)).toEqual(['PUT 204'])
  await page.goto('/c')
  await expect(pill(page)).toBeVisible()
  await button(page, 'Выйти из аккаунта').click()
  await page.waitForURL(({ pathname }) => pathname === '/welcome')
  // Read once and not polled: the signal must already be withdrawn when the welcome page is
  // reached.
  expect(await findSignals(request)).toEqual(['PUT 204', 'DELETE 204'])

  const next = await context.newPage() // the first page may still be loading
  await signIn(next, 'client2@palvano.test')
  // Waits for a drawn page first, since toBeHidden would also pass on one that is still empty.
  await expect(next.getByRole('heading', { level: 1 })).toBeVisible()
  await expect(pill(next)).toBeHidden()
})

test('the timer lies over nothing that a keyboard reaches', async ({ page }) => {
  await openWorkout(page)
  await start(page, 60)
  await page.getByRole('article').first().getByRole('textbox').first().focus()
  // The upper edge of the timer. Without a box it becomes 0, and a focused field of any height
  // then fails the check below.
  const top = (await pill(page).boundingBox())?.y ?? 0
  for (let step = 0; step < 25; step += 1) {
    await page.keyboard.press('Tab')
    const focused = await page.locator(':focus').boundingBox()
    // Compares the lower edge of what has the focus with the upper edge of the timer: a field at
    // 500 that is 40 high ends at 540 and fits above a timer at 600.
    expect((focused?.y ?? 0) + (focused?.height ?? 0)).toBeLessThanOrEqual(top)
  }
})

test('the page ends above the timer, also where all is recorded and something is corrected', async ({
  page,
  request,
}) => {
  await openWorkout(page)
  await expect(page.getByRole('article').first()).toBeVisible()
  // Takes the ids from the open page and renames the date, because the request below sends it as
  // recordedDate while the other ids keep their names.
  const { date: recordedDate, ...ids } = readIds(page)
  const client = await Session.start(request, CLIENT)
  const program = await readBody<AssignedProgram>(client.get(`my/program/${ids.programId}`))
  const day = program.trainingDays.find(({ id }) => id === ids.trainingDayId)
  // Skips the exercises of the day through the API, which leaves nothing to record on the page.
  for (const { id: exerciseEntryId } of day?.exercises ?? []) {
    const skipped = { ...ids, recordedDate, exerciseEntryId, isDeload: false, deloadReasonId: null }
    await client.post('my/workout-results/skip', skipped)
  }
  // The page didn't make these requests itself, so it has to read the day again.
  await page.reload()
  await press(page, STRETCH, 'Изменить')
  await button(page, 'Запустить отдых').first().click()
  await button(page, 'Не сейчас').click()
  // Scrolls main and not the window, as main is the element that scrolls here.
  await page.getByRole('main').evaluate((main) => main.scrollTo(0, main.scrollHeight))
  const findEnds = async (place: Locator) => {
    const { y = 0, height = 0 } = (await place.boundingBox()) ?? {}
    return { top: y, bottom: y + height }
  }
  // Waits for the end of the animation.
  const { height } = page.viewportSize() ?? {}
  await expect.poll(async () => (await findEnds(pill(page))).bottom).toBe(height)
  const { top } = await findEnds(pill(page))
  // With main scrolled to its end, the save button of the correction must finish above the timer.
  // This is measured after the poll, when the timer has come to rest.
  expect(top).toBeGreaterThan((await findEnds(button(page, 'Сохранить'))).bottom)
})
