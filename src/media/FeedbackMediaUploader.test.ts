/*
 * Runs the feedback uploader in a real browser against a fake upload service and fake storage.
 * Each upload stays pending until the test answers it, which makes the states in between
 * observable. The mocks for emitted events are shared by the tests, while the service and the auth
 * store are started anew for each.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'

import type { AuthStore } from '@/identity/authStore'
import { createFile, JPEG, startFakeStorage } from '@/testing/fakeStorage'
import { startFakeUploadService } from '@/testing/fakeUploadService'

import FeedbackMediaUploader from './FeedbackMediaUploader.vue'

const onKeys = vi.fn<(keys: string[]) => void>()
const onUploading = vi.fn<(isUploading: boolean) => void>()
const button = (name: string) => page.getByRole('button', { name, exact: true })

let auth: AuthStore
let service: Awaited<ReturnType<typeof startFakeUploadService>>['service']

/** Sets the input's files directly, since a page can't control the browser's file dialog. */
async function choose(file: File): Promise<void> {
  await vi.waitFor(() => expect(document.querySelector('input[type="file"]')).not.toBeNull())
  // The wait above has found the input, so `document.body` is a fallback that mainly satisfies the
  // type.
  await userEvent.upload(document.querySelector('input[type="file"]') ?? document.body, file)
}

beforeEach(async () => {
  // A click on a file input would open the browser's dialog, so it does nothing here and `choose`
  // supplies the file.
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(() => {})
  const started = await startFakeUploadService()
  ;({ auth, service } = started)
})

afterEach(() => {
  auth.$dispose()
  vi.unstubAllGlobals()
})

/**
 * Without `maxFiles` the prop is `undefined`, so the component's own default applies.
 */
function open(maxFiles?: number) {
  const events = { 'onUpdate:keys': onKeys, 'onUpdate:isUploading': onUploading }
  return render(FeedbackMediaUploader, { props: { clientId: 'c1', maxFiles, ...events } })
}

test('a photo and a voice note go to the client, each in its place', async () => {
  const uploads = startFakeStorage()
  await open(2)
  await button('Фото').click()
  await button('Из галереи').click()
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  await choose(createFile('Осанка.jpg', 'image/jpeg', JPEG))
  await expect.element(page.getByRole('progressbar', { name: 'Загрузка Осанка.jpg' })).toBeVisible()
  // Although one of two places is still free, no other file can be added while this one uploads.
  await expect.element(button('Видео')).toBeDisabled()
  expect(onUploading.mock.lastCall).toEqual([true])
  await vi.waitFor(() => expect(uploads).toHaveLength(1))
  // The storage's 204 completes the upload; only then is the key reported and the file counted.
  uploads[0]?.answer(204)
  await expect.element(page.getByText('Загружено')).toBeVisible()
  await expect.element(page.getByText('1 / 2 файлов')).toBeVisible()
  expect(onKeys.mock.lastCall).toEqual([['files/1']])

  await button('Записать').click()
  // While the recorder is open, the buttons for other files are gone, not just disabled.
  await expect.element(button('Видео')).not.toBeInTheDocument()
  await button('Начать запись').click()
  await button('Остановить').click()
  await button('Прикрепить').click()
  await vi.waitFor(() => expect(uploads).toHaveLength(2))
  uploads[1]?.answer(204)
  await expect.element(page.getByText('2 / 2 файлов')).toBeVisible()
  // With both places taken the buttons stay away, now because of the limit.
  await expect.element(button('Видео')).not.toBeInTheDocument()
  // The newest file comes first, so the keys aren't in the order of uploading.
  expect(onKeys.mock.lastCall).toEqual([['files/2', 'files/1']])
  // One pair per upload. This looks at all calls of the shared mock, so calls left from another
  // test would break it.
  expect(onUploading.mock.calls.flat()).toEqual([true, false, true, false])
  const targets = { targetClientId: 'c1' }
  // `toMatchObject` also compares the length of arrays, so exactly two uploads were requested,
  // both for the client.
  expect(service.requests).toMatchObject([
    { category: 'feedback-photo', ...targets },
    { category: 'feedback-audio', contentType: 'audio/webm', ...targets },
  ])

  // Removing the photo frees a place, which brings the buttons back, and leaves only the voice
  // note's key.
  await button('Убрать Осанка.jpg').click()
  await expect.element(button('Видео')).toBeEnabled()
  expect(onKeys.mock.lastCall).toEqual([['files/2']])
})

// The file is refused by its type: the count stays at 0 and the button stays usable, so another
// file can be chosen even with a limit of one.
test('a refused file says why and takes no place', async () => {
  await open(1)
  await button('Аудио').click()
  await choose(createFile('план.pdf', 'application/pdf', '%PDF'))
  await expect.element(page.getByRole('alert')).toHaveTextContent('Неподдерживаемый тип файла')
  await expect.element(page.getByText('0 / 1 файлов')).toBeVisible()
  await expect.element(button('Аудио')).toBeEnabled()
})
