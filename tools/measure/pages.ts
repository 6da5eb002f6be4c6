/*
 * Loads a set of pages repeatedly with an empty and a full cache, reduces the loads to medians and
 * prints them in relation to a bare page. Each visit keeps one browser context for the whole run,
 * so its sign-in and its cache last from one load to the next. Memory is measured after the timed
 * rounds, and only then is the context closed.
 */
import type { Browser, BrowserContext } from '@playwright/test'

import { clearCache, measureLoad, measureMemory, type Load, type Place } from './load'

const ROUNDS = 5

interface Visit {
  name: string
  place: Place
  /** Prepares the context, e.g. by signing in. */
  begin?: (context: BrowserContext) => Promise<void>
}

export interface Figures {
  name: string
  cold: Load
  warm: Load
  memory: number
}

/**
 * Sorts a copy, so the caller's array keeps its order. Five values give the third; an even count
 * gives the upper of the two middle ones, and an empty array gives 0.
 */
export const findMedian = (values: number[]): number =>
  values.toSorted((one, other) => one - other)[Math.floor(values.length / 2)] ?? 0

/**
 * Each field gets its own median, so the result can combine figures from different loads.
 */
const findMedians = (loads: Load[]): Load => ({
  wireKilobytes: findMedian(loads.map((load) => load.wireKilobytes)),
  scriptKilobytes: findMedian(loads.map((load) => load.scriptKilobytes)),
  usableMilliseconds: findMedian(loads.map((load) => load.usableMilliseconds)),
  contentMilliseconds: findMedian(loads.map((load) => load.contentMilliseconds)),
  longestTask: findMedian(loads.map((load) => load.longestTask)),
})

/**
 * Loads each page once as a warm-up and then all pages in turn, so that other load on the machine affects
 * all of them equally.
 */
export async function measurePages(browser: Browser, visits: Visit[]): Promise<Figures[]> {
  // The contexts are prepared at the same time, but the loads below run one by one, since they
  // would otherwise compete for the processor.
  const pages = await Promise.all(
    visits.map(async ({ begin, ...visit }) => {
      const context = await browser.newContext({ locale: 'ru-RU' })
      await begin?.(context)
      return { ...visit, context, cold: [] as Load[], warm: [] as Load[] }
    }),
  )
  for (const { context, place } of pages) await measureLoad(context, place)
  for (let round = 0; round < ROUNDS; round += 1) {
    for (const { context, place, cold, warm } of pages) {
      // The order matters: clearing makes the next load a cold one, and that load fills the cache
      // for the warm one. The sign-in survives the clearing.
      await clearCache(context, place)
      cold.push(await measureLoad(context, place))
      warm.push(await measureLoad(context, place))
    }
  }
  const figures: Figures[] = []
  for (const { name, context, place, cold, warm } of pages) {
    const memory = await measureMemory(context, place)
    figures.push({ name, cold: findMedians(cold), warm: findMedians(warm), memory })
    await context.close()
  }
  return figures
}

/**
 * The type demands a title for each field of `Load`, and the order here is that of the printed
 * columns.
 */
const COLUMNS: Record<keyof Load, string> = {
  wireKilobytes: 'all files, KB',
  scriptKilobytes: 'scripts, KB',
  usableMilliseconds: 'usable after, ms',
  contentMilliseconds: 'content after, ms',
  longestTask: 'longest task, ms',
}

/**
 * Values below 10 keep one decimal. The ratio uses the unrounded values: 12.34 against 8 gives "12
 * (×1.54)". A base of 0 gives no ratio, which avoids a division by zero.
 */
const show = (value: number, base: number): string =>
  value.toFixed(value < 10 ? 1 : 0) + (base > 0 ? ` (×${(value / base).toFixed(2)})` : '')

export function printPages(figures: Figures[], bare: Figures): void {
  console.info(`
Loading pages: medians of ${ROUNDS} loads, with the processor slowed four times.
"First visit" has an empty cache, "next visit" a full one; people stay signed in.
Content is the first check-in that waits on "/", and the button that starts today's training on "/c".
(×…) compares with the bare page, which only starts the libraries.`)
  // Makes two rows of each page and compares cold with cold and warm with warm. Memory is measured
  // once per page, so only the second row shows it.
  const rows = figures.flatMap((page) =>
    (['cold', 'warm'] as const).map((kind) => ({
      page: `${page.name}, ${kind === 'cold' ? 'first visit' : 'next visit'}`,
      ...Object.fromEntries(
        Object.entries(COLUMNS).map(([key, title]) => {
          const column = key as keyof Load
          return [title, show(page[kind][column], bare[kind][column])]
        }),
      ),
      'memory, MB': kind === 'warm' ? show(page.memory, bare.memory) : '',
    })),
  )
  console.table(rows)
}
