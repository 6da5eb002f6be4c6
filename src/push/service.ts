import { ref } from 'vue'

import { getAppConfig, getAppConfigSource, reloadAppConfig, type AppConfig } from '@/core/config'
import { isNative } from '@/core/platform'
import { deviceValues } from '@/core/webStorage'

/**
 * Whoever brings pushes to this browser: the vendor's messaging client, or the local service. That one
 * can wake no browser and sends to an address at which a page listens.
 */

/** Lets computed values follow the configuration. */
const reads = ref(0)

/** What is built in, with which many pages begin, knows of no pushes. */
async function readPushConfig(): Promise<Pick<AppConfig, 'firebase' | 'pushStreamUrl'>> {
  if (getAppConfigSource() === 'fallback') await reloadAppConfig()
  reads.value += 1
  return getAppConfig()
}

/** As long as the server has not said otherwise. */
export function isPushOffered(): boolean {
  void reads.value
  const source = getAppConfigSource()
  if (source !== 'server') return source === 'fallback'
  const { firebase, pushStreamUrl } = getAppConfig()
  return Boolean(firebase ?? pushStreamUrl)
}

const loadClient = () => import('./messagingClient')

/** Whether this browser can do all that the messaging client needs. */
export async function isPushPossible(): Promise<boolean> {
  if (isNative()) return true
  const { firebase } = await readPushConfig()
  return !firebase || (await loadClient()).isSupported()
}

const STREAM_KEY = 'palvano-push-stream'

function getStreamAddress(streamsUrl: string): string {
  const known = deviceValues.read(STREAM_KEY)
  if (known) return known
  const address = `${streamsUrl}/${crypto.randomUUID()}`
  deviceValues.write(STREAM_KEY, address)
  return address
}

/** Where the device is reached, the same until it is dropped. The permission has to be there. */
export async function getPushToken(worker: ServiceWorkerRegistration): Promise<string> {
  const { firebase, pushStreamUrl } = await readPushConfig()
  if (firebase) return (await loadClient()).getMessagingToken(firebase, worker)
  if (pushStreamUrl) return getStreamAddress(pushStreamUrl)
  throw new Error('Nobody sends pushes here')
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
