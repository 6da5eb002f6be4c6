import { withTimeout } from '@/core/timeout'

const LENGTH = 0.18
const PATIENCE = 1000

let audio: AudioContext | undefined

/** Without a tap it would wait for the next one, and sound long after the end. */
const wake = (context: AudioContext): Promise<void> =>
  withTimeout(context.resume(), PATIENCE, 'Sound is not allowed')

/** Inside a tap browsers allow sound for later. Meanwhile it sleeps, since it costs power. */
export async function prepareSound(): Promise<void> {
  try {
    audio ??= new AudioContext()
    await wake(audio)
    await audio.suspend()
  } catch {
    // The end is shown all the same.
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
