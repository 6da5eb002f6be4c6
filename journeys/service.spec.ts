/*
 * Checks the behaviour of the service that the browser journeys run against: sign-in and
 * registration, tokens and scopes, injected faults and outages, file storage, validation and
 * compression. Most tests use `Session` or plain requests; a page is opened where a real browser
 * matters, as for the sign-in adapter, a dropped `fetch` or the decoding of an image. Posts to
 * `/_control/` change how the server answers, and its request log shows what arrived. Within a
 * test the order counts, since later statuses depend on earlier calls.
 */
import type { APIResponse } from '@playwright/test'

import { expect, test } from './support/journey'
import { PASSWORD, Session } from './support/session'

test('the sign-in adapter signs in, refreshes and signs out', async ({ page, request }) => {
  // The adapter is served from the installed package: the last part of the address becomes the
  // file name, so '/adapter/keycloak.js' gives 'keycloak-js/lib/keycloak.js'.
  await page.route('**/adapter/*', (route) =>
    route.fulfill({
      path: `node_modules/keycloak-js/lib/${route.request().url().split('/').at(-1)}`,
    }),
  )
  // An init script runs in each new document before its content exists. Hence the path test, which
  // leaves the sign-in pages alone, and the wait for `DOMContentLoaded`, without which the
  // configuration in the body could not be read. The title carries the outcome, so the test can
  // wait for it after each redirect.
  await page.addInitScript(`
    if (location.pathname === '/config.json') addEventListener('DOMContentLoaded', async () => {
      const { keycloakUrl, keycloakRealm, keycloakClientId } = JSON.parse(document.body.innerText)
      const { default: Keycloak } = await import('/adapter/keycloak.js')
      window.adapter = new Keycloak({
        url: keycloakUrl, realm: keycloakRealm, clientId: keycloakClientId,
      })
      const isSignedIn = await adapter.init({ onLoad: 'check-sso' })
      document.title = isSignedIn ? adapter.tokenParsed.email : 'nobody'
    })
  `)

  // The query is there to show that signing in returns to the exact address it started from.
  await page.goto('/config.json?from=here')
  await expect(page).toHaveTitle('nobody')
  // `void` discards the promise. Otherwise `evaluate` would wait for a result from a page that is
  // being navigated away.
  await page.evaluate('void adapter.login()')
  await page.getByLabel('Email').fill('trainer@palvano.test')
  await page.getByLabel('Пароль').fill('wrong')
  await page.getByRole('button', { name: 'Войти' }).click()
  await expect(page.getByRole('alert')).toHaveText('Неверный email или пароль')
  // The email is not typed again, so the form has to keep it after the failed attempt.
  await page.getByLabel('Пароль').fill(PASSWORD)
  await page.getByRole('button', { name: 'Войти' }).click()
  await expect(page).toHaveTitle('trainer@palvano.test')
  expect(page.url()).toContain('/config.json?from=here')

  // A minimum validity of -1 makes the adapter refresh at once, however fresh the token is. The
  // refresh token must be replaced along the way.
  const [before, after] = await page.evaluate<string[]>(
    `(async () => {
      const before = adapter.refreshToken
      await adapter.updateToken(-1)
      return [before, adapter.refreshToken]
    })()`,
  )
  expect(after).not.toBe(before)

  // The token is taken out before the sign-out. The same token then goes from 200 to 401, so the
  // API refuses it as soon as the session ends, not merely when it expires.
  const accessToken = await page.evaluate<string>('adapter.token')
  const asTrainer = { headers: { Authorization: `Bearer ${accessToken}` } }
  expect((await request.get('/api/v1.0/auth/me', asTrainer)).status()).toBe(200)
  await page.evaluate('void adapter.logout()')
  await expect(page).toHaveTitle('nobody')
  expect((await request.get('/api/v1.0/auth/me', asTrainer)).status()).toBe(401)
})

