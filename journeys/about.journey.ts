/*
 * Drives the public about page in a browser: a visit that ends in registration, other spellings of
 * the address, a link from inside the application, refused storage, missing scripts or files, and
 * an editor that frames the page. To check what the page sends, tests act first and then read the
 * recorded request bodies back through `findBodies`. Sending runs apart from the clicks, so they
 * poll until an awaited event or number is there. The editor test instead exchanges messages with
 * the page across the frame.
 */
import type { APIRequestContext, Page } from '@playwright/test'

import { expect, test } from './support/journey'
import { openOtherSite } from './support/otherSite'
import { PASSWORD } from './support/session'
import { signIn } from './support/signIn'

/**
 * A pattern rather than an address. The control endpoints take it as `path`, both to list requests
 * and to make them fail.
 */
const EVENTS = '*/marketing/events'

/**
 * Names the fields that the tests read. The index signature admits the others, which are then
 * `unknown`.
 */
interface Told {
  eventName: string
  anonymousId: string
  sessionId: string
  sectionId?: string | null
  scrollDepth?: number
  [field: string]: unknown
}

/**
 * Returns what has arrived so far. Later requests appear only in a new call, so poll when an event
 * may still be on its way.
 */
async function findBodies(request: APIRequestContext, path: string): Promise<Told[]> {
  const answer = await request.get('/_control/requests', { params: { path } })
  const sent: { body: Told }[] = await answer.json()
  return sent.map(({ body }) => body)
}

/** Scrolls in several strokes, as people do on phones. */
async function scrollToEnd(page: Page): Promise<void> {
  await page.evaluate(async () => {
    // With smooth scrolling each stroke would be animated, and the loop would measure positions
    // that are not final.
    document.documentElement.style.scrollBehavior = 'auto'
    // The spare pixel ends the loop when positions are fractional: with a height of 3000 and a
    // window of 800, scrolling may stop at 2199.6, and 2999.6 is no longer below 2999.
    while (scrollY + innerHeight < document.documentElement.scrollHeight - 1) {
      scrollBy(0, innerHeight / 2)
      // Lets the page render and run its observers between strokes. One jump to the end would pass
      // over the sections in the middle.
      await new Promise((resolve) => setTimeout(resolve, 50))
    }
  })
}

test('an advertisement leads to a trainer who is known by it', async ({
  page,
  request,
  isMobile,
}) => {
  test.skip(!isMobile, 'the same on all sizes')
  await page.goto('/about?utm_source=vk&utm_campaign=spring')
  expect(new URL(page.url()).pathname).toBe('/about/')
  await scrollToEnd(page)
  await page.getByRole('link', { name: 'Создать кабинет →' }).click()
  await page.getByRole('button', { name: 'Зарегистрироваться' }).click()
  await page.getByLabel('Имя').fill('Ольга')
  await page.getByLabel('Фамилия').fill('Белова')
  await page.getByLabel('Email').fill('belova@palvano.test')
  await page.getByLabel('Пароль').fill(PASSWORD)
  await page.getByRole('button', { name: 'Зарегистрироваться' }).click()
  await page.waitForURL('/')
  await expect(page.getByRole('dialog')).toBeVisible()

  // `trainer_registered` comes from the end of the journey, so the snapshot below is taken only
  // after it has arrived.
  await expect
    .poll(async () => (await findBodies(request, EVENTS)).map(({ eventName }) => eventName))
    .toContain('trainer_registered')
  const told = await findBodies(request, EVENTS)
  const find = (name: string) => told.filter(({ eventName }) => eventName === name)
  expect(find('landing_page_view')).toHaveLength(1)
  // `toEqual` also compares order and length, so a mark that is sent twice or skipped fails. The
  // same holds for the sections below.
  expect(find('landing_scroll_depth').map(({ scrollDepth }) => scrollDepth)).toEqual([
    25, 50, 75, 90, 100,
  ])
  expect(find('landing_section_view').map(({ sectionId }) => sectionId)).toEqual([
    'hero',
    'problem',
    'workflow',
    'fit',
    'faq',
    'cta',
  ])
  // For arrays `toMatchObject` demands the same length: one click and no more, though the event
  // may have further fields.
  expect(find('landing_cta_click')).toMatchObject([
    {
      ctaId: 'final_create_account',
      sectionId: 'cta',
      properties: { href: '/welcome', text: 'Создать кабинет →' },
    },
  ])
  expect(find('landing_engagement').length).toBeGreaterThan(0)
  // The default keeps the destructuring from throwing when no event was told.
  const [{ anonymousId, sessionId } = { anonymousId: '', sessionId: '' }] = told
  expect(anonymousId).toMatch(/^anon_[\da-f]{32}$/)
  for (const event of told) {
    expect(event).toMatchObject({ anonymousId, sessionId, utmCampaign: 'spring' })
  }
  // The registration must carry the `anonymousId` of the events and the `ctaId` of the click,
  // which ties the new account to the visit.
  expect(await findBodies(request, '*/trainers/register-self')).toMatchObject([
    {
      acquisition: {
        anonymousId,
        landingPath: '/about/',
        utmSource: 'vk',
        utmCampaign: 'spring',
        ctaId: 'final_create_account',
      },
    },
  ])
})

