import { getAppConfig, getAppConfigSource } from '@/core/config'
import { deviceValues } from '@/core/webStorage'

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

const STREAM_KEY = 'palvano-push-stream'

function getStreamAddress(streamsUrl: string | undefined): string {
  const known = deviceValues.read(STREAM_KEY)
  if (known) return known
  const address = `${streamsUrl}/${crypto.randomUUID()}`
  deviceValues.write(STREAM_KEY, address)
  return address
}

/** Where the device is reached, the same until it is dropped. The permission has to be there. */
export async function getPushToken(worker: ServiceWorkerRegistration): Promise<string> {
  const { firebase, pushStreamUrl } = getAppConfig()
  if (firebase) return (await loadClient()).getMessagingToken(firebase, worker)
  return getStreamAddress(pushStreamUrl)
}

/** The messaging client drops its own by itself, when the worker it was for has ended. */
export const dropPushToken = (): void => deviceValues.remove(STREAM_KEY)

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
