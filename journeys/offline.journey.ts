/*
 * Checks that the application works from what its service worker has stored, and that it recovers
 * from broken releases and a lost or failing store. A test first waits until the worker is ready
 * and then takes something away: the server, the stored files or a working release. Pages that
 * open afterwards show where their content came from. Tests that end the service start it again
 * before they finish, and folders made for a test are removed at its end.
 */
import { cp, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { chromium, type BrowserContextOptions, type Page, type Worker } from '@playwright/test'

import { STORE } from '../src/app/worker/storeName'
import { buildFolder } from '../tools/buildFolder.mjs'
import { buildScript } from '../tools/buildScript.mjs'
import { findChromium } from '../tools/chromium.mjs'
import { buildRelease } from './support/buildRelease'
import { expect, test } from './support/journey'
import type { OwnService } from './support/ownService'
import { signIn } from './support/signIn'
import { BENCH, exercise, press } from './support/workout'

const CLIENT = 'client@palvano.test'
const TRAINER = 'trainer@palvano.test'

// The tests rest on the worker, so the browser has to be allowed to register it.
test.use({ serviceWorkers: 'allow' })
test.skip(({ isMobile }) => !isMobile, 'it is the same on larger screens')

const heading = (page: Page, name: string | RegExp) => page.getByRole('heading', { level: 1, name })

/** Waits until the service worker has stored the whole application. */
const waitUntilKept = (page: Page) =>
  page.evaluate(async () => void (await navigator.serviceWorker.ready))

/** Signs in, stops browser and service, and opens the application again as after a long time. */
async function reopenWithoutServer(
  service: OwnService,
  options: BrowserContextOptions,
  email: string,
) {
  // A profile on disk outlives the browser, so the second start finds the stored files and the
  // session of the first. An ordinary context would begin empty.
  const profile = await mkdtemp(join(tmpdir(), 'palvano-profile-'))
  const openBrowser = () =>
    chromium.launchPersistentContext(profile, {
      ...options,
      executablePath: findChromium(),
      baseURL: service.origin,
    })
  const browser = await openBrowser()
  const page = await browser.newPage()
  await signIn(page, email)
  // Closing the browser earlier could leave the application only partly stored.
  await waitUntilKept(page)
  await browser.close()
  await service.end()

  const reopened = await openBrowser()
  return {
    page: await reopened.newPage(),
    // The caller has to call this, or the browser stays open and the profile stays on the disk.
    async close() {
      await reopened.close()
      await rm(profile, { recursive: true })
    },
  }
}

async function openEach(page: Page, headings: Record<string, string | RegExp>): Promise<void> {
  for (const [path, name] of Object.entries(headings)) {
    // Each goto loads the page anew, so every path has to open as a first page and not just
    // through links within the application.
    await page.goto(path)
    await expect(heading(page, name)).toBeVisible()
  }
}

test('a client trains in a cellar with a phone that closed the application long ago', async ({
  service,
  contextOptions,
}) => {
  const { page, close } = await reopenWithoutServer(service, contextOptions, CLIENT)
  // The home page comes last, because the steps below go on from there.
  await openEach(page, {
    '/c/training': 'Тренировки',
    '/c/training/history': 'История тренировок',
    '/c/training/feedback': 'Фидбек тренера',
    '/c/progress': 'Прогресс',
    '/c/nutrition': 'Дневник питания',
    '/c/profile': 'Профиль',
    '/c/notifications': 'Центр уведомлений',
    '/support': 'Поддержка',
    '/c': /^Добр.*, Анна!$/,
  })
  const header = page.getByRole('banner')
  await expect(header.getByRole('button', { name: 'Уведомления' })).toBeVisible()
  await expect(header.getByLabel('Написать тренеру в Telegram')).toBeVisible()
  await page.getByRole('button', { name: 'Начать тренировку' }).click()
  await press(page, BENCH, 'Выполнено')
  // Without a server the set is kept on the phone and marked as waiting.
  await expect(exercise(page, BENCH)).toContainText('В очереди')
  await service.restart('SIGTERM')
  // Sending again may take a while after the server is back, hence the long timeout.
  await expect(exercise(page, BENCH)).not.toContainText('В очереди', { timeout: 60_000 })
  await expect(exercise(page, BENCH)).toContainText('Выполнено')
  await close()
})

test('a trainer finds every section without a server', async ({ service, contextOptions }) => {
  const { page, close } = await reopenWithoutServer(service, contextOptions, TRAINER)
  await openEach(page, {
    '/': /^Добр.*, Марина\.$/,
    '/clients': 'Клиенты',
    '/clients/invite': 'Приглашение клиента',
    '/clients/at-risk': 'Клиенты с риском',
    '/programs': 'Программы',
    '/exercises': 'Библиотека упражнений',
    '/workout-launch': 'Запись тренировки',
    '/self-training': 'Моя тренировка',
    '/checkin-templates': 'Шаблоны чек-инов',
    '/questionnaires': 'Шаблоны анкет',
    '/onboarding-links': 'Ссылки-приглашения',
    '/notifications': 'Уведомления',
  })
  // This address is not part of what is stored, so the page says that there is no connection.
  await page.goto('/about/')
  await expect(heading(page, 'Нет подключения')).toBeVisible()
  await close()
  await service.restart('SIGTERM')
})

test('a release that can’t start gives way to the next one', async ({ context, request }) => {
  test.slow() // builds the application twice, and installs it four times
  const page = await context.newPage() // the broken release complains in the console
  const publish = (folder: string) => request.post('/_control/release', { data: { folder } })
  const home = heading(page, /^Добр.*, Анна!$/)
  // The broken release throws as soon as its code starts. The half-published one is put together
  // below, and the repaired one is an ordinary build.
  const [broken, halfPublished, repaired] = await Promise.all([
    buildRelease({ isAllNew: true, firstCode: 'throw new Error("Broken");' }),
    mkdtemp(join(tmpdir(), 'palvano-release-')),
    buildRelease(),
  ])
  await cp(broken, halfPublished, { recursive: true })
  // Replaces the record of the broken release with that of the present build, so the record and
  // the files beside it don't belong together.
  await cp(join(buildFolder, 'release.json'), join(halfPublished, 'release.json'))
  await signIn(page, CLIENT)
  await waitUntilKept(page)

  await publish(halfPublished)
  // The connection is lost while the new release is being loaded; the files that have arrived are kept.
  await request.post('/_control/faults', {
    data: { path: '/assets/later-*', drop: 'before', times: 1 },
  })
  await page.reload()
  await expect(home).toBeVisible()
  // Waits until the later files have been asked for, so that the loss has really happened before
  // the next release is published.
  await expect
    .poll(async () => (await request.get('/_control/requests?path=/assets/later-*')).json())
    .not.toEqual([])
  await publish(broken)
  await page.reload()
  // The new release takes over only after this press. It fails at its start, and the page that
  // says so has to offer a way out.
  await page.getByRole('button', { name: 'Обновить' }).click()
  await expect(heading(page, 'Не удалось загрузить приложение')).toBeVisible()

  await publish(repaired)
  await page.getByRole('button', { name: 'Перезагрузить' }).click()
  await expect(home).toBeVisible()
  for (const folder of [broken, halfPublished, repaired]) await rm(folder, { recursive: true })
})

test('a browser that has lost the stored files gets them again with the next start', async ({
  page,
  service,
}) => {
  // The name of the store is passed as an argument, because the function runs in the page and
  // can't see the constants of this module.
  const countFiles = () =>
    page.evaluate(async (store) => (await (await caches.open(store)).keys()).length, STORE)
  await page.goto('/terms')
  await waitUntilKept(page)
  const complete = (await countFiles()) - 1 // all but the record of releases
  await page.evaluate((store) => caches.delete(store), STORE)
  await page.reload()
  // The record of releases may be there again or not, so the count may be one higher than the
  // number of files.
  await expect.poll(countFiles).toBeGreaterThanOrEqual(complete)
  await service.end()
  // This page was not opened before, so without a server it can only come from the files that were
  // stored again.
  await page.goto('/privacy')
  await expect(heading(page, /Политика/i)).toBeVisible()
  await service.restart('SIGTERM')
})

test('a browser whose store fails takes the pages from the server until it has recovered', async ({
  page,
  context,
  service,
}) => {
  await page.goto('/privacy')
  await waitUntilKept(page)
  // Makes the store fail inside the worker. The methods are replaced on the prototypes, so caches
  // that are already open fail as well.
  const breakStore = (worker: Worker) =>
    worker.evaluate(() => {
      // The originals are kept here for recover, which puts the same functions back.
      const { match } = Cache.prototype
      const { open } = CacheStorage.prototype
      const fail = () => Promise.reject(new Error('Disk full'))
      Object.assign(Cache.prototype, { match: fail })
      Object.assign(CacheStorage.prototype, { open: fail })
      // A later evaluate can reach only what is global in the worker, so recover is put on self.
      Object.assign(self, {
        recover() {
          Object.assign(Cache.prototype, { match })
          Object.assign(CacheStorage.prototype, { open })
        },
      })
    })
  const [worker] = context.serviceWorkers()
  if (!worker) throw new Error('No service worker')
  await breakStore(worker)
  // The store fails but the service runs, so the page has to come from the server.
  await page.goto('/terms')
  await expect(heading(page, /Оферта/i)).toBeVisible()
  await worker.evaluate('recover()')
  // From here on the page can only come from the store, which shows that the worker uses it again
  // after the failure.
  await service.end()
  await page.goto('/privacy')
  await expect(heading(page, /Политика/i)).toBeVisible()
  await service.restart('SIGTERM')
})

test('sources show in a browser that keeps a release', async ({ page, request }) => {
  await page.goto('/terms')
  await waitUntilKept(page)
  const folder = await mkdtemp(join(tmpdir(), 'palvano-sources-'))
  // This release consists of a plain page and a worker script alone; the files of the application
  // are not in it.
  await writeFile(join(folder, 'index.html'), '<h1>Sources</h1>')
  await writeFile(
    join(folder, 'sw.js'),
    await buildScript('src/app/worker/withdrawn.ts', 'development'),
  )
  await page.waitForLoadState('networkidle') // the published files go, and the page would miss them
  await request.post('/_control/release', { data: { folder } })
  // Asks for the new worker at once instead of waiting for the next visit. The void keeps the
  // registration from being returned, as it can't be passed out of the page.
  await page.evaluate(async () => void (await (await navigator.serviceWorker.ready).update()))
  // The test doesn't reload: the open page has to change to the published one by itself.
  await expect(heading(page, 'Sources')).toBeVisible()
  await rm(folder, { recursive: true })
})
