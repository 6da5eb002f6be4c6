import { isRecord } from '@/core/isRecord'

import {
  FOREGROUND_PUSH_CLAIMED,
  FOREGROUND_PUSH_COMMIT,
  FOREGROUND_PUSH_DELIVERED,
  FOREGROUND_PUSH_MESSAGE,
  FOREGROUND_PUSH_PROBE,
  FOREGROUND_PUSH_READY,
  FOREGROUND_PUSH_REJECTED,
  OPEN_PATH,
  PUSH_ARRIVED,
} from './worker/messages'
import { readPushData, type PushData } from './worker/push'

export const FOREGROUND_PUSH_CLAIM_TIMEOUT_MS = 2000
const MOST_REMEMBERED = 100

export interface PushPayload {
  title: string
  body: string
  data: PushData
}

interface PushConsumer {
  /** The person whose pushes this page may show; null while it may show none. */
  getOwnerId: () => string | null
  /** Resolves to true if this page showed the push; otherwise the worker shows it. */
  show: (push: PushPayload) => boolean | Promise<boolean>
  /** Reloads data that the push says has changed. */
  refresh: (data: PushData) => void
  open: (path: string) => unknown
}

const readPayload = (payload: Record<string, unknown>): PushPayload => ({
  title: String(payload.title ?? ''),
  body: String(payload.body ?? ''),
  data: readPushData(payload.data),
})

/** The page's side of the protocol with the push worker (see `worker/messages.ts`). */
export function listenToPushWorker(consumer: PushConsumer): void {
  /** Deliveries by push id, so that a repeated push is shown only once. */
  const deliveries = new Map<string, Promise<boolean>>()

  async function showOnce(messageId: string, push: PushPayload): Promise<boolean> {
    const delivery = deliveries.get(messageId) ?? (async () => consumer.show(push))()
    deliveries.set(messageId, delivery)
    const isShown = await delivery.catch(() => false)
    if (!isShown) deliveries.delete(messageId)
    const [oldest] = deliveries.keys()
    if (deliveries.size > MOST_REMEMBERED && oldest !== undefined) deliveries.delete(oldest)
    return isShown
  }

  /**
   * Claims the push and shows it only after the worker's "commit": until then the worker may show it
   * itself.
   */
  function claim(messageId: string, push: PushPayload, port: MessagePort): void {
    const ownerId = consumer.getOwnerId()
    const timer = setTimeout(() => port.close(), FOREGROUND_PUSH_CLAIM_TIMEOUT_MS)

    async function commit(): Promise<void> {
      clearTimeout(timer)
      const isOwn = consumer.getOwnerId() === ownerId
      const isShown = isOwn && (await showOnce(messageId, push))
      port.postMessage({
        type: isShown ? FOREGROUND_PUSH_DELIVERED : FOREGROUND_PUSH_REJECTED,
        messageId,
      })
      port.close()
    }

    port.addEventListener('message', ({ data }) => {
      const isCommit = isRecord(data) && data.type === FOREGROUND_PUSH_COMMIT
      if (isCommit && data.messageId === messageId) void commit()
    })
    port.start()
    port.postMessage({ type: FOREGROUND_PUSH_CLAIMED, messageId })
  }

  function answer({ data: message, ports: [port] }: MessageEvent<unknown>): void {
    if (!isRecord(message) || consumer.getOwnerId() === null) return
    const { type, messageId, payload } = message
    if (type === FOREGROUND_PUSH_PROBE) {
      port?.postMessage({ type: FOREGROUND_PUSH_READY })
      port?.close()
    } else if (type === FOREGROUND_PUSH_MESSAGE) {
      if (port && typeof messageId === 'string' && isRecord(payload)) {
        claim(messageId, readPayload(payload), port)
      }
    } else if (type === PUSH_ARRIVED) {
      consumer.refresh(readPushData(message.data))
    } else if (type === OPEN_PATH && typeof message.path === 'string') {
      consumer.open(message.path)
    }
  }
  navigator.serviceWorker?.addEventListener('message', answer)
}
