/*
 * Checks how sessions, saved pages and unfinished input survive servers that fail, hang, answer
 * slowly or lose an answer. Tests usually sign in, put the page on a fake clock, inject a fault or
 * outage, and move the clock to the token refresh or the next look at the service. The order
 * matters: a fault has to be in place before the clock moves, because moving it sets off the
 * requests. Logged requests show when the page has really asked, and the strip shows whether it
 * takes the service to be down.
 */
import type { APIRequestContext, Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { signIn } from './support/signIn'

const TRAINER = 'trainer@palvano.test'
const TOKEN_LIFE = 300
const STRIP = 'Сервер временно недоступен'

const heading = (page: Page, name: string | RegExp) => page.getByRole('heading', { level: 1, name })
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })

type Outage = boolean | 'hang'
const setOutage = (request: APIRequestContext, servers: { api?: Outage; identity?: Outage }) =>
  request.post('/_control/outage', { data: servers })

const addFault = (request: APIRequestContext, fault: object) =>
  request.post('/_control/faults', { data: fault })

/**
 * Gives the query of each logged request to a path. Tests mostly use the length: they note it,
 * trigger something, and poll until it has grown.
 */
async function findQueries(request: APIRequestContext, path: string): Promise<object[]> {
  const answer = await request.get('/_control/requests', { params: { path } })
  const requests: { query: object }[] = await answer.json()
  return requests.map(({ query }) => query)
}

/** Opens the exercise library with a fake clock, which lets tokens expire without waiting. */
async function openExercises(page: Page): Promise<void> {
  await signIn(page, TRAINER)
  // Has to come before goto, so that the timers of the opened page belong to the fake clock.
  await page.clock.install()
  await page.goto('/exercises')
  await expect(heading(page, 'Библиотека упражнений')).toBeVisible()
  await expect(page.getByRole('article').first()).toBeVisible()
}

/** Moves the clock to the time at which the application refreshes its token. */
async function ageToken(page: Page): Promise<void> {
  await page.waitForLoadState('networkidle') // requests under way would run out of time
  // With a life of 300 seconds this moves 250 seconds ahead, leaving about 50.
  await page.clock.fastForward((TOKEN_LIFE - 50) * 1000)
}

async function fillExercise(page: Page, name: string): Promise<void> {
  await button(page, 'Добавить').click()
  await page.getByLabel('Название').fill(name)
  await button(page, 'Квадрицепс').click()
}

test('whatever is left of a token, a reload without servers opens the saved page', async ({
  page,
  request,
}) => {
  await openExercises(page)
  const signedInAt = Date.now()
  await setOutage(request, { api: true, identity: true })
  // For 100 seconds left, the clock is set to 200 seconds after signing in; for -100 it is set to
  // 400, when the token has already expired.
  for (const secondsLeft of [100, 45, 20, -100]) {
    await page.clock.setSystemTime(signedInAt + (TOKEN_LIFE - secondsLeft) * 1000)
    await page.reload()
    await expect(heading(page, 'Библиотека упражнений'), `${secondsLeft} s left`).toBeVisible()
    await expect(page.getByText(STRIP)).toBeVisible()
  }
  await setOutage(request, { api: false, identity: false })
  // Skips the page's pause before it looks at the servers again, which would otherwise pass in
  // real time.
  await page.clock.fastForward(40_000)
  await expect(page.getByText(STRIP)).toBeHidden({ timeout: 10_000 })
})

test('a slow line refreshes the session, in a second tab too', async ({
  page,
  context,
  request,
}) => {
  await openExercises(page)
  // A page of the same context shares its cookies and storage, as a second tab does.
  const other = await context.newPage()
  await other.goto('/clients')
  await expect(heading(other, 'Клиенты')).toBeVisible()
  for (const path of ['/api/*', '/realms/*', '/_auth/*']) {
    await addFault(request, { path, delayMs: 2700 })
  }
  await ageToken(page) // the tabs share the fake clock
  await expect
    .poll(async () => (await findQueries(request, '/_auth/token')).length)
    .toBeGreaterThan(1)
  await fillExercise(page, 'Присед на медленной линии')
  await button(page, 'Создать').click()
  await expect(page.getByRole('dialog')).toBeHidden({ timeout: 15_000 })
  for (const tab of [page, other]) await expect(tab.getByText(STRIP)).toBeHidden()
})

