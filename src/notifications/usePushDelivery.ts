import { useEventListener } from '@vueuse/core'
import { computed, watch } from 'vue'

import { isRecord } from '@/core/isRecord'

import { findPushRegistration } from './pushRegistration'
import { startPushWorker } from './pushWorker'
import { renewRegistration } from './registerDevice'

/** What the rest timer is told of a push; it answers by setting `delivery`. */
export interface RestTimerCompletedDetail {
  timerId: string
  revision?: number
  /** Whether people have heard of it on this page. */
  delivery?: Promise<boolean>
}

async function passOn(push: string): Promise<void> {
  const worker = await startPushWorker()
  // oxlint-disable-next-line unicorn/require-post-message-target-origin -- a worker has none
  worker.postMessage({ type: 'palvano:push', push: JSON.parse(push) })
}

const warn = (error: unknown): void => console.warn('[push] delivery failed:', error)

/** One tab of the browser holds the stream; when it goes, the next one does. */
async function holdStream(ownerId: string, address: string, end: AbortSignal): Promise<void> {
  await navigator.locks.request(`push stream ${address}`, { signal: end }, async () => {
    const stream = new EventSource(address)
    stream.addEventListener('open', () => void renewRegistration(ownerId).catch(warn))
    stream.addEventListener('message', ({ data }) => void passOn(data).catch(warn))
    await new Promise((resolve) => end.addEventListener('abort', resolve))
    stream.close()
  })
}

async function deliver(push: Record<string, unknown>): Promise<boolean> {
  if (push.kind !== 'restTimerCompleted') return false
  const detail: RestTimerCompletedDetail = {
    timerId: String(push.timerId),
    revision: Number(push.revision) || undefined,
  }
  window.dispatchEvent(new CustomEvent('palvano:rest-timer-completed', { detail }))
  return (await detail.delivery) ?? false
}

/** Brings this person's pushes to the push worker, and answers when it asks the page first. */
export function usePushDelivery(
  getOwnerId: () => string | null,
  open: (path: string) => unknown,
): void {
  const device = computed(() => findPushRegistration(getOwnerId()))

  watch(
    () => device.value?.token,
    (address, _, onCleanup) => {
      if (!address || !device.value) return
      const end = new AbortController()
      onCleanup(() => end.abort())
      holdStream(device.value.ownerId, address, end.signal).catch((error: unknown) => {
        if (!end.signal.aborted) warn(error)
      })
    },
    { immediate: true },
  )

  async function answer({ data, ports: [port] }: MessageEvent<unknown>): Promise<void> {
    if (!port || !device.value || !isRecord(data)) return
    if (data.type === 'palvano:foreground-push' && isRecord(data.push)) {
      port.postMessage(await deliver(data.push).catch(() => false))
    } else if (data.type === 'palvano:open-path' && typeof data.path === 'string') {
      port.postMessage(true)
      open(data.path)
    }
  }
  if ('serviceWorker' in navigator) useEventListener(navigator.serviceWorker, 'message', answer)
}
