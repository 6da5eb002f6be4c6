import { Hono } from 'hono'
import { streamSSE, type SSEStreamingApi } from 'hono/streaming'

/** Plays the push services of the browsers: a device listens at an address that only it knows. */
export const STREAMS_PATH = '/_push'

const RETRY = 1000

const streams = new Map<string, SSEStreamingApi>()

export const pushStreams = new Hono()

pushStreams.get('/:device', (context) =>
  streamSSE(context, async (stream) => {
    const address = context.req.path
    streams.set(address, stream)
    await stream.write(`retry: ${RETRY}\n\n`)
    await new Promise<void>((resolve) => stream.onAbort(resolve))
    if (streams.get(address) === stream) streams.delete(address)
  }),
)

export const isListening = (address: string): boolean => streams.has(address)

export async function sendPush(address: string, push: Record<string, string>): Promise<void> {
  await streams.get(address)?.writeSSE({ data: JSON.stringify(push) })
}
