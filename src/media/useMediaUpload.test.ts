/*
 * Drives `useMediaUpload` against a fake storage and upload service, and checks the items, the
 * messages and what was really sent. Each test gets a new effect scope, session and service;
 * stopping the scope stands for leaving the page. The fake storage lists its uploads, which a test
 * answers by hand or through a callback. Failed uploads resolve to items with status `error`; a
 * file handed over after the scope has stopped is rejected instead. Lists with a draft also keep
 * files on the device, where they outlive the scope, so those tests use places of their own.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { effectScope, type EffectScope } from 'vue'

import { setErrorToaster } from '@/core/errorToast'
import { MEDIA_KINDS } from '@/core/uploads'
import { listKeptFiles } from '@/core/uploads/keptFiles'
import type { AuthStore } from '@/identity/authStore'
import { trainerProfile } from '@/testing/fakeSession'
import { createFile, JPEG, startFakeStorage } from '@/testing/fakeStorage'
import { startFakeUploadService } from '@/testing/fakeUploadService'

import { findMediaFault } from './mediaRules'
import { useMediaUpload, type MediaUploadOptions } from './useMediaUpload'

const MEBIBYTE = 1024 * 1024
const toast = vi.fn<(text: string) => void>()
/**
 * Needs real JPEG content, because files are judged by their bytes as well as by their declared
 * type.
 */
const photo = (name = 'Фото.jpg') => createFile(name, 'image/jpeg', JPEG)

let scope: EffectScope
let auth: AuthStore
let service: Awaited<ReturnType<typeof startFakeUploadService>>['service']

/**
 * The list must be created inside the scope, or stopping the scope would not end its uploads. A
 * stopped scope runs nothing and returns undefined, hence the check.
 */
function openList(options: Partial<MediaUploadOptions> = {}) {
  const list = scope.run(() => useMediaUpload({ category: 'feedback-photo', ...options }))
  if (!list) throw new Error('The page is gone')
  return list
}

beforeEach(async () => {
  scope = effectScope()
  const started = await startFakeUploadService()
  ;({ auth, service } = started)
  setErrorToaster(toast)
})

afterEach(() => {
  scope.stop()
  auth.$dispose()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a file is announced, stored and named', async () => {
  const uploads = startFakeStorage()
  const list = openList({ targetClientId: () => 'c1' })
  const result = list.uploadFile(photo())
  // The upload starts only after asynchronous steps such as the grant request, so there is nothing
  // to report on before this.
  await vi.waitFor(() => expect(uploads).toHaveLength(1))
  uploads[0]?.report(1, 2)
  expect(list.uploads.value[0]).toMatchObject({ status: 'uploading', progress: 50 })
  expect(list.isUploading.value).toBe(true)
  uploads[0]?.answer(204)
  expect(await result).toMatchObject({ status: 'done', progress: 100, key: 'files/1' })
  expect(list.completedKeys.value).toEqual(['files/1'])
  expect(service.requests).toEqual([
    {
      fileName: 'Фото.jpg',
      contentType: 'image/jpeg',
      category: 'feedback-photo',
      sizeBytes: expect.any(Number),
      targetClientId: 'c1',
    },
  ])
})

test('a photo is made small before it is sent, and tells nothing of the place', async () => {
  const uploads = startFakeStorage((upload) => upload.answer(204))
  // A JPEG comment segment: its length of 5 counts the two length bytes and the three letters.
  const comment = '\xFF\xFE\x00\x05GPS'
  // The comment goes right behind the first two characters, and the padding brings the content
  // above 6 MiB. A result below 1 MiB therefore can't be the file as it was chosen.
  const content = JPEG.slice(0, 2) + comment + JPEG.slice(2).padEnd(6 * MEBIBYTE)
  await openList().uploadFile(createFile('Фото.jpg', 'image/jpeg', content))
  const form = uploads[0]?.body
  const sent = form instanceof FormData && form.get('file')
  if (!(sent instanceof File)) throw new Error('No photo was sent')
  expect(sent.size).toBeLessThan(MEBIBYTE)
  expect(await sent.text()).not.toContain('GPS')
})

