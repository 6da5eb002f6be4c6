import { getApps, initializeApp } from '@firebase/app'
import { getMessaging, getToken } from '@firebase/messaging'

import type { FirebaseWebConfig } from '@/core/config'

export { isSupported } from '@firebase/messaging'

/** A token dies with the browser's subscription; the client then fetches a new one by itself. */
export function getMessagingToken(
  { vapidKey, ...options }: FirebaseWebConfig,
  serviceWorkerRegistration: ServiceWorkerRegistration,
): Promise<string> {
  const messaging = getMessaging(getApps()[0] ?? initializeApp(options))
  return getToken(messaging, { vapidKey, serviceWorkerRegistration })
}
