import { isRecord } from '@/core/isRecord'

import { STREAMED_PUSH } from './messages'
import { openNotification } from './openNotification'
import { worker } from './scope'
import { showPush } from './showPush'

/**
 * The push worker: shows notifications, also while no page is open. It doesn't handle page requests; the
 * worker of the application's files does that.
 */

function readJson(data: PushMessageData | null): unknown {
  try {
    return data?.json()
  } catch {
    return null // no valid push of this application
  }
}

worker.addEventListener('push', (event) => {
  event.stopImmediatePropagation()
  event.waitUntil(showPush(readJson(event.data)))
})

worker.addEventListener('message', (event) => {
  const { data } = event
  if (isRecord(data) && data.type === STREAMED_PUSH) event.waitUntil(showPush(data.push))
})

worker.addEventListener('notificationclick', (event) => {
  event.notification.close()
  event.waitUntil(openNotification(event.notification.data))
})

worker.addEventListener('install', () => void worker.skipWaiting())
worker.addEventListener('activate', (event) => event.waitUntil(worker.clients.claim()))
