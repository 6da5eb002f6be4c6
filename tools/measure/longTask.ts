import type { Page } from '@playwright/test'

/** The tasks of over 50 ms, from which on people notice them: the longest one, and all together. */
async function watchTasks(page: Page, work: () => Promise<unknown>) {
  const watching = await page.evaluateHandle(() => {
    const watch = { longest: 0, total: 0 }
    new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) {
        watch.longest = Math.max(watch.longest, duration)
        watch.total += duration
      }
    }).observe({ type: 'longtask' })
    return watch
  })
  await work()
  await page.waitForTimeout(500)
  return watching.evaluate(({ longest, total }) => ({ longest, total }))
}

/** The longest task in milliseconds; 0 if none is noticed. */
export const findLongTask = async (page: Page, work: () => Promise<unknown>): Promise<number> =>
  (await watchTasks(page, work)).longest

/** The milliseconds in which the page didn't answer, though perhaps in many tasks. */
export const findFrozenTime = async (page: Page, work: () => Promise<unknown>): Promise<number> =>
  (await watchTasks(page, work)).total
