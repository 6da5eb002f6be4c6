/*
 * Measures how the public page loads and scrolls at a phone's and a desktop's width, and makes the
 * process fail when a limit is passed. Each visit opens a new context with a slowed processor and
 * network, reads the paint figures that an injected observer keeps on window, then scrolls the
 * page while long tasks are watched. The lowest figure of the visits is the one compared with its
 * limit.
 */
import type { Browser, Page } from '@playwright/test'

import { findLongTask } from './longTask'
import type { Measurement } from './outbox'

const SLOWDOWN = 4
const VISITS = 5

/** The limits for the public page, on which visitors from advertisements arrive. */
const LIMITS = {
  'largest text stands after, ms': 1200,
  'scripts, KB': 50,
  'layout shift': 0.05,
  'longest task while it is scrolled, ms': 50,
}

interface Paint {
  largestText: number
  layoutShift: number
}

declare global {
  interface Window {
    paint: Paint
  }
}

/** Runs in the page before its own scripts. */
function watchPaint(): void {
  window.paint = { largestText: 0, layoutShift: 0 }
  new PerformanceObserver((list) => {
    // The browser reports a new entry only for a larger candidate, so overwriting leaves the time
    // of the largest one.
    for (const { startTime } of list.getEntries()) window.paint.largestText = startTime
  }).observe({ type: 'largest-contentful-paint', buffered: true })
  new PerformanceObserver((list) => {
    for (const entry of list.getEntries()) {
      if ('value' in entry) window.paint.layoutShift += Number(entry.value)
    }
  }).observe({ type: 'layout-shift', buffered: true })
}

/** Scrolls to the end in steps of 40 px per frame, like a wheel or a thumb. */
const scrollToEnd = (page: Page): Promise<void> =>
  page.evaluate(async () => {
    // Smooth scrolling would animate each step of 40 px, so the steps would no longer keep pace
    // with the frames.
    document.documentElement.style.scrollBehavior = 'auto'
    // The tolerance of 1 px covers fractional scroll positions, which can stay just short of the
    // full height and keep the loop running.
    while (scrollY + innerHeight < document.documentElement.scrollHeight - 1) {
      scrollBy(0, 40)
      await new Promise(requestAnimationFrame)
    }
  })

async function measureVisit(browser: Browser, url: string, width: number): Promise<number[]> {
  const viewport = { width, height: width < 1024 ? 844 : 800 }
  const context = await browser.newContext({ locale: 'ru-RU', viewport })
  const page = await context.newPage()
  await page.addInitScript(watchPaint)
  const session = await context.newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  await session.send('Network.enable')
  // 1.6 Mbit/s in bytes: 1.6 × 1,048,576 / 8 is about 209,715 a second.
  const bytesPerSecond = (1.6 * 1024 * 1024) / 8
  await session.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 150,
    downloadThroughput: bytesPerSecond,
    uploadThroughput: bytesPerSecond,
  })
  // The kind of a response and its final size come in two different events, so the request id
  // links them. The size counts the bytes as transferred, with compression.
  const scripts = new Set<string>()
  let scriptKilobytes = 0
  session.on('Network.responseReceived', ({ requestId, type }) => {
    if (type === 'Script') scripts.add(requestId)
  })
  session.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    if (scripts.has(requestId)) scriptKilobytes += encodedDataLength / 1024
  })

  await page.goto(url, { waitUntil: 'networkidle' })
  // Without the first condition, the figures could be read while the largest text is still at its
  // initial 0.
  await page.waitForFunction(
    () => window.paint.largestText > 0 && !document.querySelector('.is-arriving'),
  )
  const { largestText, layoutShift } = await page.evaluate(() => window.paint)
  const longestTask = await findLongTask(page, () => scrollToEnd(page))
  await context.close()
  // The order must match the keys of LIMITS, since measureVisits pairs names and values by index.
  return [largestText, scriptKilobytes, layoutShift, longestTask]
}

/** Takes the lowest value of several visits, since higher ones are caused by other load on the machine. */
async function measureVisits(browser: Browser, url: string, width: number): Promise<Measurement[]> {
  const visits: number[][] = []
  for (let visit = 0; visit < VISITS; visit += 1) {
    visits.push(await measureVisit(browser, url, width))
  }
  return Object.keys(LIMITS).map((name, index) => ({
    name,
    value: Math.min(...visits.map((values) => values[index] ?? 0)),
  }))
}

/** The public page on a slow phone, and on a desktop. */
export async function measureAbout(browser: Browser, origin: string): Promise<void> {
  for (const width of [390, 1280]) {
    const measurements = await measureVisits(browser, `${origin}/about/`, width)
    console.info(`\n/about/, ${width} px wide`)
    console.table(
      measurements.map(({ name, value }) => ({ name, value: Number(value.toFixed(3)) })),
    )
    for (const { name, value } of measurements) {
      // The unrounded value is compared: a shift of 0.0504 is printed as 0.05 and still goes over
      // 0.05. Only the exit code is set, so the other figures are still checked.
      if (value <= LIMITS[name as keyof typeof LIMITS]) continue
      console.error(`/about/ goes over its limit: ${name}`)
      process.exitCode = 1
    }
  }
}
