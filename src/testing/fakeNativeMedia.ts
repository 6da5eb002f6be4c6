/*
 * Replaces the camera, media and uploader plugins with mocks, and lets a test send the upload
 * events itself. The mocked `uploadMultipart` sends nothing; `report` addresses an event to the
 * upload requested last and passes it to the listener kept in `tell`. Events other than progress
 * also wait in `pending` until they are acknowledged, so a page that missed one can still read it
 * through `getPendingEvents`.
 */
import { vi } from 'vitest'

import {
  provideNativeMedia,
  type NativeCamera,
  type NativeMedia,
  type NativeUploader,
  type NativeUploadEvent,
} from '@/core/nativeMedia'

/** Kept between tests: the page adds its listener only once. */
let tell: ((event: NativeUploadEvent) => void) | undefined

/** Plays a native shell that records and uploads films. The test decides how each upload ends. */
export function playNativeMedia() {
  vi.stubGlobal('Capacitor', { isNativePlatform: () => true })
  const pending: NativeUploadEvent[] = []
  let count = 0
  const takeFilm = async () => ({
    stagedId: crypto.randomUUID(),
    name: 'присед.mp4',
    size: 9,
    mimeType: 'video/mp4',
  })

  const media = {
    captureVideo: vi.fn<NativeMedia['captureVideo']>(takeFilm),
    pickVideo: vi.fn<NativeMedia['pickVideo']>(takeFilm),
    pickFile: vi.fn<NativeMedia['pickFile']>(async () => ({ cancelled: true })),
    release: vi.fn<NativeMedia['release']>(async () => undefined),
    cleanupOrphans: vi.fn<NativeMedia['cleanupOrphans']>(async () => undefined),
  }
  const uploader = {
    addListener: (_: string, listener: typeof tell) => void (tell = listener),
    getPendingEvents: async () => ({ events: [...pending] }),
    acknowledgeEvent: async ({ eventId }: { eventId: string }) => {
      // Changes the array in place, because the test holds the same `pending`; a new array would
      // leave it with the old events.
      pending.splice(0, pending.length, ...pending.filter((event) => event.eventId !== eventId))
    },
    uploadMultipart: vi.fn<NativeUploader['uploadMultipart']>(async () => undefined),
    startUpload: vi.fn<NativeUploader['startUpload']>(async () => undefined),
    removeUpload: vi.fn<NativeUploader['removeUpload']>(async () => undefined),
  }
  const camera = { getPhoto: vi.fn<NativeCamera['getPhoto']>(async () => ({})) }
  provideNativeMedia({ camera, media, uploader })

  return {
    camera,
    media,
    uploader,
    pending,
    /** With `isAsleep`, the event is only stored, as while the page is in the background. */
    report(name: string, payload: NativeUploadEvent['payload'], isAsleep = false): void {
      // Taken from the mock's last call, so once a second upload was requested, the first can no
      // longer be reported on.
      const id = uploader.uploadMultipart.mock.lastCall?.[0].id ?? ''
      const event = { id, name, payload }
      // Progress gets no `eventId` and is not stored, so it is lost if nobody listens.
      if (name === 'uploading') return tell?.(event)
      const end = { ...event, eventId: String((count += 1)) }
      // Stored before the listener is told, so that a listener that acknowledges at once finds the
      // event to remove.
      pending.push(end)
      if (!isAsleep) tell?.(end)
    },
  }
}
