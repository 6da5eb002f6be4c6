import { isOffline, useConnectivity } from '@/core/connectivity'

import { recoverFromMissingModule } from './recovery/missingModule'

/** Failures before the page is loaded anew. */
const PATIENCE = 3

/** From a quarter of a second to a quarter of an hour, since each failure is reported. */
const getPause = (failures: number): number => 250 * 4 ** Math.min(failures, 6)

/** Resolves after a pause, or as soon as the connection is back. */
function waitForChance(failures: number): Promise<void> {
  return new Promise((resolve) => {
    const stopListening = useConnectivity().onReconnect(end)
    const timer = setTimeout(end, getPause(failures))
    function end(): void {
      clearTimeout(timer)
      stopListening()
      resolve()
    }
  })
}

/** Loads a module and calls `start`, with as many tries as it takes. */
export async function startWhenLoaded<Module>(
  load: () => Promise<Module>,
  start: (module: Module) => void,
): Promise<void> {
  let module: Module | undefined
  let failures = 0
  let hasRecovered = false
  while (!module) {
    try {
      // eslint-disable-next-line no-await-in-loop -- each try needs the outcome of the former
      module = await load()
    } catch (error) {
      if (failures >= PATIENCE && !hasRecovered && !isOffline()) {
        hasRecovered = true // once: without the module the page still works, and people may be busy
        recoverFromMissingModule(error, location.pathname + location.search)
      }
      // eslint-disable-next-line no-await-in-loop
      await waitForChance(failures)
      failures += 1
    }
  }
  start(module)
}
