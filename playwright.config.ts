import { defineConfig } from '@playwright/test'

import type { Engine } from './journeys/browsers/browser'
import { findHeadlessShell } from './tools/chromium.mjs'
import { otherBrowsers } from './tools/otherBrowsers.mjs'

// Browser, journeys and service share a day, as on one machine: seeds follow the service's date.
const timeZone = 'Europe/Moscow'
process.env.TZ = timeZone
// Each worker's service compresses the application anew: well enough for one machine will do.
process.env.COMPRESSION = '4'

const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true }
const desktop = { viewport: { width: 1280, height: 800 } }

const OTHER_BROWSERS = '**/browsers/*.journey.ts'

export default defineConfig<object, Engine>({
  testDir: 'journeys',
  outputDir: 'test-results',
  fullyParallel: true,
  forbidOnly: Boolean(process.env.CI),
  // Each keeps a browser and a service busy, which take about one core together.
  workers: '75%',
  // People wait as well when a machine is busy with other things.
  timeout: 90_000,
  expect: { timeout: 15_000 },
  // The summary names a journey that needed its second try: that is a fault to find, not to get used to.
  retries: process.env.CI ? 1 : 0,
  reporter: [['list']],
  use: {
    locale: 'ru-RU',
    timezoneId: timeZone,
    // A new browser would first keep the whole application, for every journey.
    serviceWorkers: 'block',
    trace: 'on-first-retry',
    launchOptions: { executablePath: findHeadlessShell() },
  },
  projects: [
    // First, since these take longest.
    ...otherBrowsers
      .filter(({ isThere }) => isThere())
      .map(({ engine }) => ({
        name: engine,
        testMatch: OTHER_BROWSERS,
        timeout: 180_000, // for a whole day in one piece
        use: { engine },
      })),
    { name: 'phone', testMatch: /\.journey\.ts$/, testIgnore: OTHER_BROWSERS, use: phone },
    { name: 'desktop', testMatch: /\.journey\.ts$/, testIgnore: OTHER_BROWSERS, use: desktop },
    { name: 'service', testMatch: /\.spec\.ts$/, use: desktop },
  ],
})
