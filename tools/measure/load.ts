import type { BrowserContext, CDPSession, Page } from '@playwright/test'

const SLOWDOWN = 4
const NAVIGATIONS = 100

export interface Place {
  url: string
  /** The selector of an element that exists once the page can be used. */
  usable: string
  /** The selector of the content that people open the page for, if it isn't `usable`. */
  content?: string
  /** A page and its link to another one, between which the memory measurement navigates. */
  walk: { url: string; link: string }
}

export interface Load {
  wireKilobytes: number
  scriptKilobytes: number
  usableMilliseconds: number
  contentMilliseconds: number
  longestTask: number
}

interface Timings {
  usableAt: number
  contentAt: number
  longestTask: number
}

declare global {
  interface Window {
    timings: Timings
  }
}

/** Runs inside the page, to keep the measurement's own load small. */
function watch({ usable, content }: { usable: string; content: string }): void {
  window.timings = { usableAt: 0, contentAt: 0, longestTask: 0 }
  new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries()) {
      window.timings.longestTask = Math.max(window.timings.longestTask, duration)
    }
  }).observe({ type: 'longtask', buffered: true })
  new MutationObserver(() => {
    const { timings } = window
    if (timings.usableAt === 0 && document.querySelector(usable)) {
      timings.usableAt = performance.now()
      console.debug('usable')
    }
    if (timings.contentAt === 0 && document.querySelector(content)) {
      timings.contentAt = performance.now()
      console.debug('content')
    }
  }).observe(document, { childList: true, subtree: true })
}

async function countBytes(
  session: CDPSession,
): Promise<Pick<Load, 'wireKilobytes' | 'scriptKilobytes'>> {
  const scripts = new Set<string>()
  const bytes = { wireKilobytes: 0, scriptKilobytes: 0 }
  session.on('Network.responseReceived', ({ requestId, type }) => {
    if (type === 'Script') scripts.add(requestId)
  })
  session.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    bytes.wireKilobytes += encodedDataLength / 1024
    if (scripts.has(requestId)) bytes.scriptKilobytes += encodedDataLength / 1024
  })
  await session.send('Network.enable')
  return bytes
}

async function openSlowly(
  context: BrowserContext,
  { usable, content = usable }: Pick<Place, 'usable' | 'content'>,
) {
  const page = await context.newPage()
  await page.addInitScript(watch, { usable, content })
  const session = await context.newCDPSession(page)
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  return { page, session, bytes: await countBytes(session) }
}

/** Clears caches and stored data except the session. */
export async function clearCache(context: BrowserContext, { url }: Place): Promise<void> {
  const page = await context.newPage()
  const session = await context.newCDPSession(page)
  await session.send('Network.clearBrowserCache')
  await session.send('Storage.clearDataForOrigin', {
    origin: new URL(url).origin,
    storageTypes: 'service_workers,cache_storage',
  })
  await page.close()
}

export async function measureLoad(
  context: BrowserContext,
  { url, ...parts }: Omit<Place, 'walk'>,
): Promise<Load> {
  const { page, bytes } = await openSlowly(context, parts)
  // Console messages instead of a selector query: for that, Playwright injects a script that takes the
  // page longer than most of its own.
  const isThere = (mark: string) =>
    page.waitForEvent('console', (message) => message.text() === mark)
  const [isUsable, hasContent] = [isThere('usable'), isThere('content')]
  await page.goto(url, { waitUntil: 'commit' })
  await isUsable
  const loaded = { ...bytes }
  await hasContent
  await page.waitForLoadState('networkidle')
  const { usableAt, contentAt, longestTask } = await page.evaluate(() => window.timings)
  await page.close()
  return { ...loaded, usableMilliseconds: usableAt, contentMilliseconds: contentAt, longestTask }
}

const goAndWait = (page: Page, delta: number): Promise<void> =>
  page.evaluate(
    (steps) =>
      new Promise<void>((resolve) => {
        window.addEventListener('popstate', () => requestAnimationFrame(() => resolve()), {
          once: true,
        })
        history.go(steps)
      }),
    delta,
  )

/** The memory growth in megabytes after a hundred navigations back and forth. */
export async function measureMemory(
  context: BrowserContext,
  { usable, walk }: Place,
): Promise<number> {
  const { page, session } = await openSlowly(context, { usable })
  await session.send('Emulation.setCPUThrottlingRate', { rate: 1 })
  await page.goto(walk.url)
  await page.locator(usable).first().waitFor()
  await page.locator(walk.link).first().click()
  await page.waitForURL(({ href }) => href !== walk.url)
  for (let count = 0; count < NAVIGATIONS; count += 1) {
    await goAndWait(page, count % 2 === 0 ? -1 : 1)
  }
  await session.send('HeapProfiler.collectGarbage')
  const { usedSize } = await session.send('Runtime.getHeapUsage')
  await page.close()
  return usedSize / 1024 / 1024
}
