/*
 * Checks photo capture with a fake of the native camera: what a taken photo becomes, and what
 * people are told when there is none. Failures are told apart by the text of the error, so the
 * messages here matter.
 */
import { afterEach, expect, test, vi } from 'vitest'

import { playNativeMedia } from '@/testing/fakeNativeMedia'
import { toast } from '@/ui/toast'

import { useCameraCapture } from './useCameraCapture'

afterEach(() => void vi.unstubAllGlobals())

// The name keeps the format that the camera reports, but `heic` gets the type `image/jpeg`.
test.each([
  ['jpeg', 'image/jpeg'],
  ['png', 'image/png'],
  ['heic', 'image/jpeg'],
])('a photo of the phone (%s) becomes a file', async (format, type) => {
  const { camera } = playNativeMedia()
  // Two bytes encoded as base64 must become a file of size 2, not one as long as the encoded text.
  camera.getPhoto.mockResolvedValue({ base64String: btoa('\xFF\xD8'), format })
  const photo = await useCameraCapture().capture({ source: 'camera', quality: 88 })
  expect(photo).toMatchObject({ type, size: 2 })
  expect(photo?.name).toMatch(new RegExp(`^photo-\\d+\\.${format}$`))
  expect(camera.getPhoto.mock.lastCall).toMatchObject([{ source: 'CAMERA', quality: 88 }])
})

// Cancelling is the user's choice and shows nothing; a denied permission points to the settings,
// and other errors suggest another try. Each case resolves to null.
test.each([
  ['User cancelled photos app', []],
  [
    'User denied access to camera',
    ['Palvano нужен доступ к камере и фото. Откройте настройки приложения и разрешите доступ.'],
  ],
  ['Out of memory', ['Не удалось получить файл. Попробуйте ещё раз.']],
])('without a photo (%s) people know what to do', async (message, told) => {
  const tell = vi.spyOn(toast, 'error')
  playNativeMedia().camera.getPhoto.mockRejectedValue(new Error(message))
  expect(await useCameraCapture().capture()).toBeNull()
  expect(tell.mock.calls.flat()).toEqual(told)
})
