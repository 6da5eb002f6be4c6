/*
 * Runs the voice recorder and the audio player in a browser, with streams from its own
 * getUserMedia. A spy passes each request on and collects the stream, so the tests can tell
 * whether a microphone track is still live after a stop, a time limit, an unmount or a call. The
 * player is tested with addresses taken from finished recordings. Single tests replace the clock,
 * the media properties or the microphone's answer for cases that a test can't wait for or provoke.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'

import AudioPlayer from './AudioPlayer.vue'
import { voiceFileExtension } from './useVoiceRecorder'
import VoiceRecorder from './VoiceRecorder.vue'

const streams: MediaStream[] = []
/**
 * Taken before the spy is installed, otherwise the spy would call itself. The binding keeps
 * navigator.mediaDevices as the receiver, without which the browser rejects the call.
 */
const getUserMedia = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices)

const isMicrophoneOn = (): boolean =>
  streams.some((stream) => stream.getTracks().some(({ readyState }) => readyState === 'live'))

const record = page.getByRole('button', { name: 'Начать запись' })
const stop = page.getByRole('button', { name: 'Остановить' })

/**
 * Takes the position as a part of the bar's width: 0.9 of a bar 200 pixels wide is a click at x =
 * 180, halfway down.
 */
function pressBarAt(part: number): Promise<void> {
  const bar = document.querySelector('[data-slider-impl]')
  if (!bar) throw new Error('No bar')
  const { width, height } = bar.getBoundingClientRect()
  return userEvent.click(bar, { position: { x: width * part, y: height / 2 } })
}

beforeEach(() => {
  // Empties the shared array in place, so that streams of an earlier test don't count as a live
  // microphone or in the number of streams.
  streams.length = 0
  vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockImplementation(async (constraints) => {
    const stream = await getUserMedia(constraints)
    streams.push(stream)
    return stream
  })
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a recording shows its real length, is heard and attached', async () => {
  const onRecorded = vi.fn<(file: File) => void>()
  await render(VoiceRecorder, { props: { onRecorded } })
  await record.click()
  // Three seconds of actual recording have to pass, so the wait is extended to five.
  await expect.element(page.getByRole('timer'), { timeout: 5000 }).toHaveTextContent('0:03')
  expect(isMicrophoneOn()).toBe(true)
  await stop.click()
  expect(isMicrophoneOn()).toBe(false)

  // The file's length can fall slightly short of what the timer showed, so both two and three
  // seconds are accepted.
  await expect.element(page.getByText(/^0:00 \/ 0:0[23]$/)).toBeVisible()
  await page.getByRole('button', { name: 'Слушать' }).click()
  await expect.element(page.getByRole('button', { name: 'Пауза' })).toBeVisible()
  await expect.element(page.getByText(/^0:01/)).toBeVisible()
  await page.getByRole('button', { name: 'Пауза' }).click()
  // The player is paused first, so the position can't run on between the press at 90 percent and
  // the check.
  await pressBarAt(0.9)
  await expect.element(page.getByRole('slider')).toHaveAttribute('aria-valuenow', '90')

  await page.getByRole('button', { name: 'Прикрепить' }).click()
  const [file] = onRecorded.mock.lastCall ?? []
  expect(file?.name).toMatch(/^voice-[\dTZ-]+\.webm$/)
  expect(file?.type).toBe('audio/webm;codecs=opus')
  expect(file?.size).toBeGreaterThan(1000)
  await expect.element(record).toBeVisible()
})

test('a browser that finds out no length shows the given one, or the position alone', async () => {
  // The length stays infinite whatever the player tries, and no seek ever appears to be in
  // progress. The player must then fall back to the given length, 65 seconds shown as 1:05, or
  // leave the length out.
  vi.spyOn(HTMLMediaElement.prototype, 'duration', 'get').mockReturnValue(Infinity)
  vi.spyOn(HTMLMediaElement.prototype, 'seeking', 'get').mockReturnValue(false)
  await render(VoiceRecorder)
  await record.click()
  await stop.click()
  const src = document.querySelector('audio')?.src ?? ''
  await render(AudioPlayer, { props: { src, length: 65 } })
  await expect.element(page.getByText('0:00 / 1:05', { exact: true })).toBeVisible()
  await render(AudioPlayer, { props: { src } })
  await expect.element(page.getByText('0:00', { exact: true })).toBeVisible()
})

