/*
 * Delivers pushes as server-sent events. A device's open stream is kept under its request path,
 * which must equal the address given to sendPush. Without a stream, the push waits until the
 * device connects or its time runs out. Both maps live in memory and are lost on a restart.
 */
import { randomUUID } from 'node:crypto'

import { Hono } from 'hono'
import { streamSSE, type SSEStreamingApi } from 'hono/streaming'

/** Replaces the browsers' push services: each device listens at a secret address. */
export const STREAMS_PATH = '/_push'

const RETRY = 1000
/** Pushes are kept for so many milliseconds, in case the page is being reloaded. */
const LIFE = 60_000

/** The body of a push. */
export interface PushMessage {
  data: Readonly<Record<string, string>>
}

const streams = new Map<string, SSEStreamingApi>()
const waiting = new Map<string, { data: string; until: number }[]>()

async function sendWaiting(address: string, stream: SSEStreamingApi): Promise<void> {
  const pushes = waiting.get(address) ?? []
  // Cleared before the first write, so that another connection can't send the same pushes again.
  waiting.delete(address)
  for (const { data, until } of pushes) if (until > Date.now()) await stream.writeSSE({ data })
}

export const pushStreams = new Hono()

pushStreams.get('/:device', (context) =>
  streamSSE(context, async (stream) => {
    const address = context.req.path
    // Set before anything is awaited, so that new pushes go to the stream and not to the list
    // being emptied.
    streams.set(address, stream)
    await stream.write(`retry: ${RETRY}\n\n`)
    await sendWaiting(address, stream)
    // Keeps the stream open until the device disconnects.
    await new Promise<void>((resolve) => stream.onAbort(resolve))
    // After a reload, a newer stream may already hold this address and must stay.
    if (streams.get(address) === stream) streams.delete(address)
  }),
)

export const isListening = (address: string): boolean => streams.has(address)

export async function sendPush(address: string, message: PushMessage): Promise<void> {
  const data = JSON.stringify({ ...message, fcmMessageId: randomUUID() })
  const stream = streams.get(address)
  if (stream) return void (await stream.writeSSE({ data }))
  const pushes = waiting.get(address) ?? []
  waiting.set(address, [...pushes, { data, until: Date.now() + LIFE }])
}
