/*
 * Exercises uploads mostly through the public `uploadToGrant`, against a fake storage that lists
 * the requests it receives. A test either passes a handler that answers at once or leaves the
 * request open, to play out silence, progress and cancelling. The later tables check grant fields,
 * the media kind taken from a URL, and whether a file's content fits its declared type.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'

import { createFile, JPEG, startFakeStorage } from '@/testing/fakeStorage'

import { isRetryableUploadError, UPLOAD_NETWORK_ERROR_MESSAGE, uploadToGrant } from '.'
import { hasUnsafeWork } from '../unsafeWork'
import { validatePostPolicyFields } from './grants'
import { hasMediaContent, mediaKindFromUrl } from './media'
import type { UploadToGrantOptions } from './types'

/**
 * Key order matters here, as the form test compares its entries with these in sequence. The
 * `Content-Type` field equals the `contentType` that `upload` passes, which the grant check
 * requires.
 */
const fields = {
  policy: 'p',
  'Content-Type': 'image/jpeg',
  key: 'image/1.jpg',
  'X-Amz-Signature': 's',
}
const photo = createFile('Фото.jpg', 'image/jpeg', JPEG)

/**
 * Overrides are spread last, so an explicit `undefined` also replaces a default.
 */
const upload = (options: Partial<UploadToGrantOptions> = {}): Promise<void> =>
  uploadToGrant(photo, {
    url: 'https://storage.test/',
    key: 'image/1.jpg',
    method: 'POST',
    fields,
    contentType: 'image/jpeg',
    ...options,
  })

// Runs after a failed test too, so its fake timers can't stall the tests that follow.
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

describe('transport', () => {
  test('a form carries the fields in their order and the file last', async () => {
    const uploads = startFakeStorage((request) => request.answer(204))
    await upload()
    const body = uploads[0]?.body
    // A body that isn't a form gives an empty list, so the comparison below fails instead of the
    // spread throwing.
    const parts = body instanceof FormData ? [...body] : []
    // Comparing arrays of entries checks the order as well as the values. Cutting off the last
    // part leaves the four fields, and the file has to be that last part.
    expect(parts.slice(0, -1)).toEqual(Object.entries(fields))
    expect(parts.at(-1)).toEqual(['file', expect.objectContaining({ name: 'Фото.jpg' })])
    expect(uploads[0]).toMatchObject({ method: 'POST', headers: {} })
  })

  test('without a method the file itself is put, with its type as the only header', async () => {
    const uploads = startFakeStorage((request) => request.answer(200))
    await upload({ method: undefined, fields: undefined })
    const headers = { 'Content-Type': 'image/jpeg' }
    expect(uploads[0]).toMatchObject({ method: 'PUT', headers, body: photo })
  })

  test.each([
    [403, false],
    [408, true],
    [429, true],
    [503, true],
  ])('an answer with %d is a failure; worth another try: %s', async (status, isRetryable) => {
    startFakeStorage((request) => request.answer(status))
    // The rejection becomes a value to inspect. An upload that wrongly succeeded would give
    // `undefined` and fail the next check.
    const error: unknown = await upload().catch((cause: unknown) => cause)
    expect(error).toMatchObject({ message: `Ошибка загрузки файла (${status})` })
    expect(isRetryableUploadError(error)).toBe(isRetryable)
  })

  test('a minute without progress ends the upload, progress keeps it going', async () => {
    vi.useFakeTimers()
    const uploads = startFakeStorage()
    const onProgress = vi.fn<(percent: number) => void>()
    // The catch is attached at once, because the rejection happens while the timers are advanced,
    // before anything awaits the result.
    const result = upload({ onProgress }).catch((error: unknown) => error)
    await vi.advanceTimersByTimeAsync(59_000)
    // Progress at 59 s restarts the minute: 1 of 3 is reported as 33 percent.
    uploads[0]?.report(1, 3)
    await vi.advanceTimersByTimeAsync(59_000)
    // 118 s have passed since the start, but only 59 s since the progress, so the upload is still
    // running. One more second completes the silent minute.
    expect(hasUnsafeWork()).toBe(true)
    await vi.advanceTimersByTimeAsync(1000)
    expect(await result).toEqual(new Error(UPLOAD_NETWORK_ERROR_MESSAGE))
    expect(onProgress.mock.calls).toEqual([[33]])
    expect(hasUnsafeWork()).toBe(false)
    // A timer left behind would mean that the silence watch outlives the upload.
    expect(vi.getTimerCount()).toBe(0)
  })

  test('a cancelled upload is cut off, or never sent', async () => {
    const uploads = startFakeStorage()
    const controller = new AbortController()
    const result = upload({ signal: controller.signal })
    controller.abort()
    await expect(result).rejects.toThrow('Загрузка отменена')
    // This signal is aborted before the upload begins, so no second request may appear in the
    // list.
    await expect(upload({ signal: controller.signal })).rejects.toThrow('Загрузка отменена')
    expect(uploads).toHaveLength(1)
  })
})

