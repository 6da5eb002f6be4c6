/*
 * Runs the pickers against the file input that they add to the page, with the dialog itself
 * suppressed. Each test starts a picker, finds its input, and then plays the browser's part by
 * uploading a file or sending an event. The check after each test requires that the input is gone,
 * however the choice ended.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'

import { pickImageFile, pickMediaFile } from './pickers'

const photo = new File(['x'], 'Фото.jpg', { type: 'image/jpeg' })

function findInput(): HTMLInputElement {
  const input = document.querySelector<HTMLInputElement>('input[type="file"]')
  if (!input) throw new Error('No file input')
  return input
}

// Keeps the browser's file dialog closed: a page can't control it.
beforeEach(() => void vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(() => {}))

afterEach(() => {
  vi.useRealTimers()
  expect(document.querySelector('input[type="file"]')).toBeNull()
})

test.each([
  ['a photo from the camera', () => pickImageFile('camera'), 'image/*', 'environment'],
  ['any photo', () => pickImageFile('prompt'), 'image/*', null],
  ['a film', () => pickMediaFile('video', 'video/mp4', 'camera'), 'video/mp4', 'environment'],
  ['a sound', () => pickMediaFile('audio', '', 'camera'), 'audio/*', null],
])('%s is asked for and given', async (_, pick, accept, capture) => {
  const picked = pick()
  // The picker adds its input before its first await, so the input can be found without waiting.
  const input = findInput()
  expect([input.accept, input.getAttribute('capture')]).toEqual([accept, capture])
  await userEvent.upload(input, photo)
  expect(await picked).toMatchObject({ name: 'Фото.jpg' })
})

test('closing the dialog gives nothing', async () => {
  const picked = pickImageFile('gallery')
  findInput().dispatchEvent(new Event('cancel'))
  expect(await picked).toBeNull()
})

test('a file that takes its time after the dialog has closed is given all the same', async () => {
  vi.useFakeTimers()
  const picked = pickImageFile('gallery')
  window.dispatchEvent(new Event('focus'))
  // Ten seconds pass on the fake clock after the focus returns. A picker that took the focus for a
  // cancellation would have removed its input by then.
  await vi.advanceTimersByTimeAsync(10_000)
  vi.useRealTimers()
  await userEvent.upload(findInput(), photo)
  expect(await picked).toMatchObject({ name: 'Фото.jpg' })
})
