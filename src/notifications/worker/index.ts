import { isRecord } from '@/core/isRecord'

import { STREAMED_PUSH } from './messages'
import { openNotification } from './openNotification'
import { worker } from './scope'
import { showPush } from './showPush'

/**
 * Tells people what the service sends them, also while no page of the application is open. Pages
 * neither pass through this worker nor are kept by it.
 */

function readJson(data: PushMessageData | null): unknown {
  try {
    return data?.json()
  } catch {
    return null // nothing that this application was sent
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
