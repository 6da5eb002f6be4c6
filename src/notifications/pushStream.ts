import { listenToPushes } from '@/push/service'
import { findPushWorker } from '@/push/worker'

import { STREAMED_PUSH } from './worker/messages'

async function passOn(push: string): Promise<void> {
  const worker = await findPushWorker()
  // oxlint-disable-next-line unicorn/require-post-message-target-origin -- workers have no such parameter
  worker?.postMessage({ type: STREAMED_PUSH, push: JSON.parse(push) })
}

/**
 * For local installations without a push vendor: receives pushes by an event stream and forwards them to
 * the push worker. One tab holds the stream; when it is closed, another one takes over.
 */
export async function holdPushStream(address: string, end: AbortSignal): Promise<void> {
  await navigator.locks.request(`push stream ${address}`, { signal: end }, async () => {
    const close = listenToPushes(address, (push) => {
      passOn(push).catch((error: unknown) => console.warn('[push] delivery failed:', error))
    })
    await new Promise((resolve) => end.addEventListener('abort', resolve))
    close()
  })
}
