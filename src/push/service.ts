import { getAppConfig, getAppConfigSource } from '@/core/config'

/**
 * Whoever brings pushes to this browser: the vendor's messaging client, or the local service. That one
 * can wake no browser and sends to an address at which a page listens.
 */

export function isPushOffered(): boolean {
  if (getAppConfigSource() === null) return false
  const { firebase, pushStreamUrl } = getAppConfig()
  return Boolean(firebase ?? pushStreamUrl)
}

const loadClient = () => import('./messagingClient')

/** Whether this browser can do all that the messaging client needs. */
export async function isPushPossible(): Promise<boolean> {
  const { firebase } = getAppConfig()
  return !firebase || (await loadClient()).isSupported()
}

/** Where the device is reached: the known token as long as it holds. The permission has to be there. */
export async function getPushToken(
  worker: ServiceWorkerRegistration,
  known: string | undefined,
): Promise<string> {
  const { firebase, pushStreamUrl } = getAppConfig()
  if (firebase) return (await loadClient()).getMessagingToken(firebase, worker)
  if (known?.startsWith(`${pushStreamUrl}/`)) return known
  return `${pushStreamUrl}/${crypto.randomUUID()}`
}

/**
 * Listens where pushes come by way of a page, until the returned function is called. Those of the
 * messaging client reach the push worker by themselves: there is nothing to listen to.
 */
export function listenToPushes(token: string, onPush: (push: string) => void): () => void {
  if (!token.startsWith('/')) return () => undefined
  const stream = new EventSource(token)
  stream.addEventListener('message', ({ data }: MessageEvent<string>) => onPush(data))
  return () => stream.close()
}