test('a recording whose length is found by a jump goes on after its address has expired', async () => {
  const start = Object.getOwnPropertyDescriptor(MediaRecorder.prototype, 'start')?.value
  // A regular function, because the original start needs the recorder as its receiver. The 500
  // makes the recorder deliver data every half second.
  vi.spyOn(MediaRecorder.prototype, 'start').mockImplementation(function (this: MediaRecorder) {
    start.call(this, 500) // in parts, so that the file doesn't tell its length
  })
  await render(VoiceRecorder)
  await record.click()
  await expect.element(page.getByRole('timer'), { timeout: 5000 }).toHaveTextContent('0:02')
  await stop.click()
  // Everything after # is a fragment, including ?1 and ?2. Both addresses therefore lead to the
  // same recording but differ as strings, like an address before and after it is renewed.
  const file = `${document.querySelector('audio')?.src}#voice`
  const { rerender, container } = await render(AudioPlayer, { props: { src: `${file}?1` } })
  await expect.element(page.elementLocator(container).getByText(/ \/ 0:0[12]$/)).toBeVisible()
  const audio = container.querySelector('audio')
  if (!audio) throw new Error('No player')
  audio.currentTime = 1
  await rerender({ src: `${file}?2` })
  // The listener is added before the error is sent, so the event can't be missed. An element sends
  // 'emptied' when it drops its current source to load another, which shows that the new address
  // was taken up.
  const emptied = new Promise((resolve) => audio.addEventListener('emptied', resolve))
  audio.dispatchEvent(new Event('error'))
  await emptied
  expect(audio.src).toBe(`${file}?2`)
  // Loading resets the position to 0, so the player has to restore the second at which it was.
  await expect.poll(() => audio.currentTime).toBe(1)
})

test('after ten minutes a recording ends by itself', async () => {
  // setTimeout stays real, because the waits for elements need time to pass. 599000 ms is 9:59,
  // and the next 1000 ms complete the ten minutes.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] })
  await render(VoiceRecorder)
  await record.click()
  await expect.element(stop).toBeVisible()
  vi.advanceTimersByTime(599_000)
  await expect.element(page.getByText('9:59')).toBeVisible()
  vi.advanceTimersByTime(1000)
  await expect.element(page.getByRole('button', { name: 'Переписать' })).toBeVisible()
  expect(isMicrophoneOn()).toBe(false)
})

test('the microphone is off once the page is gone, even when it was still being asked for', async () => {
  const first = await render(VoiceRecorder)
  await record.click()
  await expect.element(stop).toBeVisible()
  await first.unmount()
  expect(isMicrophoneOn()).toBe(false)

  const second = await render(VoiceRecorder)
  await record.click()
  // Unmounts without waiting for the stop button, so the microphone may be granted after the
  // component has gone.
  await second.unmount()
  // The second stream has to arrive first. Before that no track is live, and the next check would
  // pass without proving anything.
  await vi.waitFor(() => expect(streams).toHaveLength(2))
  await vi.waitFor(() => expect(isMicrophoneOn()).toBe(false))
})

test('a call ends the recording on a phone, and what was said stays', async () => {
  vi.stubGlobal('Capacitor', { isNativePlatform: () => true })
  await render(VoiceRecorder)
  await record.click()
  await expect.element(stop).toBeVisible()
  // The page isn't really hidden in the test, so both the property and the event that announces
  // its change are imitated.
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  document.dispatchEvent(new Event('visibilitychange'))
  await expect.element(page.getByRole('button', { name: 'Прикрепить' })).toBeVisible()
  expect(isMicrophoneOn()).toBe(false)
})

test.each([
  ['NotAllowedError', 'Доступ к микрофону запрещён. Разрешите в настройках браузера.'],
  ['NotFoundError', 'Микрофон не найден.'],
  ['NotReadableError', 'Не удалось получить доступ к микрофону.'],
])('%s is told in words', async (name, text) => {
  // Replaces the implementation set before each test. The second argument of DOMException becomes
  // the error's name, by which the texts differ.
  vi.mocked(navigator.mediaDevices.getUserMedia).mockRejectedValue(new DOMException('', name))
  await render(VoiceRecorder)
  await record.click()
  await expect.element(page.getByRole('alert')).toHaveTextContent(text)
  await expect.element(record).toBeEnabled()
})

test('the address of a recording that is given up is released', async () => {
  const revoke = vi.spyOn(URL, 'revokeObjectURL')
  const onCancel = vi.fn<() => void>()
  await render(VoiceRecorder, { props: { onCancel } })
  await record.click()
  await stop.click()
  const again = page.getByRole('button', { name: 'Переписать' })
  await expect.element(again).toBeVisible()
  // Read while the player still holds the recording, to compare it with the address released
  // later.
  const url = document.querySelector('audio')?.src
  await again.click()
  expect(onCancel).toHaveBeenCalledOnce()
  await vi.waitFor(() => expect(revoke).toHaveBeenCalledWith(url))
})

// Parameters such as codecs don't affect the ending, and an unknown type falls back to webm.
test.each([
  ['audio/ogg;codecs=opus', 'ogg'],
  ['audio/mp4', 'm4a'],
  ['audio/x-unknown', 'webm'],
])('a recording of type %s is a file .%s', (type, extension) => {
  expect(voiceFileExtension(type)).toBe(extension)
})
