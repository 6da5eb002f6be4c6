import { mkdtemp, rm } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { chromium, type Browser, type BrowserContext } from '@playwright/test'
import { build } from 'vite'

import { startService } from '../../journeys/support/ownService'
import { PASSWORD } from '../../journeys/support/session'
import { serveStaticFiles } from '../../service/staticFiles'
import { findChromium } from '../chromium.mjs'
import { measureClientTable } from './clientTable'
import { measureDayEditor } from './dayEditor'
import { measureLoad, measureMemory, type Load, type Place } from './load'
import { measureOutbox, type Measurement } from './outbox'
import { measureRestTimer } from './restTimer'
import { measureRoster } from './roster'
import { measureWorkout } from './workout'

const CLIENT = 'client@palvano.test'
const TRAINER = 'trainer@palvano.test'

type Row = Record<string, string>

const columns: Record<keyof Load, string> = {
  wireKilobytes: 'wire, KB',
  scriptKilobytes: 'script, KB',
  usableMilliseconds: 'usable, ms',
  longestTask: 'longest task, ms',
}

/** A page that only starts the libraries: what no application built on them can go below. */
async function serveBarePage(): Promise<{ url: string; stop: () => Promise<void> }> {
  const outDir = await mkdtemp(join(tmpdir(), 'palvano-bare-'))
  const root = join(import.meta.dirname, 'bare')
  await build({ root, configFile: false, logLevel: 'warn', build: { outDir, target: 'es2022' } })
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

async function signIn(context: BrowserContext, origin: string, email: string): Promise<void> {
  const page = await context.newPage()
  await page.goto(`${origin}/welcome`)
  await page.getByRole('button', { name: 'Войти' }).click()
  await page.getByLabel('Email').fill(email)
  await page.getByLabel('Пароль').fill(PASSWORD)
  await page.getByRole('button', { name: 'Войти' }).click()
  await page.locator('main h1').waitFor()
  await page.close()
}

interface Figures {
  cold: Load
  warm: Load
  memory: number
}

async function measure(browser: Browser, place: Place, email?: string): Promise<Figures> {
  const context = await browser.newContext({ locale: 'ru-RU' })
  if (email) {
    // Signed in, but with nothing of the application in the cache.
    await signIn(context, new URL(place.url).origin, email)
    const session = await context.newCDPSession(await context.newPage())
    await session.send('Network.clearBrowserCache')
  }
  const cold = await measureLoad(context, place)
  const warm = await measureLoad(context, place)
  const memory = await measureMemory(context, place)
  await context.close()
  return { cold, warm, memory }
}

function describe(name: string, figures: Figures, bare: Figures): Row[] {
  const show = (value: number, base: number): string =>
    value.toFixed(value < 10 ? 1 : 0) + (base > 0 ? ` (×${(value / base).toFixed(2)})` : '')
  return (['cold', 'warm'] as const).map((kind) => ({
    page: `${name}, ${kind}`,
    ...Object.fromEntries(
      Object.entries(columns).map(([key, title]) => {
        const column = key as keyof Load
        return [title, show(figures[kind][column], bare[kind][column])]
      }),
    ),
    'memory, MB': kind === 'warm' ? show(figures.memory, bare.memory) : '',
  }))
}

/** However many pages come, visitors load no more script than this, next to the bare page. */
const WELCOME_LIMIT = 1.5

function checkWelcome({ cold }: Figures, bare: Figures): void {
  if (cold.scriptKilobytes <= WELCOME_LIMIT * bare.cold.scriptKilobytes) return
  console.error(`/welcome loads more than ${WELCOME_LIMIT} times the script of the bare page.`)
  process.exitCode = 1
}

const printMeasurements = (measurements: Measurement[]): void =>
  console.table(measurements.map(({ name, value }) => ({ work: name, value: value.toFixed(1) })))

const bare = await serveBarePage()
const service = await startService()
const browser = await chromium.launch({ executablePath: findChromium() })
try {
  const bareFigures = await measure(browser, {
    url: bare.url,
    usable: 'h1',
    walk: { url: bare.url, link: 'a' },
  })
  const rows = describe('bare page', bareFigures, bareFigures)
  for (const { path, email, ...walk } of [
    // The welcome page leaves for the identity server on every visit: its legal pages stay here.
    { path: '/welcome', from: '/terms', to: '/privacy' },
    { path: '/', email: TRAINER, from: '/', to: '/clients' },
    { path: '/c', email: CLIENT, from: '/c', to: '/c/training' },
  ]) {
    const place = {
      url: service.origin + path,
      usable: 'main h1',
      walk: { url: service.origin + walk.from, link: `a[href="${walk.to}"]:visible` },
    }
    const figures = await measure(browser, place, email)
    if (path === '/welcome') checkWelcome(figures, bareFigures)
    rows.push(...describe(path, figures, bareFigures))
  }
  console.table(rows)

  for (const [email, measureWork] of [
    [CLIENT, measureOutbox],
    [CLIENT, measureRestTimer],
    [TRAINER, measureRoster],
    [TRAINER, measureDayEditor],
    [TRAINER, measureClientTable],
    [CLIENT, measureWorkout],
  ] as const) {
    const context = await browser.newContext({ locale: 'ru-RU' })
    await signIn(context, service.origin, email)
    printMeasurements(await measureWork(context, service.origin, email))
    await context.close()
  }
} finally {
  await browser.close()
  await service.stop()
  await bare.stop()
}