test('somebody new registers and becomes a trainer', async ({ page, request }) => {
  const configuration = await request.get('/config.json')
  const { keycloakUrl } = await configuration.json()
  // The registration page is opened by a hand-built address with the parameters of an
  // authorization request. The fragment response mode puts the code after '#', where the final URL
  // check looks for it. The code is not exchanged here; the new account signs in through `Session`
  // instead.
  const address = new URL(`${keycloakUrl}/realms/palvano/protocol/openid-connect/registrations`)
  address.search = new URLSearchParams({
    client_id: 'palvano-auth-client',
    redirect_uri: configuration.url(),
    response_type: 'code',
    response_mode: 'fragment',
    scope: 'openid profile email',
    code_challenge: 'E9Melhoa2OwvFrEMTJguCHaoeK1t8URWbuGJSstw-cM',
    code_challenge_method: 'S256',
  }).toString()
  await page.goto(address.href)
  await page.getByLabel('Имя').fill('Ольга')
  await page.getByLabel('Фамилия').fill('Белова')
  // This address already has an account, so the first attempt must be refused.
  await page.getByLabel('Email').fill('client@palvano.test')
  await page.getByLabel('Пароль').fill(PASSWORD)
  await page.getByRole('button', { name: 'Зарегистрироваться' }).click()
  await expect(page.getByRole('alert')).toHaveText('Аккаунт с таким email уже есть')
  await page.getByLabel('Email').fill('belova@palvano.test')
  // The password has to be entered again after the refusal, while the first and last name are kept
  // by the form.
  await page.getByLabel('Пароль').fill(PASSWORD)
  await page.getByRole('button', { name: 'Зарегистрироваться' }).click()
  await expect(page).toHaveURL(/config\.json#.*code=/)

  // An account alone grants nothing: permissions are empty and there is no context until it
  // registers as a trainer. The id returned by that call must then be the `userId` of the account.
  const olga = await Session.start(request, 'belova@palvano.test')
  expect(await (await olga.get('auth/permissions')).json()).toEqual({
    permissions: [],
    authorizationContext: null,
  })
  const trainerId = await (await olga.post('trainers/register-self')).json()
  expect(await (await olga.get('auth/me')).json()).toMatchObject({
    userType: 'Trainer',
    userId: trainerId,
  })
})

test('a code goes only to the application', async ({ request, baseURL }) => {
  const { keycloakUrl } = await (await request.get('/config.json')).json()
  // Redirects are not followed, so the status is that of the authorization endpoint itself: 303
  // when it accepts `redirect_uri`, 400 when it does not.
  const answerTo = async (redirect_uri: string) => {
    const answer = await request.get(`${keycloakUrl}/realms/palvano/protocol/openid-connect/auth`, {
      params: {
        client_id: 'palvano-auth-client',
        redirect_uri,
        response_type: 'code',
        scope: 'openid',
        code_challenge: 'E9Melhoa2OwvFrEMTJguCHaoeK1t8URWbuGJSstw-cM',
        code_challenge_method: 'S256',
      },
      maxRedirects: 0,
    })
    return answer.status()
  }
  expect(await answerTo(`${baseURL}/clients`)).toBe(303)
  expect(await answerTo('palvano://callback')).toBe(303)
  // Each of these shares the word 'callback' with the accepted address but has another scheme, so
  // the comparison must include the scheme.
  for (const other of [
    'javascript://callback/%0Aalert(1)',
    'https://callback',
    'http://callback',
  ]) {
    // The second argument names the address in the failure message, since the loop uses one line
    // for all three.
    expect(await answerTo(other), other).toBe(400)
  }
})

test('a refresh token works once, and its reuse ends the session', async ({ request }) => {
  const session = await Session.start(request, 'client@palvano.test')
  // `session` goes on using its first tokens; the renewed ones are kept in `renewed` alone. The
  // old access token still works after the renewal.
  const renewed = await (await session.refresh()).json()
  expect((await session.get('auth/me')).status()).toBe(200)

  // This sends the first refresh token a second time.
  const reuse = await session.refresh()
  expect(reuse.status()).toBe(400)
  expect(await reuse.json()).toMatchObject({ error: 'invalid_grant' })
  // The reuse also ends what was issued properly: the renewed refresh token is refused, and the
  // access token that worked a moment ago gives 401.
  expect((await session.refresh(renewed.refresh_token)).status()).toBe(400)
  expect((await session.get('auth/me')).status()).toBe(401)
})

test('a client who moves to another trainer has another scope', async ({ request }) => {
  const session = await Session.start(request, 'client@palvano.test')
  // Sends the token without the scope that `Session` adds to its own calls. The profile needs a
  // scope and answers 428 without one.
  const askWithoutScope = (path: string) =>
    request.get(`/api/v1.0/${path}`, { headers: session.authorization })
  expect((await session.get('my/profile')).status()).toBe(200)
  expect((await askWithoutScope('my/profile')).status()).toBe(428)

  await request.post('/_control/accounts/client@palvano.test', {
    data: { trainer: 'trainer2@palvano.test', tokenSeconds: 90 },
  })
  // The session still sends the scope of the former trainer, which is now refused with 428.
  // Without a scope `auth/me` answers, so a client can find out where it belongs now.
  expect((await session.get('auth/me')).status()).toBe(428)
  expect((await askWithoutScope('auth/me')).status()).toBe(200)
  // The lifetime set for the account shows in the next token issued: 90 seconds.
  expect(await (await session.refresh()).json()).toMatchObject({ expires_in: 90 })
})

test('faults answer in place of the service, in their order', async ({ request }) => {
  const session = await Session.start(request, 'client@palvano.test')
  const fault = (data: object) => request.post('/_control/faults', { data })
  // Both faults match 'auth/me', and `*` also spans slashes. The first is used up by one request,
  // then the second answers until the faults are deleted.
  await fault({ path: '/api/*/auth/me', status: 503, headers: { 'Retry-After': '7' }, times: 1 })
  await fault({ path: '*/me', status: 409, body: { error_code: 'Some.Code' } })

  const first = await session.get('auth/me')
  expect([first.status(), first.headers()['retry-after']]).toEqual([503, '7'])
  const second = await session.get('auth/me')
  expect([second.status(), await second.json()]).toEqual([409, { error_code: 'Some.Code' }])
  await request.delete('/_control/faults')
  expect((await session.get('auth/me')).status()).toBe(200)

  // Answers made by faults are logged like real ones, in order of arrival: 503, 409, 200. The
  // array match also fixes their number at three.
  const log = await (await request.get('/_control/requests?path=/api/*/auth/me')).json()
  expect(log).toMatchObject([{ status: 503 }, { status: 409 }, { status: 200, method: 'GET' }])
})

test('a dropped request is undone or done, and a repeated key does nothing twice', async ({
  page,
  request,
}) => {
  // The page is opened for its origin, so that the relative address in `fetch` reaches the API.
  await page.goto('/config.json')
  const session = await Session.start(request, 'new@palvano.test')
  // The same key goes with each attempt, which makes them repeats of one request to the server.
  const call = {
    method: 'POST',
    headers: { ...session.authorization, 'Idempotency-Key': 'once' },
  }
  // Sent from a page, since browsers repeat some requests by themselves.
  const register = () =>
    page.evaluate<string, typeof call>(
      async (call) => (await fetch('/api/v1.0/trainers/register-self', call)).json(),
      call,
    )
  // Until the account is registered `auth/me` fails, so its success tells whether the registration
  // took place.
  const isTrainer = async () => (await session.get('auth/me')).ok()

  // 'before' drops the request with nothing done; 'after' carries it out and loses the answer. The
  // caller sees the same network error in both cases.
  for (const [drop, isDone] of [
    ['before', false],
    ['after', true],
  ] as const) {
    await request.post('/_control/faults', {
      data: { method: 'POST', path: '*/register-self', drop, times: 1 },
    })
    await expect(register()).rejects.toThrow()
    expect(await isTrainer()).toBe(isDone)
  }
  const { userId } = await (await session.get('auth/me')).json()
  // The third call repeats a registration that was already carried out, and it returns the id of
  // the existing trainer.
  expect(await register()).toBe(userId)
  // A dropped request is logged with the status null. Three entries for three calls show that the
  // browser repeated none of them on its own.
  expect(await (await request.get('/_control/requests?path=*/register-self')).json()).toMatchObject(
    [{ status: null }, { status: null }, { status: 200 }],
  )
})

test('an outage cuts or hangs the API while the static files stay up', async ({ request }) => {
  const outage = (api: boolean | string) => request.post('/_control/outage', { data: { api } })
  // `true` cuts connections at once, while 'hang' leaves a request waiting without an answer.
  await outage(true)
  await expect(request.get('/api/v1.0/auth/permissions')).rejects.toThrow()
  expect((await request.get('/config.json')).status()).toBe(200)
  await outage('hang')
  // Not awaited yet, since the request cannot end while the API hangs. Attaching the expectation
  // now also keeps the later rejection from going unhandled.
  const hanging = expect(request.get('/api/v1.0/auth/permissions')).rejects.toThrow()
  const log = () => request.get('/_control/requests?path=/api/*')
  // The log counts the request that was cut and the one that hangs. Waiting for 2 makes sure the
  // second has arrived before the mode changes.
  await expect.poll(async () => (await (await log()).json()).length).toBe(2)
  // Going back to `true` also cuts the request that is already hanging, which lets `hanging`
  // settle.
  await outage(true)
  await hanging
  await outage(false)
  // 401 is the healthy answer here: the API responds again, and the request carries no token.
  expect((await request.get('/api/v1.0/auth/permissions')).status()).toBe(401)
})

test('storage takes what was granted and gives it back in parts', async ({ request }) => {
  const session = await Session.start(request, 'client@palvano.test')
  const upload = { fileName: 'a.png', contentType: 'image/png', sizeBytes: 10 }
  const { uploadUrl, fields, key } = await (await session.post('my/upload-grant', upload)).json()
  // `changes` overrides the granted fields. The file comes last, as form uploads to S3 ignore
  // fields after it. The default content is 10 bytes long, exactly the granted `sizeBytes`.
  const send = (changes: Record<string, string>, content = '0123456789') =>
    request.post(uploadUrl, {
      multipart: {
        ...fields,
        ...changes,
        file: { name: 'a.png', mimeType: 'image/png', buffer: Buffer.from(content) },
      },
    })

  // A changed key or signature gives 403, because the grant no longer fits. A wrong type or size
  // under a valid grant gives 400: the longer text has 21 bytes instead of 10.
  expect((await send({ key: 'image/other.png' })).status()).toBe(403)
  expect((await send({ 'x-amz-signature': 'forged' })).status()).toBe(403)
  expect((await send({ 'content-type': 'text/html' })).status()).toBe(400)
  expect((await send({}, 'more than was granted')).status()).toBe(400)
  // The unchanged form still works after four refusals, so a refused upload does not use up the
  // grant.
  expect((await send({})).status()).toBe(204)

  // Both ends of a range are inclusive: bytes 2 to 4 of '0123456789' are '234', and the 10 in
  // `content-range` is the full size.
  const part = await request.get(`/_storage/${key}`, { headers: { Range: 'bytes=2-4' } })
  expect([part.status(), await part.text()]).toEqual([206, '234'])
  expect(part.headers()).toMatchObject({
    'content-type': 'image/png',
    'content-range': 'bytes 2-4/10',
  })

  // One byte more than 5 MiB is refused when the grant is requested, before a file is sent.
  const tooLarge = { ...upload, sizeBytes: 5 * 1024 * 1024 + 1 }
  expect((await session.post('my/upload-grant', tooLarge)).status()).toBe(413)
})

test('what an address does not take is refused by name, and changes nothing', async ({
  request,
}) => {
  const trainer = await Session.start(request, 'trainer@palvano.test')
  const names = { firstName: 'Инга', lastName: '' }
  // Destructuring splits one valid pose, so that it can be sent first without `displayOrder` and
  // later complete.
  const { displayOrder, ...pose } = { name: 'Мостик', displayOrder: 9 }
  // The keys are the names expected in the error codes. The first three are names the address does
  // not take, the last one a field it misses. The calls start while this object is built; the loop
  // just collects their answers.
  const refusals = {
    pagesize: trainer.get('clients?pagesize=5'),
    done: trainer.post('trainers/me/onboarding-tour/complete', { done: true }),
    middleName: trainer.put('trainers/me/profile', { ...names, middleName: 'Юрьевна' }),
    displayOrder: trainer.post('pose-templates', pose),
  }
  for (const [name, refusal] of Object.entries(refusals)) {
    const answer = await refusal
    expect(answer.status(), name).toBe(400)
    expect((await answer.json()).errors).toMatchObject([{ code: `Validation.${name}` }])
  }
  // The refused profile change also held a valid first name. Finding the old one shows that
  // nothing of the request was applied.
  expect(await (await trainer.get('trainers/me')).json()).toMatchObject({ firstName: 'Марина' })
  // The same pose passes once `displayOrder` is back, so the missing field was the sole reason for
  // the refusal.
  expect((await trainer.post('pose-templates', { ...pose, displayOrder })).status()).toBe(201)
})

test('an address to come is no missing record', async ({ request }) => {
  const session = await Session.start(request, 'trainer@palvano.test')
  // 501 marks addresses that the service does not know. 'programs/0a1b' is read as the id of a
  // program, and since there is none, it gives 404.
  const addresses = { 'questions/of/tomorrow': 501, 'programs/tomorrow': 501, 'programs/0a1b': 404 }
  for (const [path, status] of Object.entries(addresses)) {
    expect((await session.get(path)).status(), path).toBe(status)
  }
})

test('a removed client never becomes a trainer', async ({ request, playwright, baseURL }) => {
  const trainer = await Session.start(request, 'trainer@palvano.test')
  const { items } = await (await trainer.get('clients?searchTerm=Тихонов')).json()
  expect((await trainer.delete(`clients/${items[0].id}`)).status()).toBe(204)
  // A request context of its own keeps the cookies of this sign-in apart from the trainer's. The
  // test created it, so the test also disposes of it.
  const context = await playwright.request.newContext({ baseURL })
  const roman = await Session.start(context, 'roman@palvano.test')
  // Removing the client does not free the account: it still counts as a client's and gets 409.
  const refusal = await roman.post('trainers/register-self')
  expect([refusal.status(), (await refusal.json()).error_code]).toEqual([
    409,
    'Trainers.IdentityIsClient',
  ])
  await context.dispose()
})

test('large answers travel compressed, small ones and parts of files as they are', async ({
  request,
}) => {
  const session = await Session.start(request, 'trainer@palvano.test')
  const gzip = { 'Accept-Encoding': 'gzip' }
  // A missing header comes out as `undefined`, which is how an uncompressed answer appears below.
  const encodingOf = async (answer: Promise<APIResponse>) => {
    const { vary, 'content-encoding': encoding } = (await answer).headers()
    return [encoding, vary]
  }
  const both = 'Origin, Accept-Encoding'
  // An answer large enough to be compressed names Accept-Encoding in `Vary` even when it is sent
  // plain, since a cache must keep the two forms apart. The small count does not vary by encoding
  // and names just Origin.
  expect(await encodingOf(session.get('clients', gzip))).toEqual(['gzip', both])
  expect(await encodingOf(session.get('clients', { 'Accept-Encoding': 'identity' }))).toEqual([
    undefined,
    both,
  ])
  expect(await encodingOf(session.get('notifications/unread/count', gzip))).toEqual([
    undefined,
    'Origin',
  ])
  // Range 0-99 is 100 bytes. The length must hold although gzip is accepted, because offsets refer
  // to the file as stored.
  const part = { headers: { ...gzip, Range: 'bytes=0-99' } }
  const picture = await request.get('/_storage/announcements/week.svg', part)
  expect([picture.status(), (await picture.body()).length]).toEqual([206, 100])
})

test('a progress photo is as large as a phone takes it', async ({ page, request }) => {
  const session = await Session.start(request, 'trainer@palvano.test')
  const { items } = await (await session.get('clients?searchTerm=Ковалёва')).json()
  const [photo] = await (await session.get(`photos?clientId=${items[0].id}`)).json()
  expect((await (await request.get(photo.url)).body()).length).toBeGreaterThan(1_000_000)
  await page.goto('/config.json')
  // `decode` waits until the picture is ready; before that its natural size is 0. Pixels are
  // counted, so 4000 × 3000, or 12 million, would pass, and 1920 × 1080, about 2 million, would
  // not.
  const size = await page.evaluate(async (url) => {
    const image = Object.assign(new Image(), { src: url })
    await image.decode()
    return image.naturalWidth * image.naturalHeight
  }, photo.url)
  expect(size).toBeGreaterThan(8_000_000)
})

test('sparse answers keep to the contract, and every file has a new address', async ({
  request,
}) => {
  // In this mode a successful post has an empty body and no `content-length`, so callers cannot
  // rely on either.
  await request.post('/_control/answers', { data: { sparse: true } })
  const client = await Session.start(request, 'client@palvano.test')
  const entries = [{ measurementPointId: 2, value: 81 }]
  const recorded = await client.post('my/measurements', { recordedDate: '2021-03-01', entries })
  expect([recorded.status(), await recorded.text()]).toEqual([200, ''])
  expect(recorded.headers()).not.toHaveProperty('content-length')
  // The same date and entries again make a second set; the server does not merge them by day.
  await client.post('my/measurements', { recordedDate: '2021-03-01', entries })
  const sets: { recordedDate: string }[] = await (await client.get('my/measurements')).json()
  expect(sets.filter(({ recordedDate }) => recordedDate === '2021-03-01')).toHaveLength(2)

  const readTrainer = async () => (await client.get('my/trainer')).json()
  // The two reads run one after the other and must give different addresses for the same picture,
  // so an address cannot serve as its identity.
  const [one, other] = [await readTrainer(), await readTrainer()]
  expect(one.avatarUrl).not.toBe(other.avatarUrl)
  expect((await request.get(other.avatarUrl)).status()).toBe(200)

  // The reset ends the sparse mode, and two reads agree again, avatar address included.
  await request.post('/_control/reset')
  expect(await readTrainer()).toEqual(await readTrainer())
})
