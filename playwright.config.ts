import { defineConfig } from '@playwright/test'

import type { Engine } from './journeys/browsers/browser'
import { findHeadlessShell } from './tools/chromium.mjs'
import { otherBrowsers } from './tools/otherBrowsers.mjs'

// Browser, journeys and service must have the same date, since the seed data depends on it.
const timeZone = 'Europe/Moscow'
process.env.TZ = timeZone
// Fast instead of strong compression, since each worker's service compresses the application again.
process.env.COMPRESSION = '4'

const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true }
const desktop = { viewport: { width: 1280, height: 800 } }

const OTHER_BROWSERS = '**/browsers/*.journey.ts'

export default defineConfig<object, Engine>({
  testDir: 'journeys',
  outputDir: 'test-results',
  fullyParallel: true,
  forbidOnly: Boolean(process.env.CI),
  // Each worker runs a browser and a service, which together use about one core.
  workers: '75%',
  // Long, since a busy machine is slow and that isn't a fault.
  timeout: 90_000,
  expect: { timeout: 15_000 },
  // Playwright's summary lists "flaky" journeys that needed a second try; their cause must be looked for.
  retries: process.env.CI ? 1 : 0,
  reporter: [['list']],
  use: {
    locale: 'ru-RU',
    timezoneId: timeZone,
    // Otherwise each journey's new browser would first download the whole application.
    serviceWorkers: 'block',
    trace: 'on-first-retry',
    launchOptions: { executablePath: findHeadlessShell() },
  },
  projects: [
    // First, since these take the longest.
    ...otherBrowsers
      .filter(({ isThere }) => isThere())
      .map(({ engine }) => ({
        name: engine,
        testMatch: OTHER_BROWSERS,
        timeout: 180_000, // for journeys through a whole day
        use: { engine },
      })),
    { name: 'phone', testMatch: /\.journey\.ts$/, testIgnore: OTHER_BROWSERS, use: phone },
    { name: 'desktop', testMatch: /\.journey\.ts$/, testIgnore: OTHER_BROWSERS, use: desktop },
    { name: 'service', testMatch: /\.spec\.ts$/, use: desktop },
  ],
})