describe('refusals', () => {
  // Overrides the reported size, so that files of 200 MiB cost no memory.
  const sized = (type: string, size: number): File =>
    Object.defineProperty(createFile('файл', type), 'size', { value: size })

  // Limits are inclusive: a video of 200 MiB passes and one of 201 doesn't. `accept` is a check of
  // its own, which refuses a PNG where only videos are wanted. Null means that the file is
  // accepted.
  test.each<[File, Partial<MediaUploadOptions>, string | null]>([
    [sized('text/plain', 5), {}, 'Неподдерживаемый тип файла'],
    [sized('image/png', 5), { accept: ['video'] }, 'Этот тип файла не разрешён'],
    [sized('video/webm', 5), {}, 'Неподдерживаемый формат файла'],
    [sized('audio/ogg', 0), {}, 'Нельзя загрузить пустой файл'],
    [sized('audio/mpeg', 21 * MEBIBYTE), {}, 'Файл слишком большой (макс. 20 МБ)'],
    [
      sized('video/mp4', 201 * MEBIBYTE),
      { category: 'exercise-video' },
      'Файл слишком большой (макс. 200 МБ)',
    ],
    [sized('video/mp4', 200 * MEBIBYTE), { category: 'exercise-video' }, null],
    [sized('audio/webm;codecs=opus', 20 * MEBIBYTE), {}, null],
  ])('%o in %j: %s', (file, { category = 'feedback-photo', accept = MEDIA_KINDS }, fault) => {
    expect(findMediaFault(file, category, accept)).toBe(fault)
  })

  // The declared type and the name are fine here; only the first bytes give the file away. The
  // fault stands in the item, without a toast.
  test('a GIF that calls itself a photo is refused before anything is sent', async () => {
    const item = await openList().uploadFile(createFile('1.jpg', 'image/jpeg', 'GIF89a'))
    expect(item).toMatchObject({ status: 'error', error: 'Неподдерживаемый формат файла' })
    expect(service.requests).toEqual([])
    expect(toast).not.toHaveBeenCalled()
  })

  // With two places, the text file takes none and two photos fill both, so the next one is
  // refused. Removing the first photo frees its place again.
  test('refused files take no place, the one too many is refused', async () => {
    startFakeStorage((upload) => upload.answer(204))
    const list = openList({ maxFiles: 2 })
    await list.uploadFile(createFile('план.txt', 'text/plain', 'x'))
    const first = await list.uploadFile(photo())
    await list.uploadFile(photo())
    const third = await list.uploadFile(photo())
    expect(third).toMatchObject({ status: 'error', error: 'Максимум 2 файлов' })
    list.removeUpload(first.id)
    expect(await list.uploadFile(photo())).toMatchObject({ status: 'done' })
  })
})

