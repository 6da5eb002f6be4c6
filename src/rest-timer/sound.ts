import { withTimeout } from '@/core/timeout'

const LENGTH = 0.18
const PATIENCE = 1000

let audio: AudioContext | undefined

/** Without a user gesture, `resume` waits for the next one, and the sound would come far too late. */
const wake = (context: AudioContext): Promise<void> =>
  withTimeout(context.resume(), PATIENCE, 'Sound is not allowed')

/** Call this in a click: browsers then allow sound later. Until then the context sleeps to save power. */
export async function prepareSound(): Promise<void> {
  try {
    audio ??= new AudioContext()
    await wake(audio)
    await audio.suspend()
  } catch {
    // Without sound, the end is still shown.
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
