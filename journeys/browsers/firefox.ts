import { launch } from 'puppeteer-core'

import { findFirefox } from '../../tools/otherBrowsers.mjs'
import type { Driver, Size } from './driver'

export async function startFirefox(profile: string, size: Size): Promise<Driver> {
  const browser = await launch({
    browser: 'firefox',
    executablePath: findFirefox(),
    headless: true,
    userDataDir: profile,
    defaultViewport: null, // set below
    // Overlay scrollbars, which take no width, as on phones.
    extraPrefsFirefox: { 'intl.accept_languages': 'ru-RU, ru', 'ui.useOverlayScrollbars': 1 },
  })
  const [page = await browser.newPage()] = await browser.pages()
  await page.setViewport(size).catch((error: unknown) => {
    // Older versions can't set the screen's orientation, which no journey needs.
    if (!String(error).includes('unknown command')) throw error
  })
  const errors: string[] = []
  page.on('console', (message) => {
    if (message.type() === 'error') errors.push(message.text())
  })
  page.on('pageerror', (error) => {
    const text = error instanceof Error ? error.stack : undefined
    // Messages without a position in a script come from the browser itself.
    if (text?.includes('\n')) errors.push(text)
  })

  return {
    open: async (address) => void (await page.goto(address)),
    evaluate: (expression) => page.evaluate(expression),
    click: (x, y) => page.mouse.click(x, y),
    type: (text) => page.keyboard.type(text),
    async selectAll() {
      await page.keyboard.down('Control')
      await page.keyboard.press('a')
      await page.keyboard.up('Control')
    },
    async chooseFile(path) {
      const field = await page.waitForSelector('input[type=file]')
      await field?.uploadFile(path)
    },
    screenshot: async () => Buffer.from(await page.screenshot()),
    readErrors: () => errors,
    close: () => browser.close(),
  }
}
