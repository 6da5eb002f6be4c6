import { getNativeMedia, type NativeUploadEvent } from '../../nativeMedia'
import { findKeptFile, keepEnd } from '../keptFiles'

const followers = new Map<string, (event: NativeUploadEvent) => void>()
let listening: Promise<void> | undefined

/** Stores the upload's final event on the device, and then tells the native shell to forget it. */
async function settle(event: NativeUploadEvent, eventId: string): Promise<void> {
  try {
    await keepEnd(event)
    await getNativeMedia().uploader.acknowledgeEvent({ eventId })
  } catch {
    // The shell keeps the event, and returns it among the missed ones later.
  }
}

async function receive(event: NativeUploadEvent): Promise<void> {
  if (event.eventId) await settle(event, event.eventId)
  followers.get(event.id)?.(event)
}

async function receiveMissed(): Promise<void> {
  const { events } = await getNativeMedia().uploader.getPendingEvents()
  await Promise.all(events.map(receive))
}

/** A page in the background misses events, so they are fetched on its return. */
const receiveOnReturn = (): void => {
  if (!document.hidden) receiveMissed().catch(() => undefined) // the next return tries again
}

async function listen(): Promise<void> {
  await getNativeMedia().uploader.addListener('events', (event) => void receive(event))
  document.addEventListener('visibilitychange', receiveOnReturn)
  await receiveMissed()
}

/** Listens until the page is closed. After a failure, the next call tries again. */
export function receiveNativeUploads(): Promise<void> {
  listening ??= listen().catch((error) => {
    listening = undefined
    throw error
  })
  return listening
}

/** Returns the function that removes the listener. */
export function subscribeUpload(
  id: string,
  follow: (event: NativeUploadEvent) => void,
): () => void {
  followers.set(id, follow)
  return () => void followers.delete(id)
}

/** Sends the stored final event to listeners that were added later. */
export async function repeatEnd(stagedId: string): Promise<void> {
  const end = (await findKeptFile(stagedId))?.upload?.end
  if (end) followers.get(end.id)?.(end)
}
