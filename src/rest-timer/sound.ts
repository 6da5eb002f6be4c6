import { withTimeout } from '@/core/timeout'

const LENGTH = 0.18
const PATIENCE = 1000

/** Events in which browsers allow sound; some allow it in no later moment. */
const TOUCHES = ['touchend', 'click', 'keydown']

let audio: AudioContext | undefined
let isPrepared = false

/** Without a user gesture, `resume` waits for the next one, and the sound would come far too late. */
const wake = (context: AudioContext): Promise<void> =>
  withTimeout(context.resume(), PATIENCE, 'Sound is not allowed')

/** Call this in a click: browsers then allow sound later. Until then the context sleeps to save power. */
export async function prepareSound(): Promise<void> {
  try {
    audio ??= new AudioContext()
    await wake(audio)
    await audio.suspend()
    isPrepared = true
  } catch {
    // Without sound, the end is still shown.
  }
}

function prepareOnce(): void {
  if (!isPrepared) void prepareSound()
}

/** A reloaded page has lost the permission for sound, so the next touch asks for it again. */
export function prepareSoundByTouch(isWanted: boolean): void {
  for (const touch of TOUCHES) {
    if (isWanted) window.addEventListener(touch, prepareOnce, true)
    else window.removeEventListener(touch, prepareOnce, true)
  }
}

export async function playSound(): Promise<void> {
  try {
    audio ??= new AudioContext()
    await wake(audio)
    const tone = new OscillatorNode(audio, { frequency: 820 })
    tone.connect(new GainNode(audio, { gain: 0.25 })).connect(audio.destination)
    tone.addEventListener('ended', () => void audio?.suspend())
    tone.start()
    tone.stop(audio.currentTime + LENGTH)
  } catch {
    void audio?.suspend()
  }
}
