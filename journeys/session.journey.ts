/*
 * Drives a real browser through signing in, signing out, tabs that share a session, outages and
 * pages that fail to load. The tests steer the backend through the `/_control` endpoints, where
 * they post outages, faults and account settings, and read the logged requests back to see what
 * was really sent. A disturbance has to be set up before the step that it should hit, and lifted
 * before the step that should recover. Trouble on the browser's own side is made with routes and
 * the offline mode of the context instead.
 */
import type { APIRequestContext, Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { signIn, signInByHand, signOut } from './support/signIn'

const TRAINER = 'trainer@palvano.test'
const CLIENT = 'client@palvano.test'
const heading = (page: Page, name: string | RegExp) => page.getByRole('heading', { level: 1, name })

interface LoggedRequest {
  method: string
  body: unknown
  status: number | null
}

/**
 * `json()` gives `any`, so nothing checks the shape at run time: a changed log would show up as
 * failing expectations in the tests.
 */
async function findRequests(request: APIRequestContext, path: string): Promise<LoggedRequest[]> {
  const answer = await request.get('/_control/requests', { params: { path } })
  return answer.json()
}

/**
 * One state goes to both servers, so `false` brings both back. A test that needs the API alive
 * posts its own outage.
 */
const cut = (request: APIRequestContext, state: boolean | 'hang') =>
  request.post('/_control/outage', { data: { api: state, identity: state } })

test('people come back to the address they opened, in their own area', async ({ page }) => {
  await page.goto('/programs?tab=archive')
  await signInByHand(page, TRAINER)
  await page.waitForURL('/programs?tab=archive')
  await expect(heading(page, 'Программы')).toBeVisible()
  // Nothing of the sign-in may stay behind the `#` of the address.
  expect(new URL(page.url()).hash).toBe('')

  await page.goto('/c/training')
  await page.waitForURL('/')
  await expect(heading(page, /./)).toBeVisible()
})

test('a client stays out of the trainer’s area', async ({ page }) => {
  await page.goto('/clients')
  await signInByHand(page, CLIENT)
  await page.waitForURL('/c')
  await page.goto('/clients')
  await page.waitForURL('/c')
})

test('somebody new becomes a trainer with one registration', async ({ page, request }) => {
  await signIn(page, 'new@palvano.test')
  await expect(page.getByRole('dialog')).toBeVisible()
  // The reload gives the page a second occasion to register the newcomer; the log must still hold
  // a single request.
  await page.reload()
  await expect(page.getByRole('dialog')).toBeVisible()
  expect(await findRequests(request, '*/trainers/register-self')).toHaveLength(1)
})

test('two tabs share a session with short-lived tokens, and its end', async ({
  page,
  context,
  request,
}) => {
  test.slow() // waits for several token refreshes
  // Set before signing in, so that the very first token is short-lived already.
  await request.post(`/_control/accounts/${TRAINER}`, { data: { tokenSeconds: 63 } })
  await signIn(page, TRAINER)
  const other = await context.newPage()
  await other.goto('/clients')
  await expect(heading(other, 'Клиенты')).toBeVisible()

  // The same endpoint also serves sign-ins, whose bodies carry a `code` and no `refresh_token`.
  // For those `get` returns null, and `?? []` makes `flatMap` drop them.
  const findRefreshes = async (): Promise<string[]> => {
    const sent = await findRequests(request, '/_auth/token')
    const bodies = sent.map(({ body }) => new URLSearchParams(String(body)))
    return bodies.flatMap((body) => body.get('refresh_token') ?? [])
  }
  await expect
    .poll(async () => (await findRefreshes()).length, { timeout: 20_000 })
    .toBeGreaterThan(3)
  const refreshes = await findRefreshes()
  // No refresh token may be used twice, which would happen if both tabs refreshed on their own.
  // Sent tokens r1, r2, r2, r3 would give a set of 3 against a length of 4.
  expect(new Set(refreshes).size).toBe(refreshes.length)
  for (const tab of [page, other]) {
    await tab.reload()
    await expect(heading(tab, /./)).toBeVisible()
  }

  // Has to come before the sign-out: the three seconds leave time to see what both tabs show
  // meanwhile.
  await request.post('/_control/faults', { data: { path: '/realms/*', delayMs: 3000 } })
  await signOut(page)
  await expect(other.getByRole('heading', { name: 'Сессия истекла' })).toBeVisible()
  await expect(heading(other, 'Клиенты')).toHaveCount(0)
  await expect(page.getByText('Выходим')).toBeVisible() // shown at once, before the servers answer
  await page.waitForURL(/\/welcome/)
  await other.getByRole('button', { name: 'Обновить страницу' }).click()
  await other.waitForURL(/\/welcome/)
})

for (const state of [true, 'hang'] as const) {
  test(`without servers (${state}) people go on, and everything returns by itself`, async ({
    page,
    request,
  }) => {
    test.slow() // a hanging server is noticed only after the requests' timeout
    await signIn(page, TRAINER)
    await page.goto('/clients')
    await cut(request, state)
    // The reload empties the page's memory while both servers are away, so the section has to
    // start without them.
    await page.reload()
    await expect(heading(page, 'Клиенты')).toBeVisible()
    const strip = page.getByText('Сервер временно недоступен')
    await expect(strip).toBeVisible({ timeout: 15_000 })
    await cut(request, false)
    await expect(strip).toBeHidden({ timeout: 60_000 })
    await expect(heading(page, 'Клиенты')).toBeVisible()
  })
}

test('a sign-in whose answer was lost begins anew by itself, once', async ({ page, request }) => {
  // With `drop: 'after'` the server handles the request and its answer is lost, so the code is
  // spent although the browser got no token.
  const lose = (times: number) =>
    request.post('/_control/faults', {
      data: { method: 'POST', path: '/_auth/token', drop: 'after', times },
    })
  await lose(1)
  await page.goto('/welcome?redirect=/clients')
  await signInByHand(page, TRAINER)
  await expect(heading(page, 'Клиенты')).toBeVisible()
  const sent = await findRequests(request, '/_auth/token')
  const codes = sent.map(({ body }) => new URLSearchParams(String(body)).get('code'))
  // The repeated attempt must fetch a new code; sending the spent one again would give a set of 1.
  expect(new Set(codes).size).toBe(2)

  await signOut(page)
  // Two losses use up the first attempt and its one repetition, so the page must stop and say so.
  // The fault is then exhausted, and the next sign-in by hand succeeds.
  await lose(2)
  await signInByHand(page, TRAINER)
  await page.waitForURL(({ pathname }) => pathname === '/welcome')
  await expect(page.getByText('Сервис входа не ответил')).toBeVisible()
  await signInByHand(page, TRAINER)
  await expect(heading(page, /^Добр/)).toBeVisible()
})

test('signing out while the identity server is away asks for the password again', async ({
  page,
  request,
}) => {
  await signIn(page, TRAINER)
  await request.post('/_control/outage', { data: { identity: true } })
  await signOut(page)
  await page.waitForURL('/welcome')
  await request.post('/_control/outage', { data: { identity: false } })
  await page.reload()
  await page.getByRole('button', { name: 'Войти' }).click()
  await expect(page.getByLabel('Пароль')).toBeVisible()
})

test('a client who moves to another trainer keeps nothing of the former one on screen', async ({
  page,
  request,
}) => {
  await signIn(page, CLIENT)
  await page.clock.install()
  await page.goto('/c/profile')
  await expect(page.getByText('Марина Соболева')).toBeVisible()
  await request.post(`/_control/accounts/${CLIENT}`, { data: { trainer: 'trainer2@palvano.test' } })
  await page.clock.fastForward('01:00') // until the stored answers are stale
  // Links keep the running application and its stored answers; `page.goto` would start it anew and
  // prove less.
  await page.getByRole('link', { name: 'Главная' }).first().click()
  await page.getByRole('link', { name: 'Профиль' }).first().click()
  await expect(page.getByText('Тимур Алиев')).toBeVisible()
  await expect(page.getByText('Марина Соболева')).toBeHidden()
})

test('a page that failed to load offline comes by itself', async ({ page, context }) => {
  await signIn(page, TRAINER)
  await expect(heading(page, /./)).toBeVisible()
  await context.route('**/assets/**', (route) => route.abort())
  await context.setOffline(true)
  // `page.goto` would need the network for the document itself. `pushState` fires no event, so
  // `popstate` is dispatched by hand to tell the router.
  await page.evaluate(() => {
    history.pushState(history.state, '', '/support')
    dispatchEvent(new PopStateEvent('popstate', { state: history.state }))
  })
  await expect(heading(page, 'Раздел недоступен оффлайн')).toBeVisible()
  // Lifted before the connection returns, or a new try made at that moment would be aborted too.
  await context.unroute('**/assets/**')
  await context.setOffline(false)
  await expect(heading(page, 'Поддержка')).toBeVisible()
})

test('a section whose file is missing leaves all others within reach, and comes when it is back', async ({
  page,
  context,
}) => {
  await signIn(page, TRAINER)
  // The section's script is recognised by a title inside it, so the test doesn't depend on file
  // names. Other scripts pass on unchanged.
  await context.route('**/assets/*.js', async (route) => {
    const response = await route.fetch()
    const isLost = (await response.text()).includes('Питание в Palvano · Palvano')
    await (isLost ? route.fulfill({ status: 404 }) : route.fulfill({ response }))
  })
  for (const open of [() => page.goto('/nutrition-guide'), () => page.reload()]) {
    await open()
    await expect(heading(page, 'Раздел не загрузился')).toBeVisible()
  }
  await page.getByRole('link', { name: 'Клиенты' }).first().click()
  await expect(heading(page, 'Клиенты')).toBeVisible()
  // Waits for handlers that are still running, so that none fails after its route is gone.
  await context.unrouteAll({ behavior: 'wait' })
  await page.goBack()
  await expect(heading(page, 'Питание в Palvano')).toBeVisible()
})

test('an invitation code leaves the address bar at once', async ({ page }) => {
  await page.goto('/invite/Tz7wRb2dLx9H')
  await page.waitForURL('/invite')
  // Had the address been pushed and not replaced, going back would bring the code up again.
  await page.goBack()
  expect(page.url()).not.toContain('Tz7wRb2dLx9H')
})
