/*
 * Runs the measurements one after another and prints their results as tables. It starts a bare
 * page, a service and a browser, compares page sizes with the bare page and checks two of them
 * against limits. Then each remaining measurement gets a fresh signed-in context on the shared
 * service, so data added by one is still there for the next. The servers and the browser are
 * stopped even if a measurement throws.
 */
import { mkdtemp, rm } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { chromium, type BrowserContext } from '@playwright/test'
import { build } from 'vite'

import { startService } from '../../journeys/support/ownService'
import { PASSWORD } from '../../journeys/support/session'
import { serveStaticFiles } from '../../service/staticFiles'
import { findChromium } from '../chromium.mjs'
import { measureAbout } from './about'
import { measureClientAnswers, measureTrainerAnswers } from './answers'
import { measureBusyPractice } from './busyPractice'
import { measureCheckinPhoto } from './checkinPhoto'
import { measureCheckins } from './checkins'
import { measureClientTable } from './clientTable'
import { measureCollage } from './collage'
import { measureDayEditor } from './dayEditor'
import { measureFoodDiary } from './foodDiary'
import { measureIntroWorkout } from './introWorkout'
import type { Place } from './load'
import { measureMemoryOfPopups } from './memory'
import { measureOutbox, type Measurement } from './outbox'
import { measurePages, printPages, type Figures } from './pages'
import { measureRestTimer } from './restTimer'
import { measureRoster } from './roster'
import { measureStartTasks } from './startTasks'
import { measureWeightChart } from './weightChart'
import { measureWithoutServer } from './withoutServer'
import { measureWorkout } from './workout'
import { measureWorkoutFeed } from './workoutFeed'

const CLIENT = 'client@palvano.test'
const CLIENT_OF_A_YEAR = 'dmitry@palvano.test'
const TRAINER = 'trainer@palvano.test'

/** Serves a page that only starts the same libraries: the lower limit for this application. */
async function serveBarePage(): Promise<{ url: string; stop: () => Promise<void> }> {
  // Each run builds into a new temporary folder, which stop() deletes again.
  const outDir = await mkdtemp(join(tmpdir(), 'palvano-bare-'))
  const root = join(import.meta.dirname, 'bare')
  await build({ root, configFile: false, logLevel: 'warn', build: { outDir, target: 'es2022' } })
  // Port 0 lets the system choose a free port, so the address can be read only after the
  // "listening" event.
  const server = createServer(serveStaticFiles(() => outDir)).listen(0, '127.0.0.1')
  await new Promise((resolve) => server.once('listening', resolve))
  return {
    url: `http://localhost:${(server.address() as AddressInfo).port}/`,
    async stop() {
      server.close()
      await rm(outDir, { recursive: true })
    },
  }
}

/**
 * Leaves the context signed in for pages opened later, as they share its cookies and storage. The
 * origin is a parameter because measurements such as measureStartTasks run a service of their own.
 */
async function signIn(context: BrowserContext, origin: string, email: string): Promise<void> {
  const page = await context.newPage()
  await page.goto(`${origin}/welcome`)
  await page.getByRole('button', { name: 'Войти' }).click()
  await page.getByLabel('Email').fill(email)
  await page.getByLabel('Пароль').fill(PASSWORD)
  // The same button name is clicked twice: the first click leads to the fields, this one submits
  // them.
  await page.getByRole('button', { name: 'Войти' }).click()
  // The page may close only after the heading shows, or the sign-in could be cut off halfway.
  await page.locator('main h1').waitFor()
  await page.close()
}

/** The largest permitted script size of "/welcome", as a multiple of the bare page's. */
const WELCOME_LIMIT = 1.5

/**
 * With a bare page of 100 KB, 150 KB still passes and 151 KB fails. Setting exitCode instead of
 * exiting lets the other measurements run and the cleanup happen, while the process still reports
 * failure.
 */
function checkWelcome({ cold }: Figures, bare: Figures): void {
  if (cold.scriptKilobytes <= WELCOME_LIMIT * bare.cold.scriptKilobytes) return
  console.error(`/welcome loads more than ${WELCOME_LIMIT} times the script of the bare page.`)
  process.exitCode = 1
}

/** The largest permitted size in kilobytes of the scripts that "/join" loads before it shows its fields. */
const JOIN_LIMIT = 165

