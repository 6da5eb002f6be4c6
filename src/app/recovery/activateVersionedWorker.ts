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
    () => undefined, // workers are forbidden, or there is no connection
  )
}

/** Checks the worker's own build id too: the server may have delivered another release under that URL. */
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
 * Activates the worker of a release, registered under that release's URL, which the browser then uses for
 * update checks. If that fails, the already waiting worker is activated.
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

/** Waits until the release's worker controls this page; after activation it claims all open pages. */
export async function waitForController(
  container: ServiceWorkerContainer,
  buildId: string,
): Promise<boolean> {
  const look = async (): Promise<true | undefined> =>
    (await readWorkerBuildId(container.controller)) === buildId || undefined
  return (await poll(look, OPERATION_TIME)) ?? false
}
