import { getNativeMedia, type NativeUploadEvent } from '../../nativeMedia'
import { findKeptFile, keepEnd } from '../keptFiles'

const followers = new Map<string, (event: NativeUploadEvent) => void>()
let listening: Promise<void> | undefined

/** Whoever keeps the file finds the end there, so the shell need not. */
async function settle(event: NativeUploadEvent, eventId: string): Promise<void> {
  try {
    await keepEnd(event)
    await getNativeMedia().uploader.acknowledgeEvent({ eventId })
  } catch {
    // The shell tells it again at the next start.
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

/** A page hears nothing while the phone is in the pocket. */
const receiveOnReturn = (): void => {
  if (!document.hidden) receiveMissed().catch(() => undefined) // the next return tries again
}

async function listen(): Promise<void> {
  await getNativeMedia().uploader.addListener('events', (event) => void receive(event))
  document.addEventListener('visibilitychange', receiveOnReturn)
  await receiveMissed()
}

/** For the life of the page. A failure counts until the next call. */
export function receiveNativeUploads(): Promise<void> {
  listening ??= listen().catch((error) => {
    listening = undefined
    throw error
  })
  return listening
}

/** Returns the function that ends it. */
export function subscribeUpload(
  id: string,
  follow: (event: NativeUploadEvent) => void,
): () => void {
  followers.set(id, follow)
  return () => void followers.delete(id)
}

/** For who has come after it. */
export async function repeatEnd(stagedId: string): Promise<void> {
  const end = (await findKeptFile(stagedId))?.upload?.end
  if (end) followers.get(end.id)?.(end)
}
