import { useConnectivity } from '@/core/connectivity'

/** Loads a module and calls `start`; without a connection, as soon as there is one. */
export async function startWhenLoaded<Module>(
  load: () => Promise<Module>,
  start: (module: Module) => void,
): Promise<void> {
  const module = await load().catch(() => null)
  if (module) return start(module)
  const stopWaiting = useConnectivity().onReconnect(() => {
    stopWaiting()
    void startWhenLoaded(load, start)
  })
}
