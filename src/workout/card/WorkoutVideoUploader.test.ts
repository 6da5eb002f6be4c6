/*
 * Drives the video uploader in a real browser page, with a fake upload service and a fake storage
 * whose answers the tests control. Films are added through the same buttons that a person uses,
 * and the outcome is read from the emitted keys, the emitted uploading state and the page itself.
 * The cases cover the limit of three videos, a retry after a refusal, and removal of the component
 * during an upload.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'

import { setErrorToaster } from '@/core/errorToast'
import { listKeptFiles } from '@/core/uploads/keptFiles'
import type { WorkoutAttachmentKey } from '@/domain/workout'
import type { AuthStore } from '@/identity/authStore'
import { createFile, startFakeStorage } from '@/testing/fakeStorage'
import { startFakeUploadService } from '@/testing/fakeUploadService'

import WorkoutVideoUploader from './WorkoutVideoUploader.vue'

const onKeys = vi.fn<(keys: WorkoutAttachmentKey[]) => void>()
const onUploading = vi.fn<(isUploading: boolean) => void>()
/**
 * Without `exact`, the name 'Видео' would also match the button 'Удалить видео'.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })
const saved = (storageKey: string) => ({ storageKey, contentType: 'video/mp4', fileSize: 9 })
const film = createFile('присед.mp4', 'video/mp4', '\0\0\0\x18ftypmp42')

let auth: AuthStore

const open = (initialKeys: WorkoutAttachmentKey[], draftPlace?: string) =>
  render(WorkoutVideoUploader, {
    props: {
      setCount: 3,
      initialKeys,
      draftPlace,
      'onUpdate:keys': onKeys,
      'onUpdate:isUploading': onUploading,
    },
  })

async function addFilm(set: string): Promise<void> {
  await button('Видео').click()
  await button(set).click()
  await button('Записать').click()
  // The file input may appear only some time after the click. Once this wait has passed, the
  // fallback to the body below merely satisfies the type.
  await vi.waitFor(() => expect(document.querySelector('input[type="file"]')).not.toBeNull())
  await userEvent.upload(document.querySelector('input[type="file"]') ?? document.body, film)
}

beforeEach(async () => {
  // Keeps the browser's file dialog closed: a page can't control it.
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(() => {})
  ;({ auth } = await startFakeUploadService())
  setErrorToaster(() => undefined)
})

afterEach(() => {
  auth.$dispose()
  vi.unstubAllGlobals()
})

test('a third video of one set joins two of earlier, and no fourth is offered', async () => {
  startFakeStorage((upload) => upload.answer(204))
  await open([saved('files/a'), { ...saved('files/b'), setNumber: 1 }])
  await addFilm('2')
  await expect.element(button('Видео')).not.toBeInTheDocument()
  const added = {
    storageKey: 'files/1',
    contentType: 'video/mp4',
    fileSize: film.size,
    setNumber: 2,
  }
  // The outer array is the list of the call's arguments, the inner one the keys: earlier videos
  // keep their order and the new one comes last.
  await vi.waitFor(() =>
    expect(onKeys.mock.lastCall).toEqual([
      [saved('files/a'), { ...saved('files/b'), setNumber: 1 }, added],
    ]),
  )
  await button('Удалить видео').first().click()
  await expect.element(page.getByText('2 / 3')).toBeVisible()
  expect(onKeys.mock.lastCall).toEqual([[{ ...saved('files/b'), setNumber: 1 }, added]])
})

test('a film that could not be sent waits for another try', async () => {
  // Without a handler each upload stays unanswered until the test answers it, which lets the
  // uploading state be seen in between.
  const uploads = startFakeStorage()
  await open([])
  await addFilm('2')
  await vi.waitFor(() => expect(uploads).toHaveLength(1))
  expect(onUploading.mock.lastCall).toEqual([true])
  uploads[0]?.answer(403)
  await expect.element(page.getByRole('alert')).toBeVisible()
  await expect.element(button('Видео')).toBeEnabled()
  expect(onUploading.mock.lastCall).toEqual([false])
  // The retry sends the same film again without choosing a file, and its set number 2 is kept.
  await button('Повторить').click()
  await vi.waitFor(() => expect(uploads).toHaveLength(2))
  uploads[1]?.answer(204)
  await vi.waitFor(() => expect(onKeys.mock.lastCall).toMatchObject([[{ setNumber: 2 }]]))
  await expect.element(page.getByText('1 / 3')).toBeVisible()
})

test('whoever waits for an upload is told when it is given up', async () => {
  startFakeStorage()
  const { unmount } = await open([])
  await addFilm('Общее')
  await vi.waitFor(() => expect(onUploading.mock.lastCall).toEqual([true]))
  // The upload is still unanswered here. Without a final false, a parent that waits for the upload
  // would wait forever.
  await unmount()
  expect(onUploading.mock.lastCall).toEqual([false])
})

test('a film that could not be sent outlives its page', async () => {
  const uploads = startFakeStorage()
  // A fresh place keeps films left by other tests out of this one.
  const place = crypto.randomUUID()
  const { unmount } = await open([], place)
  await addFilm('2')
  await vi.waitFor(() => expect(uploads).toHaveLength(1))
  // The first upload never gets an answer, so the film must come back from the device when the
  // uploader opens again at the same place.
  await unmount()
  const next = await open([], place)
  await button('Повторить').click()
  await vi.waitFor(() => expect(uploads).toHaveLength(2))
  uploads[1]?.answer(204)
  await vi.waitFor(() => expect(onKeys.mock.lastCall).toMatchObject([[{ setNumber: 2 }]]))
  await next.unmount()
  await open([], place)
  await expect.element(button('Видео')).toBeVisible()
  // Once the retry has succeeded, the kept copy must be gone, or later visits would offer to send
  // the film again.
  expect(await listKeptFiles()).not.toContainEqual(expect.objectContaining({ place }))
})
