import { withTimeout } from '@/core/timeout'

import {
  isVersionedWorkerFor,
  poll,
  readWorkerBuildId,
  requestSkipWaiting,
  versionedWorkerUrl,
} from './workers'

export const OPERATION_TIME = 10_000
const INSTALLATION_TIME = 8000

export async function registerWorker(
  container: ServiceWorkerContainer,
  buildId: string,
): Promise<ServiceWorkerRegistration | undefined> {
  const registering = container.register(versionedWorkerUrl(buildId), {
    scope: '/',
    updateViaCache: 'none',
  })
  return withTimeout(registering, OPERATION_TIME, 'The worker is not registered').catch(
    () => undefined, // the browser forbids it, or has no connection
  )
}

/** Its address alone doesn't tell: the server may have answered it with another release. */
async function findWorker(
  { active, waiting }: ServiceWorkerRegistration,
  buildId: string,
): Promise<ServiceWorker | undefined> {
  for (const worker of [active, waiting]) {
    const isNamed = isVersionedWorkerFor(worker, buildId)
    if (isNamed && (await readWorkerBuildId(worker)) === buildId) return worker
  }
  return undefined
}

/**
 * Puts the worker of a release to work, under the address of that release: the browser then asks for
 * its successors there. Where that fails, the one that waits already has to do.
 */
export async function activateVersionedWorker(
  container: ServiceWorkerContainer,
  waiting: ServiceWorker,
  buildId: string,
): Promise<boolean> {
  const registration = await registerWorker(container, buildId)
  const worker =
    registration && (await poll(() => findWorker(registration, buildId), INSTALLATION_TIME))
  if (worker) return worker.state === 'installed' ? requestSkipWaiting(worker) : true
  return (await readWorkerBuildId(waiting)) === buildId && requestSkipWaiting(waiting)
}

/** It takes over the open pages by itself. */
export async function waitForController(
  container: ServiceWorkerContainer,
  buildId: string,
): Promise<boolean> {
  const look = async (): Promise<true | undefined> =>
    (await readWorkerBuildId(container.controller)) === buildId || undefined
  return (await poll(look, OPERATION_TIME)) ?? false
}