test('a network that comes back slowly is no outage, and refuses no press', async ({
  page,
  context,
  request,
}) => {
  await openExercises(page)
  await fillExercise(page, 'Присед после метро')
  // Offline comes before the ageing, so the refresh falls due while there is no network.
  await context.setOffline(true)
  await ageToken(page)
  const offline = page.getByText('Нет интернета')
  await expect(offline).toBeVisible()
  // The delays are set while still offline, so the very first requests after the return are
  // already slow.
  for (const path of ['/api/*', '/realms/*']) await addFault(request, { path, delayMs: 1500 })
  await context.setOffline(false)
  await expect(offline).toBeHidden()
  // count() looks once and does not wait. toBeHidden would also pass if the strip were shown now
  // and vanished a little later.
  expect(await page.getByText(STRIP).count()).toBe(0)
  await button(page, 'Создать').click()
  await expect(page.getByRole('dialog')).toBeHidden({ timeout: 15_000 })
})

test('a lost answer to a refresh costs neither the session nor what is being written', async ({
  page,
  request,
}) => {
  await openExercises(page)
  await fillExercise(page, 'Присед после потери')
  await addFault(request, { path: '/_auth/token', drop: 'after', times: 1 })
  // Taken before the token ages, so that growth in the number means the refresh was attempted.
  const before = (await findQueries(request, '/_auth/token')).length
  await ageToken(page)
  await expect
    .poll(async () => (await findQueries(request, '/_auth/token')).length)
    .toBeGreaterThan(before)
  // Brings on the next attempt. The fault applied only once, so this one gets its answer.
  await page.clock.fastForward(16_000)
  await expect(page.getByText(STRIP)).toBeHidden({ timeout: 20_000 })
  await button(page, 'Создать').click()
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(page.getByText('Сессия истекла')).toBeHidden()
})

test('a save that was begun goes on while the session goes offline', async ({ page, request }) => {
  // Tokens with this lifetime are refreshed every three seconds.
  await request.post(`/_control/accounts/${TRAINER}`, { data: { tokenSeconds: 63 } })
  await openExercises(page)
  await fillExercise(page, 'Присед в перебой')
  // Six seconds span at least one refresh at this pace, so the session goes offline while the save
  // is still waiting. Only the identity server fails; the API will still answer.
  await addFault(request, { method: 'POST', path: '/api/v1.0/exercises', delayMs: 6000 })
  await button(page, 'Создать').click()
  await setOutage(request, { identity: true })
  await expect(page.getByText(STRIP)).toBeVisible()
  await expect(page.getByRole('dialog')).toBeHidden({ timeout: 10_000 })
  // The strip is still there after the dialog has closed, so the save finished during the outage
  // and not after it.
  await expect(page.getByText(STRIP)).toBeVisible()
})

test('a save waits for the server to confirm a session that has come back', async ({
  page,
  request,
}) => {
  await openExercises(page)
  await fillExercise(page, 'Присед сразу после связи')
  await setOutage(request, { identity: true })
  await ageToken(page)
  await expect(page.getByText(STRIP)).toBeVisible()
  const path = '/api/v1.0/auth/permissions'
  const { length: asked } = await findQueries(request, path)
  // The slow answer opens a gap of two seconds in which the identity server is back but the
  // permissions are not yet confirmed.
  await addFault(request, { path, delayMs: 2000 })
  await setOutage(request, { identity: false })
  await page.clock.fastForward(16_000)
  // Once the question has been asked, its answer is still on the way, so the press below falls
  // into that gap.
  await expect.poll(async () => (await findQueries(request, path)).length).toBeGreaterThan(asked)
  await button(page, 'Создать').click()
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(page.getByText(STRIP)).toBeHidden()
})

