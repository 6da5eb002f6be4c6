/*
 * Records a voice message from the microphone and turns it into a file. `start` asks for the
 * microphone and hands the stream to `record`; the recorder's `stop` event, rather than the call
 * of `stop`, then builds the blob and moves the state to the preview. `attempt` ties these
 * asynchronous steps together: each keeps the number it began with and gives up if `discard` has
 * raised it since.
 */
import { useEventListener, useIntervalFn, useObjectUrl } from '@vueuse/core'
import { onScopeDispose, ref, shallowRef } from 'vue'

import { isNative } from '@/core/platform'
import { mimeBaseType } from '@/core/uploads'

export type VoiceRecordingState = 'idle' | 'recording' | 'preview'

export const MAX_VOICE_RECORDING_SECONDS = 600

const VOICE_RECORDER_MIME_TYPES = [
  'audio/mp4;codecs=mp4a.40.2', // first, since iPhones play the others only from iOS 17.4 on
  'audio/webm;codecs=opus',
  'audio/ogg;codecs=opus',
  'audio/mp4',
] as const

const UNSUPPORTED = 'Браузер не поддерживает запись аудио.'
const NO_ACCESS = 'Не удалось получить доступ к микрофону.'

function describeRefusal(cause: unknown): string {
  const name = cause instanceof DOMException ? cause.name : ''
  if (name === 'NotFoundError') return 'Микрофон не найден.'
  // Also covers errors thrown by `record`; the advice about settings fits only a refused
  // permission.
  if (name !== 'NotAllowedError') return NO_ACCESS
  const place = isNative() ? 'устройства' : 'браузера'
  return `Доступ к микрофону запрещён. Разрешите в настройках ${place}.`
}

export function canRecordVoice(): boolean {
  // Browsers leave `mediaDevices` undefined on pages without a secure context, hence the `?.`.
  return 'MediaRecorder' in window && Boolean(navigator.mediaDevices?.getUserMedia)
}

export function voiceFileExtension(type: string): 'webm' | 'ogg' | 'm4a' {
  const baseType = mimeBaseType(type)
  if (baseType === 'audio/ogg') return 'ogg'
  return baseType === 'audio/mp4' ? 'm4a' : 'webm'
}

function releaseMicrophone(stream?: MediaStream): void {
  for (const track of stream?.getTracks() ?? []) track.stop()
}

export function useVoiceRecorder() {
  const isSupported = canRecordVoice()
  const state = ref<VoiceRecordingState>('idle')
  const duration = ref(0)
  const error = ref<string | null>(null)
  const audioBlob = shallowRef<Blob | null>(null)
  const previewUrl = useObjectUrl(audioBlob)

  let recorder: MediaRecorder | undefined
  let startedAt = 0
  /** Increased when a recording is discarded, to cancel a pending request for the microphone. */
  let attempt = 0

  // Computed from the clock, since browsers slow down timers of hidden pages.
  const counter = useIntervalFn(
    () => {
      duration.value = Math.round((performance.now() - startedAt) / 1000)
      // Because of the rounding, a tick at 599.6 seconds already counts as 600 and ends the
      // recording.
      if (duration.value >= MAX_VOICE_RECORDING_SECONDS) stop()
    },
    1000,
    { immediate: false },
  )

  function stop(): void {
    counter.pause()
    if (recorder?.state === 'recording') recorder.stop()
    releaseMicrophone(recorder?.stream)
    // Makes a second call do nothing, which happens regularly: the `stop` event calls this
    // function again.
    recorder = undefined
  }

  function discard(): void {
    // Must be raised before the recorder's `stop` event arrives, or the discarded recording would
    // still end up as a preview.
    attempt += 1
    stop()
    audioBlob.value = null
    duration.value = 0
    error.value = null
    state.value = 'idle'
  }

  async function start(): Promise<void> {
    discard()
    const own = attempt
    if (!isSupported) {
      error.value = UNSUPPORTED
      return
    }
    let stream: MediaStream | undefined
    try {
      stream = await navigator.mediaDevices.getUserMedia({ audio: true })
      // While the user was being asked, `discard` or another `start` may have run; the stream then
      // belongs to nobody and is released at once.
      if (own === attempt) record(stream)
      else releaseMicrophone(stream)
    } catch (cause) {
      // If `record` throws, `recorder` is not set yet, so `stop` could not release this stream.
      releaseMicrophone(stream)
      if (own !== attempt) return
      error.value = describeRefusal(cause)
    }
  }

  function record(stream: MediaStream): void {
    const own = attempt
    const mimeType = VOICE_RECORDER_MIME_TYPES.find((type) => MediaRecorder.isTypeSupported(type))
    const current = new MediaRecorder(stream, { mimeType })
    const chunks: Blob[] = []
    current.addEventListener('dataavailable', ({ data }) => {
      if (data.size > 0) chunks.push(data)
    })
    // Also fired when the microphone is unplugged or used by another application.
    current.addEventListener('stop', () => {
      if (own !== attempt) return
      stop()
      // Replaces the counter's whole seconds with the exact length, such as 12.4 instead of 12.
      duration.value = (performance.now() - startedAt) / 1000
      // Without a supported type from the list the browser chooses one itself, and the recorder
      // tells which.
      const type = mimeType ?? current.mimeType
      audioBlob.value = new Blob(chunks, { type: type || 'audio/webm' })
      state.value = 'preview'
    })
    current.start()
    recorder = current
    startedAt = performance.now()
    state.value = 'recording'
    counter.resume()
  }

  function toFile(): File {
    const blob = audioBlob.value
    if (!blob) throw new Error('No audio recorded')
    // Keeps colons and dots out of the file name: 08:30:15.250Z becomes 08-30-15-250Z.
    const time = new Date().toISOString().replaceAll(/[:.]/g, '-')
    return new File([blob], `voice-${time}.${voiceFileExtension(blob.type)}`, { type: blob.type })
  }

  // Phones withdraw the microphone from applications in the background and during calls.
  useEventListener(document, 'visibilitychange', () => {
    if (document.hidden && isNative()) stop()
  })
  onScopeDispose(discard)

  return {
    state,
    duration,
    audioBlob,
    previewUrl,
    error,
    isSupported,
    start,
    stop,
    discard,
    toFile,
  }
}

export type VoiceRecording = ReturnType<typeof useVoiceRecorder>
