/*
 * Plays uploads that a native shell carries out, across pages that close and open again. The fake
 * shell records what it is asked to do and reports progress or an end on demand, while the fake
 * service grants the uploads. openPage gives a new list of uploads the same draft, so a later page
 * can find what an earlier one left. The tests follow a film through success, failure, retry,
 * removal and silence, and check when its kept copy may be deleted.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'

import { setErrorToaster } from '@/core/errorToast'
import { listKeptFiles } from '@/core/uploads/keptFiles'
import type { AuthStore } from '@/identity/authStore'
import { playNativeMedia } from '@/testing/fakeNativeMedia'
import { startFakeUploadService } from '@/testing/fakeUploadService'

import { startStagedFiles } from './stagedFiles'
import { useMediaUpload } from './useMediaUpload'

let auth: AuthStore
let service: Awaited<ReturnType<typeof startFakeUploadService>>['service']
let scope: EffectScope
/**
 * A new random draft for each test, so that files kept for other drafts don't appear in listKept.
 */
let place: string
let shell: ReturnType<typeof playNativeMedia>

const listKept = async () => (await listKeptFiles()).filter((file) => file.place === place)

/** Closes the previous page and opens a new one with the same draft. */
function openPage(stored: string[] = []) {
  // Stopping the scope ends the composable as leaving a page would. The new scope gives it an
  // owner outside a component, and the optional call covers the first page, which has no
  // predecessor.
  scope?.stop()
  scope = effectScope()
  const list = scope.run(() =>
    useMediaUpload({
      category: 'workout-video',
      accept: ['video'],
      draft: { place, has: (key) => stored.includes(key) },
    }),
  )
  if (!list) throw new Error('The page is gone')
  document.dispatchEvent(new Event('visibilitychange')) // the page asks for missed upload events
  return list
}

/** Picks a video, which the shell starts to upload. */
async function film(list = openPage()) {
  // Counts the earlier uploads, since a test may film more than once with the same shell.
  const started = shell.uploader.uploadMultipart.mock.calls.length
  const ended = list.pickAndUpload('video', 'camera', 2)
  await vi.waitFor(() => expect(shell.uploader.uploadMultipart).toHaveBeenCalledTimes(started + 1))
  // The promise is returned inside an object: returned directly, it would be awaited by this
  // function, which then couldn't finish before the upload ends.
  return { list, ended }
}

beforeEach(async () => {
  place = crypto.randomUUID()
  ;({ auth, service } = await startFakeUploadService())
  setErrorToaster(() => undefined)
  shell = playNativeMedia()
})
afterEach(() => {
  scope.stop()
  auth.$dispose()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('the shell sends a film with its signed fields, and need not remember the end', async () => {
  const { list, ended } = await film()
  expect(shell.uploader.uploadMultipart.mock.lastCall?.[0]).toMatchObject({
    url: 'https://storage.test/',
    fieldName: 'file',
    fields: { 'content-type': 'video/mp4', policy: 'p' },
    mimeType: 'video/mp4',
    notificationTitle: 'Загрузка файла в Palvano',
  })
  // Progress is rounded to whole percent, so 41.6 becomes 42. The set number 2 is the one given to
  // pickAndUpload.
  shell.report('uploading', { percent: 41.6 })
  expect(list.uploads.value).toMatchObject([{ progress: 42, setNumber: 2 }])
  shell.report('completed', {})
  expect(await ended).toMatchObject([{ status: 'done', key: 'files/1' }])
  expect(shell.pending).toEqual([])
})

test('what has ended while the application was closed is attached, or waits for another try', async () => {
  await film()
  shell.report('completed', {}, true)
  const next = openPage()
  await vi.waitFor(() => expect(next.completedKeys.value).toEqual(['files/1']))
  expect(next.uploads.value).toMatchObject([{ setNumber: 2 }])
  // The draft of this page doesn't have the key yet. Giving up the finished upload now could lose
  // the film if the page closed before the draft was saved.
  expect(shell.uploader.removeUpload).not.toHaveBeenCalled()
  openPage(['files/1']) // the draft has the file, but the page was closed before its copy was deleted
  await vi.waitFor(async () => expect(await listKept()).toEqual([]))

  // A second draft keeps the failure apart from the film attached above.
  place = crypto.randomUUID()
  await film()
  shell.report('failed', { kind: 'server', statusCode: 403 }, true)
  const later = openPage()
  const failed = { status: 'error', error: 'Ошибка загрузки файла (403)', canRetry: true }
  await vi.waitFor(() => expect(later.uploads.value).toMatchObject([failed]))
  const retried = later.retryUpload(later.uploads.value[0]?.id ?? '')
  // Two films and the retry make three calls. The retry ends with the key files/3, not with the
  // key of the failed attempt.
  await vi.waitFor(() => expect(shell.uploader.uploadMultipart).toHaveBeenCalledTimes(3))
  shell.report('completed', {})
  expect(await retried).toMatchObject({ status: 'done', key: 'files/3' })
  expect(shell.pending).toEqual([])
})

test('a film that was taken without a network is still there for the next page', async () => {
  // Without a grant the upload can't begin, so film() would wait in vain for the shell and the
  // picker is called directly.
  service.grant = () => new Response(null, { status: 503 })
  await openPage().pickAndUpload('video', 'gallery')
  const next = openPage()
  await vi.waitFor(() => expect(next.uploads.value).toMatchObject([{ canRetry: true }]))
  expect(shell.media.release).not.toHaveBeenCalled()

  vi.useFakeTimers({ toFake: ['Date'] })
  // Moves the date 100 hours ahead, at 3600000 ms each. The cleanup must then spare files older
  // than that, because the kept film still needs its copy in the shell.
  vi.setSystemTime(Date.now() + 100 * 3_600_000)
  await startStagedFiles()
  // The default of 0 applies if no cleanup was requested, so the comparison fails instead of the
  // destructuring.
  const [[{ olderThanHours }] = [{ olderThanHours: 0 }]] = shell.media.cleanupOrphans.mock.calls
  expect(olderThanHours).toBeGreaterThan(100)
})

test('a film that is removed is gone for good, also from the shell', async () => {
  const { list } = await film()
  list.removeUpload(list.uploads.value[0]?.id ?? '')
  // The removal continues after removeUpload returns, so its last effects have to be awaited.
  await vi.waitFor(() => expect(shell.media.release).toHaveBeenCalled())
  expect(shell.uploader.removeUpload).toHaveBeenCalled()
  expect(await listKept()).toEqual([])
})

test('only a silence that somebody has heard ends an upload', async () => {
  const { list } = await film()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  shell.report('uploading', { percent: 5 })
  // Changes the date without running timers, as when a page is suspended. These ten minutes must
  // not count as silence, because nobody could have heard a report.
  vi.setSystemTime(Date.now() + 600_000) // ten minutes in the background
  await vi.advanceTimersByTimeAsync(120_000)
  expect(list.uploads.value).toMatchObject([{ status: 'uploading' }])
  expect(shell.uploader.removeUpload).not.toHaveBeenCalled()
  // Two minutes of running timers leave the upload alone, and four in all end it.
  await vi.advanceTimersByTimeAsync(120_000)
  expect(shell.uploader.removeUpload).toHaveBeenCalled()
})
