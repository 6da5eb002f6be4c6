/** Takes the README's screenshots of the built application: `node --import tsx tools/pictures.ts`. */
import { join } from 'node:path'

import { chromium, type BrowserContextOptions, type Page } from '@playwright/test'

import { startService } from '../journeys/support/ownService'
import { signIn } from '../journeys/support/signIn'
import { beginToday, BENCH, CLIENT, field, press, ROW } from '../journeys/support/workout'
import { findChromium } from './chromium.mjs'

/**
 * Both pictures share this service, so what one changes there is visible in the next.
 */
const service = await startService()
const browser = await chromium.launch({ executablePath: findChromium() })

async function photograph(
  name: string,
  options: BrowserContextOptions,
  email: string,
  open: (page: Page) => Promise<void>,
): Promise<void> {
  // The given options come last and can override the defaults. A context for each picture keeps
  // its sign-in and screen size apart.
  const context = await browser.newContext({
    baseURL: service.origin,
    locale: 'ru-RU',
    reducedMotion: 'reduce',
    serviceWorkers: 'block', // no message about the stored application
    ...options,
  })
  const page = await context.newPage()
  await signIn(page, email)
  // Brings the page to the state to be shown; it runs after the sign-in.
  await open(page)
  await page.waitForLoadState('networkidle')
  await page.screenshot({ path: join(import.meta.dirname, `pictures/${name}.png`) })
  await context.close()
}

try {
  // Taken first, before the workout below is begun and filled in on the same service.
  await photograph(
    'dashboard',
    { viewport: { width: 1280, height: 800 } },
    'trainer@palvano.test',
    async (page) => {
      await page.getByRole('heading', { name: 'Ждут проверки' }).waitFor()
      await page.getByRole('button', { name: 'Закрыть' }).click()
    },
  )
  // With a scale of 2, the picture measures 780 by 1688 pixels.
  const phone = { viewport: { width: 390, height: 844 }, deviceScaleFactor: 2, hasTouch: true }
  await photograph('workout', phone, CLIENT, async (page) => {
    await beginToday(page)
    await press(page, BENCH, 'Выполнено')
    await field(page, ROW, 'Подход 1, вес, кг').fill('30')
    // Waits until the message has left the page, or it would cover part of the picture.
    await page.locator('[data-sonner-toast]').waitFor({ state: 'detached' })
  })
} finally {
  await browser.close()
  await service.stop()
}