describe('attempts', () => {
  test('a troubled storage is asked three times, with growing waits', async () => {
    // `Date` is faked together with the timers, so that the recorded times differ by exactly the
    // pauses.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
    // Fixes the random part at 250 ms: the pauses are 1000 + 250 = 1250 and 2000 + 250 = 2250 ms.
    vi.spyOn(Math, 'random').mockReturnValue(0.5)
    const times: number[] = []
    // `push` returns the new length, so the first two uploads get 503 and the third gets 204.
    startFakeStorage((upload) => upload.answer(times.push(Date.now()) < 3 ? 503 : 204))
    const result = openList().uploadFile(photo())
    await vi.waitFor(() => expect(times).toHaveLength(1))
    await vi.advanceTimersByTimeAsync(5000)
    expect(await result).toMatchObject({ status: 'done' })
    const [first = 0, second = 0, third = 0] = times
    expect([second - first, third - second]).toEqual([1250, 2250])
  })

  // Three attempts fail, but the user sees a single toast, for the upload as a whole.
  test('the third failure counts, in words', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    const uploads = startFakeStorage((upload) => upload.end('error'))
    const result = openList().uploadFile(photo())
    await vi.waitFor(() => expect(uploads).toHaveLength(1))
    // The random part isn't fixed here, but the two pauses stay below 1500 + 2500 = 4000 ms in
    // total.
    await vi.advanceTimersByTimeAsync(5000)
    const error = 'Сетевая ошибка при загрузке'
    expect(await result).toMatchObject({ status: 'error', error })
    expect(toast.mock.calls).toEqual([[error]])
    expect(uploads).toHaveLength(3)
  })

  test('a refusal of the storage is final', async () => {
    const uploads = startFakeStorage((upload) => upload.answer(403))
    const item = await openList().uploadFile(photo())
    expect(item).toMatchObject({ status: 'error', error: 'Ошибка загрузки файла (403)' })
    expect(uploads).toHaveLength(1)
  })

  // The last answer succeeds as a response, yet has only an address and a key, without the form
  // data that an upload needs.
  test.each([
    [Response.json({ detail: 'Клиент не найден' }, { status: 404 }), 'Клиент не найден'],
    [new Response(null, { status: 500 }), 'Ошибка сервера'],
    [
      Response.json({ uploadUrl: 'https://storage.test', key: 'k' }),
      'Сервер вернул некорректный POST upload grant',
    ],
  ])('without a usable permission nothing is sent (%#)', async (answer, error) => {
    const uploads = startFakeStorage()
    service.grant = () => answer
    expect(await openList().uploadFile(photo())).toMatchObject({ status: 'error', error })
    expect(uploads).toEqual([])
  })
})

// Two lists with the same draft place act as two tabs: they share the kept files and the lock of
// each file. The second list shows the upload as running and waits for its turn.
test.each([
  ['arrives: it is sent once', true],
  ['ends with its tab: the other one sends it', false],
])('an upload that another tab shows as running, and that %s', async (_, arrives) => {
  const uploads = startFakeStorage()
  // The place differs between the two cases, so that neither finds files of the other.
  const draft = { place: `feedback-${arrives}`, has: () => false }
  // Has a scope of its own, because it must end while the second list lives on.
  const first = effectScope()
  const list = first.run(() => useMediaUpload({ category: 'feedback-photo', draft }))
  const sent = list?.uploadFile(photo())
  await vi.waitFor(() => expect(uploads).toHaveLength(1))
  // The second list can restore only what is already kept, so it must not open earlier.
  await vi.waitFor(async () => expect(await listKeptFiles()).toHaveLength(1))

  const take = vi.fn<() => void>()
  const other = openList({ draft: { ...draft, take } })
  await vi.waitFor(() => expect(other.isUploading.value).toBe(true))
  if (arrives) uploads[0]?.answer(204)
  else first.stop()
  await sent
  if (!arrives) {
    await vi.waitFor(() => expect(uploads).toHaveLength(2))
    uploads[1]?.answer(204)
    await vi.waitFor(() => expect(take).toHaveBeenCalledOnce())
  }
  await vi.waitFor(() => expect(other.isUploading.value).toBe(false))
  // If the first list delivered the file, the second one drops its item; otherwise it keeps the
  // item that it has uploaded itself.
  expect(other.uploads.value).toHaveLength(arrives ? 0 : 1)
  expect(uploads).toHaveLength(arrives ? 1 : 2)
  // The device's copy is removed after the upload has resolved, so its absence has to be awaited.
  await vi.waitFor(async () => expect(await listKeptFiles()).toEqual([]))
  first.stop()
})

test('a photo that its page could not send is kept until another one has sent it', async () => {
  // The callback reads this anew for each upload, so changing it later lets the retry succeed.
  let status = 403
  startFakeStorage((upload) => upload.answer(status))
  const draft = { place: crypto.randomUUID(), has: () => false }
  // Looks at this draft's place alone, since the store on the device is shared with other tests.
  const listKept = async () => (await listKeptFiles()).filter(({ place }) => place === draft.place)
  await openList({ draft }).uploadFile(photo())
  await vi.waitFor(async () => expect(await listKept()).toHaveLength(1))
  scope.stop()
  // A stopped scope can't run anything, so the next page needs a new one; `afterEach` then stops
  // that.
  scope = effectScope()
  const list = openList({ draft })
  await vi.waitFor(() => expect(list.uploads.value).toMatchObject([{ canRetry: true }]))
  status = 204
  await list.retryUpload(list.uploads.value[0]?.id ?? '')
  await vi.waitFor(async () => expect(await listKept()).toEqual([]))
})

