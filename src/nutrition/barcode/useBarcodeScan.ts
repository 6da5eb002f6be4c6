/*
 * Runs one scan during the life of a component and exposes its state. `stop` and `finish` share
 * the signal of `ending`: whichever comes first aborts it, and the other then does nothing, so a
 * scan is reported at most once. The scanner gets the same signal.
 */
import { useEventListener, useTimeoutFn } from '@vueuse/core'
import { onMounted, onScopeDispose, ref, type Ref } from 'vue'

import { vibrate } from '@/ui/vibrate'

import { createBarcodeScanner } from './barcodeScanner'
import { describeCameraFault } from './cameraFault'
import { reportBarcodeScan } from './reportBarcodeScan'
import type { BarcodeScanProgress, BarcodeScanResult } from './scan'

const SLOW = 3000
/** Scans that are closed after fewer milliseconds aren't reported as abandoned. */
const SERIOUS_TRY = 2000

interface ScanEnds {
  onScanned: (result: BarcodeScanResult) => void
  /** The user has closed the Android shell's camera view. */
  onCancelled: () => void
}

/** Starts scanning when the component is mounted. One scan for each component. */
export function useBarcodeScan(
  video: Readonly<Ref<HTMLVideoElement | null>>,
  { onScanned, onCancelled }: ScanEnds,
) {
  const state = ref<'starting' | 'scanning' | 'failed'>('starting')
  const fault = ref('')
  const isSlow = ref(false)

  const ending = new AbortController()
  const { signal } = ending
  const startedAt = performance.now()
  // Until the picture plays, the time since then is -Infinity, which is less than `SERIOUS_TRY`,
  // so `stop` reports nothing.
  let playingSince = Infinity
  let progress: BarcodeScanProgress | undefined
  const getElapsed = () => Math.round(performance.now() - startedAt)

  // Started by the 'playing' event, so the time spent on the permission prompt doesn't count as
  // slow.
  const slowHint = useTimeoutFn(() => (isSlow.value = true), SLOW, { immediate: false })
  useEventListener(
    video,
    'playing',
    () => {
      if (signal.aborted) return
      playingSince = performance.now()
      state.value = 'scanning'
      slowHint.start()
    },
    { once: true },
  )

  function stop(): void {
    if (signal.aborted) return
    ending.abort()
    // Closed 1500 ms after the picture began, a scan goes unreported; after 2500 ms it counts as
    // abandoned.
    if (!progress || performance.now() - playingSince < SERIOUS_TRY) return
    const { source: decoder, attempts } = progress
    reportBarcodeScan({ outcome: 'abandoned', decoder, attempts, elapsedMs: getElapsed() })
  }
  onScopeDispose(stop)

  function finish(result: BarcodeScanResult): void {
    if (signal.aborted) return
    // Must come before `onScanned`: if that unmounts the component, `stop` finds the signal
    // aborted and doesn't report the same scan as abandoned.
    ending.abort()
    vibrate(40)
    const { source: decoder, elapsedMs, attempts } = result
    reportBarcodeScan({ outcome: 'completed', decoder, elapsedMs, attempts })
    onScanned(result)
  }

  // Works after a camera fault too, since a failure doesn't abort the signal.
  const enterByHand = (rawValue: string) =>
    finish({
      rawValue,
      source: 'manual',
      elapsedMs: getElapsed(),
      attempts: progress?.attempts ?? 0,
    })

  onMounted(async () => {
    if (!video.value) return
    try {
      const scanner = await createBarcodeScanner()
      const result = await scanner.scan(signal, {
        videoElement: video.value,
        onProgress: (reached) => (progress = reached),
      })
      // An aborted scan may also resolve to null, but then `stop` or `finish` has already ended
      // it.
      if (result) finish(result)
      else if (!signal.aborted) onCancelled()
    } catch (error) {
      // Aborting makes `openCamera` throw, which is no fault to show.
      if (signal.aborted) return
      fault.value = describeCameraFault(error)
      state.value = 'failed'
    }
  })

  return { state, fault, isSlow, stop, enterByHand }
}
