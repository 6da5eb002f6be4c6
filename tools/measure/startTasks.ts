/*
 * Measures the longest task that blocks a start page once its content is there, for a client and
 * for a trainer with a usual and a large practice. A script injected into each page records the
 * tasks, and the median over several slowed visits is the result. It runs on a service of its own,
 * so the clients it adds don't reach other measurements.
 */
import { request, type Browser, type BrowserContext } from '@playwright/test'

import { startService } from '../../journeys/support/ownService'
import { Session } from '../../journeys/support/session'
import type { Measurement } from './outbox'
import { findMedian } from './pages'
import { addPractice } from './practice'

const TRAINER = 'trainer@palvano.test'
const CLIENT = 'client@palvano.test'
/**
 * Must match the number of clients the service starts with: 100 - 44 = 56 are added for the large
 * practice.
 */
const SEEDED_CLIENTS = 44
const SLOWDOWN = 4
const VISITS = 5

/** Milliseconds after which a page has finished prefetching data. */
const SETTLING_TIME = 8000

declare global {
  interface Window {
    /** Milliseconds of the longest task since the page's content was shown. */
    longestTask: number
  }
}

/** Runs in the page from its start. */
function watchTasks(content: string): void {
  // Infinity excludes every task until the content is found.
  let shownAt = Infinity
  window.longestTask = 0
  new PerformanceObserver((list) => {
    for (const { startTime, duration } of list.getEntries()) {
      // A task counts only if it starts after the content was seen: with content at 900 ms, a task
      // from 850 to 1050 ms is left out, and one of 80 ms from 1000 ms counts. Browsers report
      // only tasks of 50 ms or more, so 0 means that there was none.
      if (startTime > shownAt) window.longestTask = Math.max(window.longestTask, duration)
    }
  }).observe({ type: 'longtask' })
  new MutationObserver((_, changes) => {
    if (!document.querySelector(content)) return
    shownAt = performance.now()
    changes.disconnect()
  }).observe(document, { childList: true, subtree: true })
}

async function findTaskAfterStart(context: BrowserContext, url: string, content: string) {
  const tasks: number[] = []
  // Counts from 0 to 5, which makes six visits, five of them measured.
  for (let visit = 0; visit <= VISITS; visit += 1) {
    const page = await context.newPage()
    // The script and the throttling must be set before the navigation, or the start of the page
    // would escape them.
    await page.addInitScript(watchTasks, content)
    const session = await context.newCDPSession(page)
    await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
    await page.goto(url, { waitUntil: 'commit' })
    await page.waitForTimeout(SETTLING_TIME)
    tasks.push(await page.evaluate(() => window.longestTask))
    await page.close()
  }
  return findMedian(tasks.slice(1)) // the first visit only fills the caches
}

/** Measures how long tasks block a page after its content was shown, when people begin to use it. */
export async function measureStartTasks(
  browser: Browser,
  signIn: (context: BrowserContext, origin: string, email: string) => Promise<void>,
): Promise<Measurement[]> {
  const { origin, stop } = await startService()
  const requests = await request.newContext()
  const measure = async (email: string, path: string, content: string): Promise<number> => {
    const context = await browser.newContext({ locale: 'ru-RU' })
    await signIn(context, origin, email)
    const task = await findTaskAfterStart(context, origin + path, content)
    await context.close()
    return task
  }
  const measureTrainer = () => measure(TRAINER, '/', 'main a[href*="/checkins/"]')
  try {
    const client = await measure(CLIENT, '/c', 'main .lucide-play')
    // Must come before addPractice, which enlarges the practice for good.
    const usual = await measureTrainer()
    const trainer = await Session.start(requests, TRAINER, origin)
    await addPractice(trainer, { count: 100 - SEEDED_CLIENTS })
    const large = await measureTrainer()
    const task = 'after its content stands: long task, ms'
    return [
      { name: `"/c", ${task}`, value: client },
      { name: `"/" with ${SEEDED_CLIENTS} clients, ${task}`, value: usual },
      { name: `"/" with 100 clients, ${task}`, value: large },
    ]
  } finally {
    await requests.dispose()
    await stop()
  }
}
