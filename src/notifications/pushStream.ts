import { listenToPushes } from '@/push/service'
import { findPushWorker } from '@/push/worker'

import { STREAMED_PUSH } from './worker/messages'

async function passOn(push: string): Promise<void> {
  const worker = await findPushWorker()
  // oxlint-disable-next-line unicorn/require-post-message-target-origin -- a worker has none
  worker?.postMessage({ type: STREAMED_PUSH, push: JSON.parse(push) })
}

/**
 * Where no push service is there to wake the worker, an open page brings it what the service sends.
 * One tab of the browser holds the stream; when it goes, the next one does.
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