test('its address is found in any letters', async ({ page }) => {
  for (const address of ['/About', '/ABOUT/?utm_source=vk']) {
    await page.goto(address)
    // Letter case and the final slash change, but the query must survive: `/ABOUT/?utm_source=vk`
    // becomes `/about/?utm_source=vk`.
    await page.waitForURL(address.replace(/about\/?/i, 'about/'))
    await expect(page.getByRole('heading', { level: 1 })).toBeVisible()
  }
})

test('a link inside the application leads there, and the back button back', async ({ page }) => {
  const action = { label: 'О Palvano', url: '/about/', isExternal: false }
  const news = {
    id: 'news',
    attemptId: crypto.randomUUID(),
    title: 'Новое',
    body: 'Коротко',
    images: [],
    action,
  }
  const claim = '**/in-app-announcements/claim?*'
  // Must be in place before signing in. With `times: 1` a second claim no longer gets this
  // announcement.
  await page.route(claim, (route) => route.fulfill({ json: news }), { times: 1 })
  await signIn(page, 'client@palvano.test')
  await page.getByRole('button', { name: 'О Palvano' }).click()
  await page.waitForURL('/about/')
  await expect(page.getByRole('link', { name: 'Создать кабинет →' })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('heading', { level: 1, name: /^Добр/ })).toBeVisible()
})

test('whoever refuses to be watched notices nothing', async ({ page, request, isMobile }) => {
  test.skip(!isMobile, 'the same on all sizes')
  // Failed requests are still listed, which the count at the end of the test relies on.
  await request.post('/_control/faults', { data: { path: EVENTS, status: 500 } })
  await page.addInitScript(() => {
    const refuse = {
      // The getter itself throws, so merely reading `window.localStorage` fails, before any call
      // of `getItem`.
      get: () => {
        throw new DOMException('Closed', 'SecurityError')
      },
    }
    Object.defineProperties(window, { localStorage: refuse, sessionStorage: refuse })
    Object.defineProperty(Navigator.prototype, 'sendBeacon', { value: undefined })
  })
  await page.goto('/about/')
  await page.getByRole('button', { name: 'Есть ли iOS-приложение?' }).click()
  await expect(page.getByText('Palvano есть в App Store')).toBeVisible()
  await expect(page.getByText('Telegram остаётся для уведомлений')).toBeHidden()
  await expect.poll(async () => (await findBodies(request, EVENTS)).length).toBeGreaterThan(1)
})

async function expectReadable(page: Page): Promise<void> {
  for (const words of ['У тренера должна быть', 'App Store', 'черновик', 'Твой случай']) {
    await expect(page.getByText(words).first()).toBeVisible()
  }
  // `toBeVisible` ignores opacity, so text left at 0 would pass above. The set is equal only if
  // there are such elements and all have an opacity of 1.
  const opacities = await page
    .locator('.reveal')
    .evaluateAll((elements) => elements.map((element) => getComputedStyle(element).opacity))
  expect(new Set(opacities)).toEqual(new Set(['1']))
  await expect(page.getByRole('link', { name: 'Создать кабинет →' })).toHaveAttribute(
    'href',
    '/welcome',
  )
}

