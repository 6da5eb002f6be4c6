import { useConnectivity } from '@/core/connectivity'

/** For what is not part of the first script. Without a connection it starts once that is back. */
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
