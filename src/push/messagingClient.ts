import { getApps, initializeApp } from '@firebase/app'
import { getMessaging, getToken } from '@firebase/messaging'

import type { FirebaseWebConfig } from '@/core/config'

export { isSupported } from '@firebase/messaging'

/** The messaging client caches the token and gets a new one after the subscription has ended. */
export function getMessagingToken(
  { vapidKey, ...options }: FirebaseWebConfig,
  serviceWorkerRegistration: ServiceWorkerRegistration,
): Promise<string> {
  const messaging = getMessaging(getApps()[0] ?? initializeApp(options))
  return getToken(messaging, { vapidKey, serviceWorkerRegistration })
}