test('all can be read without scripts, and with any file missing', async ({
  browser,
  baseURL,
  isMobile,
}) => {
  test.skip(!isMobile, 'the same on all sizes')
  // Each case gets its own context, because scripts can be switched off only when one is created
  // and because files cached by another case could hide the missing one.
  const openWithout = async (file: string, javaScriptEnabled = true) => {
    const context = await browser.newContext({ baseURL, javaScriptEnabled })
    const page = await context.newPage()
    await page.route(file, (route) => route.abort())
    await page.goto('/about/')
    return page
  }
  await expectReadable(await openWithout('nothing', false))
  await expectReadable(await openWithout('**/about/generated/*.js'))
  for (const file of ['**/*.css', '**/theme.js', '**/beacon.js', '**/*.woff2', '**/*.{png,jpg}']) {
    const page = await openWithout(file)
    await page.getByRole('button', { name: 'Есть ли iOS-приложение?' }).click()
    await expect(page.getByText('Palvano есть в App Store')).toBeVisible()
    await page.getByRole('link', { name: 'Создать кабинет →' }).click()
    await page.waitForURL(/welcome/)
    await page.context().close()
  }
})

/**
 * The page around the frame. `told` keeps messages in order of arrival. Without margin and border,
 * coordinates in the frame equal those of the page.
 */
const EDITOR = `<!doctype html><title>Editor</title>
  <style>body { margin: 0 } iframe { border: 0; width: 100%; height: 600px }</style>
  <script>
    const told = []
    addEventListener('message', ({ data }) => told.push(data))
    const tell = (type) => document.querySelector('iframe').contentWindow.postMessage({ type }, '*')
  </script>`

test('an editor on another site tries headlines and speed', async ({ page, baseURL, isMobile }) => {
  test.skip(isMobile, 'editors are used at a desk')
  await openOtherSite(page, `${EDITOR}<iframe src="${baseURL}/about/"></iframe>`)
  const site = page.frameLocator('iframe')
  const panel = site.getByRole('complementary', { name: 'Tweaks' })
  const listTold = () => page.evaluate<unknown[]>('told')
  const tell = (type: string) => page.evaluate(`tell('${type}')`)
  await expect.poll(listTold).toEqual([{ type: '__edit_mode_available' }])

  const frame = page.frames()[1]
  // The page posts this to itself, so the panel must stay hidden: the message counts only when it
  // comes from the parent.
  await frame?.evaluate(() => window.postMessage({ type: '__activate_edit_mode' }, '*'))
  await expect(panel).toBeHidden()
  await tell('__activate_edit_mode')
  await expect(panel).toBeVisible()

  await panel.getByRole('radio', { name: 'Контекст' }).click()
  await expect(site.getByRole('heading', { level: 1 })).toContainText('Одно рабочее место')
  await panel.getByRole('slider').press('ArrowRight')
  await expect(panel.getByText('×1.1')).toBeVisible()
  // The first message was the greeting. Each change then sends just the edited key, as `setTweak`
  // posts `edits` and not the merged settings.
  expect((await listTold()).slice(1)).toEqual([
    { type: '__edit_mode_set_keys', edits: { heroVariant: 1 } },
    { type: '__edit_mode_set_keys', edits: { speed: 1.1 } },
  ])

  const dragTo = async (x: number, y: number) => {
    await panel.getByText('Tweaks').hover()
    await page.mouse.down()
    await page.mouse.move(x, y, { steps: 4 })
    await page.mouse.up()
  }
  const findCorner = async () => {
    // A panel without a box gives zeros, which match no corner below, so polling goes on.
    const { x = 0, y = 0, width = 0, height = 0 } = (await panel.boundingBox()) ?? {}
    return { left: x, top: y, right: x + width, bottom: y + height }
  }
  const roomRight = await site.locator('html').evaluate((root) => root.clientWidth - 16)
  // The panel must stop 16 pixels from the edges: the frame is 600 high, so its bottom is at 600 -
  // 16 = 584. The right edge is measured, because a scrollbar takes some of the width.
  for (const [x, y, corner] of [
    [0, 0, { left: 16, top: 16 }],
    [1270, 0, { right: roomRight, top: 16 }],
    [0, 790, { left: 16, bottom: 584 }],
    [1270, 790, { right: roomRight, bottom: 584 }],
  ] as const) {
    await dragTo(x, y)
    await expect.poll(findCorner).toMatchObject(corner)
  }

  // Leaves the corners, so that reopening has a place to restore that differs from all of them.
  await dragTo(300, 200)
  await expect.poll(async () => (await findCorner()).left).toBeLessThan(300)
  const place = await findCorner()
  await panel.getByRole('button', { name: 'Close tweaks' }).click()
  await expect(panel).toBeHidden()
  expect((await listTold()).at(-1)).toEqual({ type: '__edit_mode_dismissed' })
  await tell('__activate_edit_mode')
  await expect(panel).toBeVisible()
  expect(await findCorner()).toEqual(place)
})
