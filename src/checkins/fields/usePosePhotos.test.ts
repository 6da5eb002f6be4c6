/*
 * Runs the photo slots with a fake camera and a fake upload, and follows a photo through refusal,
 * failed sending and removal. Each test puts a file into the shared `chosen` object, opens the
 * slots in an effect scope and then compares the slots, the stored keys and the collected error
 * toasts.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, shallowRef, type EffectScope } from 'vue'

import { setErrorToaster } from '@/core/errorToast'
import { createFile } from '@/testing/fakeStorage'

import { usePosePhotos } from './usePosePhotos'

/**
 * Vitest moves `vi.mock` above the imports, so an object that its factory uses has to be created
 * by `vi.hoisted`.
 */
const chosen = vi.hoisted(() => ({ file: null as File | null }))
vi.mock('@/media/useCameraCapture', () => ({
  useCameraCapture: () => ({ capture: () => Promise.resolve(chosen.file) }),
}))

const WRONG_TYPE = 'Поддерживаются только изображения JPEG, PNG и WebP'

let scope: EffectScope
let toasts: string[]
const upload = vi.fn<(photo: File, signal: AbortSignal) => Promise<string>>()

/**
 * Makes a real PNG, since the slots also look at a file's content. The context is requested for
 * its side effect: some browsers refuse to convert a canvas that has none.
 */
async function takePhoto(): Promise<File> {
  const canvas = new OffscreenCanvas(30, 40)
  canvas.getContext('2d')
  return new File([await canvas.convertToBlob({ type: 'image/png' })], '1.png', {
    type: 'image/png',
  })
}

function open() {
  const stored = shallowRef<ReadonlyMap<string, string>>(new Map())
  const photos = scope.run(() =>
    usePosePhotos({
      stored,
      // Without a key the pose's entry is removed. The map is replaced rather than changed,
      // because a shallow ref reacts only to a new value.
      keep(poseId, key) {
        const others = [...stored.value].filter(([id]) => id !== String(poseId))
        stored.value = new Map(key ? [...others, [String(poseId), key]] : others)
      },
      upload,
      failure: 'Ошибка загрузки фото',
    }),
  )
  if (!photos) throw new Error('The page is gone')
  return { photos, stored }
}

beforeEach(() => {
  scope = effectScope()
  toasts = []
  setErrorToaster((text) => toasts.push(text))
})
afterEach(() => scope.stop())

// The last row declares a JPEG but holds plain text: the declared type alone doesn't get a file
// accepted.
test.each([
  ['image/gif', 'GIF89a', WRONG_TYPE],
  ['image/jpeg', '', 'Нельзя загрузить пустой файл'],
  ['image/jpeg', 'text', WRONG_TYPE],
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
  // Only the first upload fails. The toast shows the `failure` text from the options, not the
  // message of this error.
  upload.mockRejectedValueOnce(new Error('Сетевая ошибка при загрузке')).mockResolvedValue('key')
  await photos.take(2)
  expect(toasts).toEqual(['Ошибка загрузки фото'])
  expect(photos.find(2)).toMatchObject({ status: 'failed' })
  expect(photos.poseIds.value).toEqual([2])
  expect(await photos.sendLoose()).toBe(true)
  expect([...stored.value]).toEqual([['2', 'key']])
  expect(photos.find(2)).toMatchObject({ status: 'done' })
})

test('a photo that is removed on its way ends its upload', async () => {
  const { photos, stored } = open()
  chosen.file = await takePhoto()
  upload.mockImplementation(
    (_photo, signal) =>
      new Promise((_resolve, reject) => {
        // This upload never settles by itself, so `taking` can end only if the removal aborts the
        // signal.
        signal.addEventListener('abort', () => reject(signal.reason))
      }),
  )
  const taking = photos.take(1)
  // Waits for the preview, so that the photo is already in its slot when it is removed.
  await vi.waitFor(() => expect(photos.find(1)?.preview).toBeDefined())
  photos.remove(1)
  await taking
  // The abort leaves nothing stored and isn't reported as an error.
  expect([photos.find(1), stored.value.size, toasts]).toEqual([undefined, 0, []])
})
