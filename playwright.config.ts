import { defineConfig } from '@playwright/test'

import { findChromium } from './tools/chromium.mjs'

const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true }
const desktop = { viewport: { width: 1280, height: 800 } }

export default defineConfig({
  testDir: 'journeys',
  outputDir: 'test-results',
  fullyParallel: true,
  forbidOnly: Boolean(process.env.CI),
  workers: 4,
  // The list names a journey that needed its second try: that is a fault to find, not to get used to.
  retries: process.env.CI ? 1 : 0,
  reporter: [['list']],
  use: {
    locale: 'ru-RU',
    timezoneId: 'Europe/Moscow',
    trace: 'retain-on-failure',
    launchOptions: { executablePath: findChromium() },
  },
  projects: [
    { name: 'phone', testMatch: /\.journey\.ts$/, use: phone },
    { name: 'desktop', testMatch: /\.journey\.ts$/, use: desktop },
    { name: 'service', testMatch: /\.spec\.ts$/, use: desktop },
  ],
})
