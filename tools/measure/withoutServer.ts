import type { BrowserContext } from '@playwright/test'

import type { OwnService } from '../../journeys/support/ownService'
import { measureLoad } from './load'
import type { Measurement } from './outbox'
import { findMedian } from './pages'

const ROUNDS = 7

/** The context must be signed in as a client. The service is restarted at the end. */
export async function measureWithoutServer(
  context: BrowserContext,
  service: OwnService,
): Promise<Measurement[]> {
  const place = { url: `${service.origin}/c`, usable: 'main h1' }
  const page = await context.newPage()
  await page.goto(place.url)
  await page.evaluate(() => navigator.serviceWorker.ready.then(() => undefined))
  await page.waitForLoadState('networkidle')
  await page.close()

  const served: number[] = []
  const alone: number[] = []
  for (let round = 0; round < ROUNDS; round += 1) {
    await service.restart('SIGTERM')
    await measureLoad(context, place) // a warm-up, since a service that has just started is slow
    served.push((await measureLoad(context, place)).usableMilliseconds)
    await service.end()
    alone.push((await measureLoad(context, place)).usableMilliseconds)
  }
  await service.restart('SIGTERM')
  return [
    { name: '"/c" is usable after, ms', value: findMedian(served) },
    { name: 'the same without a server', value: findMedian(alone) },
  ]
}
