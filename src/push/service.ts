import { ref } from 'vue'

import { getAppConfig, getAppConfigSource, reloadAppConfig, type AppConfig } from '@/core/config'
import { isNative } from '@/core/platform'
import { deviceValues } from '@/core/webStorage'

/**
 * Pushes reach browsers by the vendor's messaging client or, in local installations, by an event stream of
 * the service. The stream can't wake a browser: an open page has to listen to it.
 */

/** Makes values read from the configuration reactive. */
const reads = ref(0)

/** Reloads the configuration if only the built-in one is known, which has no push settings. */
async function readPushConfig(): Promise<Pick<AppConfig, 'firebase' | 'pushStreamUrl'>> {
  if (getAppConfigSource() === 'fallback') await reloadAppConfig()
  reads.value += 1
  return getAppConfig()
}

/** Whether pushes are configured. Assumed to be until the server's configuration is loaded. */
export function isPushOffered(): boolean {
  void reads.value
  const source = getAppConfigSource()
  if (source !== 'server') return source === 'fallback'
  const { firebase, pushStreamUrl } = getAppConfig()
  return Boolean(firebase ?? pushStreamUrl)
}

const loadClient = () => import('./messagingClient')

/** False if pushes use the vendor's messaging client and this browser doesn't support it. */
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

/** Returns the push token, the same one until it is dropped. Needs the notification permission. */
export async function getPushToken(worker: ServiceWorkerRegistration): Promise<string> {
  const { firebase, pushStreamUrl } = await readPushConfig()
  if (firebase) return (await loadClient()).getMessagingToken(firebase, worker)
  if (pushStreamUrl) return getStreamAddress(pushStreamUrl)
  throw new Error('Nobody sends pushes here')
}

/** Drops the stream's address. The messaging client's token ends with its worker. */
export const dropPushToken = (): void => deviceValues.remove(STREAM_KEY)

/**
 * Listens to the event stream until the returned function is called. Does nothing for tokens of the
 * messaging client, whose pushes are delivered to the push worker.
 */
export function listenToPushes(token: string, onPush: (push: string) => void): () => void {
  if (!token.startsWith('/')) return () => undefined
  const stream = new EventSource(token)
  stream.addEventListener('message', ({ data }: MessageEvent<string>) => onPush(data))
  return () => stream.close()
}