/**
 * Unlike the check of "/welcome", this limit is absolute: exactly 165 KB passes, whatever the bare
 * page weighs.
 */
function checkJoin({ cold }: Figures): void {
  if (cold.scriptKilobytes <= JOIN_LIMIT) return
  console.error(`/join loads more than ${JOIN_LIMIT} KB of script before it shows its fields.`)
  process.exitCode = 1
}

const printMeasurements = (measurements: Measurement[]): void =>
  console.table(measurements.map(({ name, value }) => ({ work: name, value: value.toFixed(1) })))

const bare = await serveBarePage()
const service = await startService()
const browser = await chromium.launch({ executablePath: findChromium() })

/** The measured page, and two others between which the memory measurement navigates. */
const findPlace = (path: string, from: string, to: string): Place => ({
  url: service.origin + path,
  usable: 'main h1',
  walk: { url: service.origin + from, link: `a[href="${to}"]:visible` },
})

/**
 * Takes the email now and the context later, so that measurePages can sign in within the context
 * it passes to "begin".
 */
const signInAs = (email: string) => (context: BrowserContext) =>
  signIn(context, service.origin, email)

try {
  // The names are bound by position, so the first three entries must stay the bare page,
  // "/welcome" and "/join"; pages added after them land in "areas".
  const [bareFigures, welcome, join, ...areas] = await measurePages(browser, [
    {
      name: 'bare page',
      place: { url: bare.url, usable: 'h1', walk: { url: bare.url, link: 'a' } },
    },
    // "/welcome" contacts the identity server on each visit, so memory is measured on the legal pages.
    { name: '/welcome', place: findPlace('/welcome', '/terms', '/privacy') },
    { name: '/join', place: findPlace('/join/marina', '/terms', '/privacy') },
    {
      name: '/',
      place: { ...findPlace('/', '/', '/clients'), content: 'main a[href*="/checkins/"]' },
      begin: signInAs(TRAINER),
    },
    {
      name: '/c',
      place: { ...findPlace('/c', '/c', '/c/training'), content: 'main button .lucide-play' },
      begin: signInAs(CLIENT),
    },
  ])
  // Array elements may be undefined for the type checker; after this line the three figures are
  // known to exist.
  if (!bareFigures || !welcome || !join) throw new Error('A page was not measured')
  printPages([bareFigures, welcome, join, ...areas], bareFigures)
  checkWelcome(welcome, bareFigures)
  checkJoin(join)
  await measureAbout(browser, service.origin)
  printMeasurements(await measureStartTasks(browser, signIn))
  printMeasurements(await measureBusyPractice(browser, signIn))

  // The order matters, since the entries share one service: measureRoster adds 500 clients to the
  // trainer, and the trainer's entries below it run with them. The first entry is wrapped because
  // it needs the service itself, which it stops and restarts, and not just its origin.
  for (const [email, measureWork] of [
    [CLIENT, (context: BrowserContext) => measureWithoutServer(context, service)],
    [CLIENT, measureOutbox],
    [CLIENT, measureRestTimer],
    [CLIENT, measureClientAnswers],
    [TRAINER, measureTrainerAnswers(100)],
    [TRAINER, measureMemoryOfPopups],
    [TRAINER, measureRoster],
    [TRAINER, measureTrainerAnswers(200)],
    [TRAINER, measureWorkoutFeed],
    [TRAINER, measureCheckins],
    [CLIENT, measureCheckinPhoto],
    [CLIENT_OF_A_YEAR, measureCollage],
    [TRAINER, measureDayEditor],
    [TRAINER, measureIntroWorkout],
    [TRAINER, measureClientTable],
    [CLIENT, measureWorkout],
    [CLIENT, measureFoodDiary],
    [CLIENT, measureWeightChart],
  ] as const) {
    // A new context has no cookies, storage or service worker from the previous entry, so each one
    // starts with its own sign-in.
    const context = await browser.newContext({ locale: 'ru-RU' })
    await signIn(context, service.origin, email)
    printMeasurements(await measureWork(context, service.origin, email))
    await context.close()
  }
} finally {
  // The browser closes first, so that its connections are gone when the servers stop and the bare
  // page's folder is deleted.
  await browser.close()
  await service.stop()
  await bare.stop()
}
