/*
 * Runs `useFileUpload` in an effect scope of its own for each test, against a fake storage and a
 * fake upload service. The service records the grant requests and the storage records the uploads,
 * so the tests can tell how far a file came before it was refused or cancelled.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, type EffectScope } from 'vue'

import type { AuthStore } from '@/identity/authStore'
import { createFile, startFakeStorage } from '@/testing/fakeStorage'
import { startFakeUploadService } from '@/testing/fakeUploadService'

import { useFileUpload, type FileUploadCategory } from './useFileUpload'

const MEBIBYTE = 1024 * 1024

let scope: EffectScope
let auth: AuthStore
let service: Awaited<ReturnType<typeof startFakeUploadService>>['service']

function open(clientId?: string) {
  const upload = scope.run(() => useFileUpload({ targetClientId: () => clientId }))
  if (!upload) throw new Error('The page is gone')
  return upload
}

beforeEach(async () => {
  scope = effectScope()
  ;({ auth, service } = await startFakeUploadService())
})

afterEach(() => {
  scope.stop()
  auth.$dispose()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

// The sizes lie at the limits: a logo of exactly 2 MiB passes and one byte more is refused. The
// accepted row also shows that capitals and parameters in the type don't matter.
test.each<[FileUploadCategory, string, number, string | null]>([
  ['avatar', 'image/gif', 5, 'Неподдерживаемый формат файла. Только JPEG, PNG и WebP.'],
  ['photo-guide-video', 'video/quicktime', 5, 'Неподдерживаемый формат файла. Только видео MP4.'],
  ['progress-photo', 'image/png', 0, 'Нельзя загрузить пустой файл'],
  ['checkin-photo', 'image/webp', 5 * MEBIBYTE + 1, 'Файл слишком большой. Максимум 5 МБ.'],
  ['logo', 'image/png', 2 * MEBIBYTE + 1, 'Файл слишком большой. Максимум 2 МБ.'],
  ['logo', 'IMAGE/JPEG; charset=utf-8', 2 * MEBIBYTE, null],
])('%s of type %s and %i bytes: %s', async (category, type, size, fault) => {
  startFakeStorage((upload) => upload.answer(204))
  // Only the reported size is changed, so no megabytes have to be allocated.
  const file = Object.defineProperty(createFile('файл', type), 'size', { value: size })
  const result = open().uploadFile(file, category)
  if (fault) await expect(result).rejects.toThrow(fault)
  else expect(await result).toEqual({ key: 'files/1' })
  // A refused file must not even ask for a grant.
  expect(service.requests).toHaveLength(fault ? 0 : 1)
})

test('a client is named only where there is one', async () => {
  startFakeStorage((upload) => upload.answer(204))
  const photo = createFile('1.png', 'image/png', 'x')
  await open('anna').uploadFile(photo, 'progress-photo')
  // An empty id counts as no client, so the request has no `targetClientId` at all.
  await open('').uploadFile(photo, 'progress-photo')
  await open('anna').uploadFile(photo, 'avatar')
  expect(
    service.requests.map(({ category, targetClientId }) => [category, targetClientId]),
  ).toEqual([
    ['progress-photo', 'anna'],
    ['progress-photo', undefined],
    ['avatar', undefined],
  ])
})

test('the next file takes over, and giving up also ends the wait for another attempt', async () => {
  const uploads = startFakeStorage()
  const { uploadFile, cancelUpload, isUploading, progress } = open()
  const [first, second] = ['1.png', '2.png'].map((name) => {
    const result = uploadFile(createFile(name, 'image/png', 'x'), 'avatar')
    // Marks the rejection as handled, since it may come before the test awaits it; the returned
    // promise still rejects.
    result.catch(() => undefined)
    return result
  })
  // The second call aborted the first one synchronously, before its grant was used, so only one
  // upload reaches the storage.
  await expect(first).rejects.toMatchObject({ name: 'AbortError', message: 'Загрузка отменена' })
  await vi.waitFor(() => expect(uploads).toHaveLength(1))
  expect(isUploading.value).toBe(true)
  uploads[0]?.report(1, 2)
  expect(progress.value).toBe(50)
  uploads[0]?.answer(503)
  await new Promise((resolve) => setTimeout(resolve)) // lets the pause before the next attempt begin
  cancelUpload()
  await expect(second).rejects.toMatchObject({ name: 'AbortError' })
  // Still one upload: the cancelled pause was not followed by a second attempt.
  expect([isUploading.value, progress.value, uploads.length]).toEqual([false, 0, 1])
})