test('a service that can’t say who this is refuses nobody, and costs nothing that is written', async ({
  page,
  request,
}) => {
  await signIn(page, 'client@palvano.test')
  await page.clock.install()
  await page.goto('/c/profile')
  await button(page, 'Пожаловаться').click()
  await page.getByRole('textbox').fill('Не приходят письма')
  await setOutage(request, { identity: true })
  await ageToken(page)
  await expect(page.getByText(STRIP)).toBeVisible()
  const path = '/api/v1.0/auth/permissions'
  const { length: asked } = await findQueries(request, path)
  // The identity server will return, but the permissions request now fails. That is an error of
  // the service and not a refusal, so the page must show the strip and not "Доступ запрещён".
  await addFault(request, { path, status: 500 })
  await setOutage(request, { identity: false })
  await page.clock.fastForward(16_000)
  await expect.poll(async () => (await findQueries(request, path)).length).toBeGreaterThan(asked)
  await expect(page.getByText(STRIP)).toBeVisible()
  await expect(page.getByText(/^Доступ запрещён/)).toBeHidden()
  await request.delete('/_control/faults')
  // With the fault gone, the next look succeeds. The complaint typed before the outage is then
  // sent without being typed again.
  await page.clock.fastForward(16_000)
  await expect(page.getByText(STRIP)).toBeHidden()
  await button(page, 'Отправить обращение').click()
  await expect(page.getByText('Обращение принято')).toBeVisible()
})

test('an identity server that hangs leads to another way in', async ({ page, request }) => {
  await setOutage(request, { identity: 'hang' })
  // Speeds up all timers: Playwright's fake clock doesn't work while a page is loading.
  await page.addInitScript(() => {
    // Keeps the original function, which the replacement calls; looking it up on window later
    // would make it call itself. A delay of 10,000 ms becomes 1,000.
    const { setTimeout } = window
    const tenTimesFaster = (work: TimerHandler, delay = 0) => setTimeout(work, delay / 10)
    Object.assign(window, { setTimeout: tenTimesFaster })
  })
  await page.goto('/welcome?redirect=/clients')
  const browser = await page.context().newCDPSession(page)
  // The navigation that this click starts never finishes, so the click must not wait for it.
  await button(page, 'Войти').click({ noWaitAfter: true })
  // The page can't be inspected while it is loading, so the test watches for the request by which
  // the application reports its timeout, with the phase in the query.
  await expect
    .poll(() => findQueries(request, '/favicon.svg'), { timeout: 10_000 })
    .toContainEqual(expect.objectContaining({ auth_phase: 'login-navigation-timeout' }))
  // Ends the hanging navigation, so that the current document stays and its message can be read.
  await browser.send('Page.stopLoading')
  await expect(page.getByText(/^Страница входа не открылась/)).toBeVisible()
  await expect(page.getByRole('link', { name: 'Открыть новый вход' })).toBeVisible()
  await setOutage(request, { identity: false })
})

test('signing out shows that it is under way', async ({ page, request }) => {
  await openExercises(page)
  // Holds the sign-out for a second, long enough for the progress text to be seen.
  await addFault(request, { path: '/realms/*', delayMs: 1000 })
  // Below a width of 1024 the sign-out button is reached through "Ещё". An unknown viewport counts
  // as 0, and so as a phone.
  const isPhone = (page.viewportSize()?.width ?? 0) < 1024
  if (isPhone) await button(page, 'Ещё').click()
  await page.getByRole('button', { name: /^Выйти/ }).click()
  await expect(page.getByText('Выходим')).toBeVisible()
  await page.waitForURL(/\/welcome/)
})

test('after an outage, a press does not wait for the next look at the service', async ({
  page,
  request,
}) => {
  await signIn(page, 'client@palvano.test')
  await page.clock.install()
  await page.goto('/c')
  const steps = page.getByRole('button', { name: /^(Записать шаги|Изменить запись)$/ })
  await expect(steps).toBeVisible()
  await setOutage(request, { api: true })
  await page.clock.fastForward(90_000)
  // The clock has moved but nothing tells the page to look; this event makes it check the service
  // as if the user had returned to it.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange'))) // back in front
  await expect(page.getByText(STRIP)).toBeVisible()
  // Each look lengthens the pause before the next one.
  for (let look = 0; look < 5; look += 1) {
    await page.clock.fastForward(36_000)
    // Lets each look finish before the clock moves on, so that five separate failures add up.
    await page.waitForLoadState('networkidle')
  }
  await steps.click() // reads the steps of the day, which waits
  await page.getByLabel('Шаги за день').fill('18540')
  await setOutage(request, { api: false })
  await button(page, 'Записать').click()
  // The clock is not moved after the API returns, and the pause has grown long by now. Success
  // within five seconds therefore has to come from the press itself.
  await expect(page.getByText('Записано', { exact: true })).toBeVisible({ timeout: 5000 })
})
