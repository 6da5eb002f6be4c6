import type { BrowserContext, Page } from '@playwright/test'

import type { Measurement } from './outbox'

const SECONDS = 30
/** Seconds to wait before measuring, since pages clean up for a while after interactions. */
const REST = 20

/** Returns a function that reads the processor time of all pages in seconds. */
async function openMeter(context: BrowserContext): Promise<() => Promise<number>> {
  const session = await context.browser()?.newBrowserCDPSession()
  if (!session) throw new Error('The browser tells nothing about its processes')
  return async () => {
    const { processInfo } = await session.send('SystemInfo.getProcessInfo')
    const pages = processInfo.filter(({ type }) => type === 'renderer')
    return pages.reduce((sum, { cpuTime }) => sum + cpuTime, 0)
  }
}

/** Simulates a hidden page, since a headless browser treats every page as visible. */
const hide = (page: Page): Promise<void> =>
  page.evaluate(() => {
    Object.defineProperty(document, 'visibilityState', { value: 'hidden', configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
    document.documentElement.style.display = 'none'
  })

/** The context must be signed in as this client. */
export async function measureRestTimer(
  context: BrowserContext,
  origin: string,
): Promise<Measurement[]> {
  const readMeter = await openMeter(context)
  const measurements: Measurement[] = []
  const page = await context.newPage()
  async function measure(name: string): Promise<void> {
    await page.mouse.move(0, 0) // no hover effects, as on a phone
    await page.waitForTimeout(REST * 1000)
    const before = await readMeter()
    await page.waitForTimeout(SECONDS * 1000)
    const value = ((await readMeter()) - before) / SECONDS
    measurements.push({ name: `${name}: % of a core`, value: value * 100 })
  }

  await page.setContent('<p>0</p>')
  await page.evaluate(() => {
    setInterval(() => document.querySelector('p')?.replaceChildren(String(Date.now())), 1000)
  })
  await measure('a bare page with a number that changes each second')

  await page.goto(`${origin}/c`)
  await page.getByRole('button', { name: 'Начать тренировку' }).click()
  await page.getByRole('button', { name: 'Открыть таймер отдыха' }).last().click()
  await page.getByRole('button', { name: '180 секунд' }).click()
  await page.getByRole('button', { name: 'Свернуть таймер' }).click()
  await measure('a workout with a running rest timer')
  await hide(page)
  await measure('the same out of sight')
  return measurements
}