describe('grants', () => {
  // The names `x-0`, `x-1` and so on don't collide with the four real fields. So 28 extra make 32
  // fields, which is the most accepted, and 29 make 33, which is refused.
  const many = (count: number) =>
    Object.fromEntries(Array.from({ length: count }, (_, index) => [`x-${index}`, 'value']))
  const { 'X-Amz-Signature': _signature, ...unsigned } = fields

  test.each([
    ['as many fields as may be', { ...fields, ...many(28) }],
    ['an older signature', { ...unsigned, signature: 's' }],
  ])('%s: accepted', (_, given) => {
    // `toBe` demands the very object that was given, not a copy.
    expect(validatePostPolicyFields({ fields: given, contentType: 'image/jpeg' })).toBe(given)
  })

  // Missing parts and malformed ones have different messages. Letter case is covered from both
  // sides: `File` is refused although the form's own part is called `file`, and `image/JPEG`
  // doesn't count as `image/jpeg`.
  test.each<[string, Record<string, string> | undefined, string]>([
    ['nothing', undefined, 'Сервер вернул неполный upload grant'],
    ['no signature', unsigned, 'Сервер вернул неполный upload grant'],
    ['too many fields', { ...fields, ...many(29) }, 'Сервер вернул некорректный upload grant'],
    ['an empty value', { ...fields, acl: '' }, 'Сервер вернул некорректный upload grant'],
    ['a file of its own', { ...fields, File: 'x' }, 'Сервер вернул некорректный upload grant'],
    [
      'another type',
      { ...fields, 'Content-Type': 'image/JPEG' },
      'Сервер вернул некорректный Content-Type upload grant',
    ],
  ])('%s: refused', async (_, given, message) => {
    const uploads = startFakeStorage()
    await expect(upload({ fields: given })).rejects.toThrow(message)
    // The refusal has to come before anything is sent.
    expect(uploads).toEqual([])
  })
})

// A `.webm` file can be either kind, so the folder in the path decides; `audio/` in the query
// string of the second URL has no effect. The ending is matched in any letter case, and a relative
// address counts as an image even if it ends in `.mp4`.
test.each([
  ['https://files.test/audio/1.webm', 'audio'],
  ['https://files.test/video/1.webm?audio/2.webm', 'video'],
  ['https://files.test/1.MOV', 'video'],
  ['https://files.test/1.m4a', 'audio'],
  ['https://files.test/1.png', 'image'],
  ['/1.mp4', 'image'],
])('%s is shown as %s', (url, kind) => {
  expect(mediaKindFromUrl(url)).toBe(kind)
})

// The names and types here are all plausible, so only the leading characters can tell a renamed
// file from a real one.
test.each([
  ['a photo', createFile('1.jpg', 'image/jpeg', JPEG), true],
  ['a WebP picture', createFile('1.webp', 'image/webp', 'RIFF\0\0\0\0WEBP'), true],
  ['a renamed GIF', createFile('1.jpg', 'image/jpeg', 'GIF89a'), false],
  ['a film of an iPhone', createFile('1.mov', 'video/quicktime', '\0\0\0\x14ftypqt  '), true],
  ['a renamed text', createFile('1.mp4', 'video/mp4', 'Присед, 3 подхода'), false],
])('%s has the content that its type promises: %s', async (_, file, expected) => {
  expect(await hasMediaContent(file)).toBe(expected)
})
