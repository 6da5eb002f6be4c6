/*
 * Runs useFilms with a mocked picker, a fake upload service and fake storage, while a reactive map
 * plays the part of the draft. A test sets the answer of the storage and the chosen files, calls
 * add, and then looks at the films, the map and the toasts.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, shallowReactive, shallowRef, type EffectScope } from 'vue'

import type { AuthStore } from '@/identity/authStore'
import { createFile, startFakeStorage } from '@/testing/fakeStorage'
import { startFakeUploadService } from '@/testing/fakeUploadService'
import { toast } from '@/ui/toast'

import { useFilms } from './useFilms'

/**
 * vi.mock is moved above the imports, so the object its factory refers to is created with
 * vi.hoisted. Tests replace `files` in it, never the object.
 */
const chosen = vi.hoisted(() => ({ files: [] as File[] }))
vi.mock('@/media/pickers', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  pickVideoFiles: () => Promise.resolve(chosen.files),
}))

const MOST_BYTES = 100 * 1024 * 1024
/**
 * The size is set on the object, so a film of 100 MB needs no such content.
 */
const filmOf = (name: string, size = 12): File =>
  Object.defineProperty(createFile(name, 'video/quicktime', '\0\0\0\x14ftypqt  '), 'size', {
    value: size,
  })

let scope: EffectScope
let auth: AuthStore

function open() {
  // The ref around this map is never given another value; the map itself must be reactive for
  // useFilms to notice changes.
  const stored = shallowReactive(new Map<string, string>())
  const films = scope.run(() =>
    useFilms({
      stored: shallowRef(stored),
      keep: (key, name) => void (name ? stored.set(key, name) : stored.delete(key)),
    }),
  )
  if (!films) throw new Error('The page is gone')
  return { films, stored }
}

beforeEach(async () => {
  scope = effectScope()
  ;({ auth } = await startFakeUploadService())
})
afterEach(() => {
  scope.stop()
  auth.$dispose()
  vi.unstubAllGlobals()
})

test('two films find a place, and one that has failed to arrive keeps its own', async () => {
  // Read anew at each upload, so the later change to 204 lets the second attempt succeed.
  let status = 403
  startFakeStorage((upload) => upload.answer(status))
  const { films, stored } = open()
  chosen.files = [filmOf('1.mov'), filmOf('2.mov'), filmOf('3.mov')]
  await films.add('prompt')
  expect(films.films.value.map(({ name, status }) => [name, status])).toEqual([
    ['1.mov', 'error'],
    ['2.mov', 'error'],
  ])
  // Films that failed still count: two of two places are taken, so none can be added.
  expect([films.count.value, films.canAdd.value, films.hasLoose.value]).toEqual([2, false, true])
  status = 204
  expect(await films.sendLoose()).toBe(true)
  expect([...stored.values()].sort()).toEqual(['1.mov', '2.mov'])
  films.films.value[0]?.remove()
  expect([stored.size, films.canAdd.value]).toEqual([1, true])
})

test.each([
  [MOST_BYTES, []],
  [MOST_BYTES + 1, ['Видео слишком большое. Максимум 100 МБ.']],
  [0, ['Нельзя загрузить пустой файл.']],
])('a film of %i bytes', async (size, reasons) => {
  startFakeStorage((upload) => upload.answer(204))
  const refuse = vi.spyOn(toast, 'error')
  const { films, stored } = open()
  chosen.files = [filmOf('1.mov', size)]
  await films.add('prompt')
  expect(refuse.mock.calls.flat()).toEqual(reasons)
  // Each row has at most one reason: 1 - 0 leaves one stored film, 1 - 1 leaves none.
  expect(stored.size).toBe(1 - reasons.length)
})
