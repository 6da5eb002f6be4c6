import { isRecord } from '@/core/isRecord'

import {
  FOREGROUND_PUSH_CLAIMED,
  FOREGROUND_PUSH_COMMIT,
  FOREGROUND_PUSH_DELIVERED,
  FOREGROUND_PUSH_MESSAGE,
  FOREGROUND_PUSH_PROBE,
  FOREGROUND_PUSH_READY,
  FOREGROUND_PUSH_REJECTED,
} from './messages'
import type { Push } from './push'
import { worker } from './scope'

/** Pages in the foreground reply within this time. */
export const FOREGROUND_PROBE_TIMEOUT_MS = 250
export const FOREGROUND_DELIVERY_RESULT_TIMEOUT_MS = 2000

/** All open pages, the focused one first. `includeUncontrolled`, since this worker controls no pages. */
export async function listPages(): Promise<WindowClient[]> {
  const pages = await worker.clients.matchAll({ type: 'window', includeUncontrolled: true })
  return [...pages].sort((a, b) => Number(b.focused) - Number(a.focused))
}

export function tellPage(page: WindowClient, message: object): void {
  // oxlint-disable-next-line unicorn/require-post-message-target-origin -- only for windows, not clients
  page.postMessage(message)
}

async function isReady(page: WindowClient, patience: number): Promise<boolean> {
  const { port1, port2 } = new MessageChannel()
  const answer = new Promise<boolean>((resolve) => {
    port1.addEventListener('message', ({ data }) =>
      resolve(isRecord(data) && data.type === FOREGROUND_PUSH_READY),
    )
    port1.start()
    setTimeout(resolve, patience, false)
    page.postMessage({ type: FOREGROUND_PUSH_PROBE }, [port2])
  })
  return answer.catch(() => false).finally(() => port1.close())
}

/** Asks all pages in parallel and returns the first in order that is ready. */
export async function findReadyPage(
  pages: readonly WindowClient[],
  patience: number,
): Promise<WindowClient | undefined> {
  const answers = pages.map((page) => isReady(page, patience))
  for (const [index, answer] of answers.entries()) {
    // oxlint-disable-next-line no-await-in-loop -- the requests run in parallel already
    if (await answer) return pages[index]
  }
  return undefined
}

/** Resolves to true if the page shows the push. A missing answer after the "commit" counts as shown. */
export async function handOver(page: WindowClient, push: Push): Promise<boolean> {
  const { messageId, title, body, data } = push
  const { port1, port2 } = new MessageChannel()
  let timer: ReturnType<typeof setTimeout> | undefined
  const result = new Promise<boolean>((resolve) => {
    let isCommitted = false
    timer = setTimeout(resolve, FOREGROUND_PROBE_TIMEOUT_MS, false)

    function commit(): void {
      isCommitted = true
      clearTimeout(timer)
      timer = setTimeout(resolve, FOREGROUND_DELIVERY_RESULT_TIMEOUT_MS, true)
      port1.postMessage({ type: FOREGROUND_PUSH_COMMIT, messageId })
    }

    port1.addEventListener('message', ({ data: answer }) => {
      if (!isRecord(answer) || answer.messageId !== messageId) return
      if (!isCommitted && answer.type === FOREGROUND_PUSH_CLAIMED) commit()
      else if (isCommitted && answer.type === FOREGROUND_PUSH_DELIVERED) resolve(true)
      else if (isCommitted && answer.type === FOREGROUND_PUSH_REJECTED) resolve(false)
    })
    port1.start()
    const message = { type: FOREGROUND_PUSH_MESSAGE, messageId, payload: { title, body, data } }
    page.postMessage(message, [port2])
  })
  return result
    .catch(() => false)
    .finally(() => {
      clearTimeout(timer)
      port1.close()
    })
}
