/*
 * Drives `usePhotoSlots` with a stubbed camera and a mocked `upload`, while the photo preparation,
 * the effect scope and the copies on the device are real. A test sets `chosen.file`, calls `take`,
 * and then reads the outcome from the slot, the `stored` map and the collected toasts. Tests with
 * a draft key open a second page on the same key, to restore a photo or to act as another tab.
 * Each test gets its own scope, whose end stands for closing the page.
 */
import { until } from '@vueuse/core'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, shallowRef, type EffectScope } from 'vue'

import { setErrorToaster } from '@/core/errorToast'
import { listKeptFiles } from '@/core/uploads/keptFiles'
import { createFile } from '@/testing/fakeStorage'

import { usePhotoSlots } from './usePhotoSlots'

/**
 * `vi.mock` is moved above the imports, so the object it uses is hoisted too. The file is read at
 * each capture, so it must be set before `take`.
 */
const chosen = vi.hoisted(() => ({ file: null as File | null }))
vi.mock('./useCameraCapture', () => ({
  useCameraCapture: () => ({ capture: () => Promise.resolve(chosen.file) }),
}))

const TEXTS = {
  wrongType: 'Это не фото',
  empty: 'Файл пуст',
  tooLarge: 'Фото больше 5 МБ',
  failure: 'Не удалось загрузить фото',
}

let scope: EffectScope
let toasts: string[]
const upload = vi.fn<(photo: File, signal: AbortSignal) => Promise<string>>()

async function takePhoto(): Promise<File> {
  const canvas = new OffscreenCanvas(30, 40)
  // `convertToBlob` can reject on a canvas that has no rendering context.
  canvas.getContext('2d')
  return new File([await canvas.convertToBlob({ type: 'image/png' })], '1.png', {
    type: 'image/png',
  })
}

function open(draftPlace?: string, stored = shallowRef<ReadonlyMap<string, string>>(new Map())) {
  const photos = scope.run(() =>
    usePhotoSlots({
      stored,
      keep(slot, key) {
        // The map is replaced, not changed in place, since a `shallowRef` reacts only to a new
        // value.
        const others = [...stored.value].filter(([id]) => id !== String(slot))
        stored.value = new Map(key ? [...others, [String(slot), key]] : others)
      },
      upload,
      texts: TEXTS,
      draftPlace,
    }),
  )
  if (!photos) throw new Error('The page is gone')
  return { photos, stored }
}

/**
 * Matches by prefix because the composable keeps photos under the draft's key followed by
 * `:photos`.
 */
const listPhotos = async (draft: string) =>
  (await listKeptFiles()).filter(({ place }) => place.startsWith(draft))

beforeEach(() => {
  scope = effectScope()
  toasts = []
  setErrorToaster((text) => toasts.push(text))
})
afterEach(() => scope.stop())

test.each([
  ['image/gif', 'GIF89a', TEXTS.wrongType],
  ['image/jpeg', '', TEXTS.empty],
  ['image/jpeg', 'text', TEXTS.wrongType],
])(
  'a file of type %s that holds "%s" is refused with the reason',
  async (type, content, reason) => {
    chosen.file = createFile('1', type, content)
    const { photos } = open()
    await photos.take(1)
    expect(toasts).toEqual([reason])
    expect(photos.find(1)).toBeUndefined()
    expect(upload).not.toHaveBeenCalled()
  },
)

test('a photo that has failed to arrive stays, and is sent with the rest', async () => {
  const { photos, stored } = open()
  chosen.file = await takePhoto()
  upload.mockRejectedValueOnce(new Error('Сетевая ошибка при загрузке')).mockResolvedValue('key')
  await photos.take(2)
  expect(toasts).toEqual([TEXTS.failure])
  expect(photos.find(2)).toMatchObject({ status: 'failed' })
  expect(photos.takenSlots.value).toEqual([2])
  expect(await photos.sendLoose()).toBe(true)
  expect([...stored.value]).toEqual([['2', 'key']])
  expect(photos.find(2)).toMatchObject({ status: 'done' })
})

test('a photo that is still being drawn anew is waited for', async () => {
  const { photos, stored } = open()
  chosen.file = await takePhoto()
  upload.mockResolvedValue('key')
  const taking = photos.take(1)
  await until(photos.isUploading).toBe(true)
  // `loose` gets the photo before `prepared` lets go of it, so `isUploading` can't drop to false
  // between scaling and upload and end this wait early.
  expect(await photos.sendLoose()).toBe(true)
  expect([...stored.value]).toEqual([['1', 'key']])
  await taking
})

test('a photo that is removed on its way ends its upload', async () => {
  const { photos, stored } = open()
  chosen.file = await takePhoto()
  upload.mockImplementation(
    (_photo, signal) =>
      new Promise((_resolve, reject) => {
        // Settles only on abort: if `remove` didn't cancel the upload, `taking` would hang.
        signal.addEventListener('abort', () => reject(signal.reason))
      }),
  )
  const taking = photos.take(1)
  // While the photo is being prepared, `find` gives no preview, so a preview shows that the upload
  // has begun.
  await vi.waitFor(() => expect(photos.find(1)?.preview).toBeDefined())
  photos.remove(1)
  await taking
  expect([photos.find(1), stored.value.size, toasts]).toEqual([undefined, 0, []])
})

test('a photo that is removed while it is being drawn anew is never sent', async () => {
  const { photos } = open()
  chosen.file = await takePhoto()
  const taking = photos.take(1)
  await until(photos.isUploading).toBe(true)
  // Takes the slot out of `prepared`, which `take` checks before it sends the finished photo.
  photos.remove(1)
  await taking
  expect([photos.find(1), upload.mock.calls]).toEqual([undefined, []])
})

test('a photo that has not arrived is still there when its page has ended', async () => {
  const place = crypto.randomUUID()
  const openAgain = () => {
    scope.stop()
    scope = effectScope()
    return open(place)
  }
  chosen.file = await takePhoto()
  upload.mockRejectedValueOnce(new Error('Сетевая ошибка при загрузке')).mockResolvedValue('key')
  await open(place).photos.take(2)
  // `take` doesn't wait for the copy on the device, so the page may close only once it's there.
  await vi.waitFor(async () => expect(await listPhotos(place)).toHaveLength(1))
  const { photos, stored } = openAgain()
  await vi.waitFor(() => expect(photos.find(2)).toMatchObject({ status: 'failed' }))
  expect(await photos.sendLoose()).toBe(true)
  expect([...stored.value]).toEqual([['2', 'key']])
  await vi.waitFor(async () => expect(await listPhotos(place)).toEqual([]))
})

test('a failed photo that another tab has sent meanwhile holds up no form', async () => {
  const place = crypto.randomUUID()
  chosen.file = await takePhoto()
  upload.mockRejectedValueOnce(new Error('Сетевая ошибка при загрузке')).mockResolvedValue('key')
  const { photos, stored } = open(place)
  await photos.take(2)
  await vi.waitFor(async () => expect(await listPhotos(place)).toHaveLength(1))
  // Shares `stored`, so the first page can see the key that this one saves.
  const other = open(place, stored).photos
  await vi.waitFor(() => expect(other.find(2)).toMatchObject({ status: 'failed' }))
  expect(await other.sendLoose()).toBe(true)
  await vi.waitFor(async () => expect(await listPhotos(place)).toEqual([]))
  expect(await photos.sendLoose()).toBe(true)
  // One call failed and one was the other page's. The first page's retry adds none: it gets no
  // key, finds slot 2 in `stored` and counts as sent.
  expect(upload).toHaveBeenCalledTimes(2)
})