describe('giving up', () => {
  // The changes are functions because `scope` and `auth` don't exist before `beforeEach` has run.
  test.each([
    ['the page was left', () => scope.stop()],
    ['somebody else has signed in', () => auth.handleAuthorizationScopeMismatch()],
  ])('a file that comes when %s is never sent', async (_, change) => {
    // Keeps the browser from opening a real file dialog, which would block the test.
    vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(() => {})
    const uploads = startFakeStorage((upload) => upload.answer(204))
    const picking = openList().pickAndUpload('image')
    const input = document.querySelector<HTMLInputElement>('input[type="file"]')
    // Comes between opening the picker and choosing the file, so the choice arrives too late: it
    // yields an empty list and not even a grant is requested.
    change()
    await userEvent.upload(input ?? document.body, photo())
    expect(await picking).toEqual([])
    expect([service.requests, uploads]).toEqual([[], []])
  })

  // One upload is in flight and the other in the pause after a 503 when the scope stops. Both must
  // end as cancelled, without a toast and without a third request.
  test('an upload ends with its page, also between two attempts', async () => {
    const create = vi.spyOn(URL, 'createObjectURL')
    const revoke = vi.spyOn(URL, 'revokeObjectURL')
    const uploads = startFakeStorage()
    const list = openList({ maxFiles: 2 })
    const running = list.uploadFile(photo())
    const waiting = list.uploadFile(photo())
    await vi.waitFor(() => expect(uploads).toHaveLength(2))
    const ended = vi.fn<() => void>()
    uploads[0]?.addEventListener('abort', ended)
    uploads[1]?.answer(503)
    await new Promise((resolve) => setTimeout(resolve)) // lets the pause before the next attempt begin
    scope.stop()
    const cancelled = { status: 'error', error: 'Загрузка отменена' }
    expect(await Promise.all([running, waiting])).toMatchObject([cancelled, cancelled])
    expect(ended).toHaveBeenCalledOnce()
    expect(uploads).toHaveLength(2)
    expect(toast).not.toHaveBeenCalled()
    // Each preview URL that was created must also be revoked, or the browser would hold on to its
    // photo.
    expect(revoke.mock.calls.flat()).toEqual(create.mock.results.map(({ value }) => value))
    await expect(list.uploadFile(photo())).rejects.toThrow('Загрузка отменена')
  })

  // Going offline keeps the identity, so the first upload may finish. The scope mismatch ends the
  // identity and cancels the second one, silently, since the user can do nothing about it.
  test('an upload outlives a session that goes offline, but not the person', async () => {
    const uploads = startFakeStorage()
    const list = openList({ maxFiles: 2 })
    const first = list.uploadFile(photo())
    await vi.waitFor(() => expect(uploads).toHaveLength(1))
    await auth.resumeOfflineSession()
    expect(auth.authMode).toBe('offline')
    uploads[0]?.answer(204)
    expect(await first).toMatchObject({ status: 'done' })

    window.dispatchEvent(new Event('online'))
    // The session returns to online mode asynchronously, and the second upload should start only
    // after that.
    await vi.waitFor(() => expect(auth.authMode).toBe('online'))
    auth.applyAuthoritativeIdentityProfile('marina', trainerProfile)
    const second = list.uploadFile(photo())
    await vi.waitFor(() => expect(uploads).toHaveLength(2))
    auth.handleAuthorizationScopeMismatch()
    expect(await second).toMatchObject({ status: 'error', error: 'Загрузка отменена' })
    expect(toast).not.toHaveBeenCalled()
  })
})
