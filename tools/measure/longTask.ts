import type { Page } from '@playwright/test'

/** The longest task in milliseconds; 0 if none took over 50 ms, from which on people notice it. */
export async function findLongTask(page: Page, work: () => Promise<unknown>): Promise<number> {
  const watching = await page.evaluateHandle(() => {
    const watch = { longest: 0 }
    new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries())
        watch.longest = Math.max(watch.longest, duration)
    }).observe({ type: 'longtask' })
    return watch
  })
  await work()
  await page.waitForTimeout(500)
  return watching.evaluate(({ longest }) => longest)
}
