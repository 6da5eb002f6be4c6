import type { Page } from '@playwright/test'

/** The longest task over 50 ms, which is what people feel; 0 when there was none. */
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
